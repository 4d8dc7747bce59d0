/*
 * Opens sample dialogs from a row of buttons. A single string says which one is open, so choosing
 * a name is all it takes to show its dialog, and they share one `close`. Some are mounted only
 * while open, others stay mounted and are told through `isOpen`. Those with something to save wait
 * for a pretended request before they close.
 */
import { ComingSoonModal } from '../ComingSoonModal';
import { ConfirmationModal } from '../ConfirmationModal';
import { FirstRun } from '../FirstRun';
import { MoneyInput } from '../MoneyInput';
import { PrimaryButton } from '../PrimaryButton';
import { SaveButton } from '../SaveButton';
import { Sheet } from '../Sheet';
import { TextInput } from '../TextInput';
import { useDraft } from '../useDraft';
import { useSheet } from '../useSheet';

/**
 * Each name is both the label of a button and the value that `Dialogs` compares with, so a name
 * changed here has to change there too, or its button opens nothing.
 */
const NAMES = ['sheet', 'long sheet', 'confirmation', 'typed word', 'coming soon', 'first run'];

const SLIDES = [
  { icon: 'payments', title: 'Bienvenido', description: 'Toma el control de tu dinero.' },
  { icon: 'pie_chart', title: 'Cuentas', description: 'Organiza tu dinero en cuentas.' },
  { icon: 'insights', title: 'Historial', description: 'Observa en qué gastas.' },
];

/**
 * Pretends to be a request of 1000 ms, so that the waiting state of a button can be seen before
 * the dialog closes.
 */
const second = () => new Promise((resolve) => setTimeout(resolve, 1000));

/**
 * "confirmation" and "typed word" share one modal: the first passes a long button text, the second
 * a word to type and no button text.
 */
export function Dialogs() {
  const [open, setOpen, close] = useSheet<string>();
  return (
    <div className="grid grid-cols-2 gap-3 md:grid-cols-3">
      {NAMES.map((name) => (
        <PrimaryButton key={name} variant="secondary" onClick={() => setOpen(name)}>
          {name}
        </PrimaryButton>
      ))}
      {open === 'sheet' && <AccountSheet fields={2} onClose={close} />}
      {open === 'long sheet' && <AccountSheet fields={14} onClose={close} />}
      <ConfirmationModal
        isOpen={open === 'confirmation' || open === 'typed word'}
        onClose={close}
        onConfirm={close}
        title="¿Eliminar la cuenta?"
        message="Se borrarán también sus movimientos. No se puede deshacer."
        confirmText={open === 'confirmation' ? 'Eliminar la cuenta de todos modos' : undefined}
        requireTypedWord={open === 'typed word' ? 'ELIMINAR' : undefined}
      />
      <ComingSoonModal isOpen={open === 'coming soon'} onClose={close} />
      {open === 'first run' && (
        <FirstRun
          slides={SLIDES}
          onSkip={close}
          onFinish={() => second().then(close)}
          finishLabel="Comenzar a ahorrar"
          setupLabel="Configuración Inicial"
        >
          <TextInput label="Nombre" defaultValue="Billetera" />
        </FirstRun>
      )}
    </div>
  );
}

/**
 * `fields` counts the money field as well: 2 gives one text field and 14 gives thirteen. The text
 * fields all edit `draft.name`, so typing in one fills the others.
 */
function AccountSheet({ fields, onClose }: { fields: number; onClose: () => void }) {
  // Without the cast the balance would be inferred as `number`, and the draft could not take
  // `null`.
  const [draft, set] = useDraft({ name: '', balance: 0 as number | null });
  return (
    <Sheet title="Nueva cuenta" subtitle="Podrás cambiarla después" onClose={onClose}>
      {Array.from({ length: fields - 1 }, (_, at) => (
        <TextInput
          // biome-ignore lint/suspicious/noArrayIndexKey: the fields never change places
          key={at}
          label={`Nombre ${at + 1}`}
          value={draft.name}
          onChange={set('name')}
        />
      ))}
      <MoneyInput label="Saldo" value={draft.balance} onChange={set('balance')} currency="€" />
      <SaveButton onPress={() => second().then(onClose)} />
    </Sheet>
  );
}
