/*
 * Shows the input controls in their variants, all but one bound to a single draft. `set` with the
 * name of a field gives the handler that changes that field, and the new draft flows back into the
 * controls as their values. Controls bound to the same field therefore move together, as the
 * select and the three option pickers do with `kind`.
 */
import { CodeInput } from '../CodeInput';
import { ColorPicker } from '../ColorPicker';
import { IconPicker } from '../IconPicker';
import { MoneyInput } from '../MoneyInput';
import { OptionPicker } from '../OptionPicker';
import { PasswordInput } from '../PasswordInput';
import { SearchInput } from '../SearchInput';
import { Select } from '../Select';
import { TextArea } from '../TextArea';
import { TextInput } from '../TextInput';
import { useDraft } from '../useDraft';

/**
 * One list serves the select and every variant of the option picker, so icons and descriptions are
 * given even where a variant may have no room for them.
 */
const KINDS = [
  { value: 'expense', label: 'Gasto', icon: 'trending_down', description: 'Sale de la cuenta' },
  { value: 'income', label: 'Ingreso', icon: 'trending_up', description: 'Entra en la cuenta' },
  { value: 'transfer', label: 'Traspaso', icon: 'swap_horiz', description: 'Entre dos cuentas' },
];

const ICONS = [
  { icon: 'home', label: 'Hogar' },
  { icon: 'pets', label: 'Mascotas' },
  { icon: 'flight', label: 'Viajes' },
];

/**
 * The names of these fields are the keys that `set` is called with.
 */
interface Draft {
  name: string;
  note: string;
  password: string;
  search: string;
  kind: string;
  /**
   * `null` stands for no amount, which differs from an amount of 0.
   */
  balance: number | null;
  color: string;
  icon: string;
  /**
   * Text and not a number, so that a leading zero is kept.
   */
  code: string;
}

/**
 * Most fields start filled, and the note starts empty so that its placeholder shows. `kind` and
 * `icon` have to name entries of `KINDS` and `ICONS`. The declared type matters: from the value
 * alone, `balance` would be inferred as `number`, without `null`.
 */
const START: Draft = {
  name: 'Cuenta de ahorros',
  note: '',
  password: 'secreto',
  search: 'comida',
  kind: 'expense',
  balance: 12345.5,
  color: 'blue',
  icon: 'pets',
  code: '123',
};

/**
 * The field with an error stands outside the draft. Its value is fixed at empty and its handler
 * does nothing, so the message stays whatever is typed.
 */
export function Fields() {
  const [draft, set] = useDraft(START);
  return (
    <div className="grid grid-cols-1 items-start gap-4 md:grid-cols-2">
      <TextInput label="Nombre" value={draft.name} onChange={set('name')} />
      <TextInput label="Con error" value="" onChange={() => {}} error="El título es obligatorio." />
      <PasswordInput label="Contraseña" value={draft.password} onChange={set('password')} />
      <MoneyInput label="Saldo" currency="€" value={draft.balance} onChange={set('balance')} />
      <TextArea label="Nota" value={draft.note} onChange={set('note')} placeholder="Opcional" />
      <SearchInput placeholder="Buscar" value={draft.search} onChange={set('search')} />
      <Select label="Tipo" options={KINDS} value={draft.kind} onChange={set('kind')} />
      <OptionPicker label="Tipo" options={KINDS} value={draft.kind} onChange={set('kind')} />
      <OptionPicker
        ariaLabel="Tipo"
        variant="segments"
        options={KINDS}
        value={draft.kind}
        onChange={set('kind')}
      />
      <OptionPicker
        ariaLabel="Tipo"
        variant="cards"
        options={KINDS}
        value={draft.kind}
        onChange={set('kind')}
      />
      <ColorPicker label="Color" value={draft.color} onChange={set('color')} />
      <IconPicker label="Icono" icons={ICONS} value={draft.icon} onChange={set('icon')} />
      <CodeInput label="Código" value={draft.code} onChange={set('code')} />
    </div>
  );
}
