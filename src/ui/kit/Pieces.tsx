/*
 * Lays out a sampler of the shared interface components in two columns, with fixed sample texts,
 * so that their variants can be compared side by side. Its one piece of state is a flag that the
 * first button flips and the second button shows as its loading look. The other handlers passed
 * here are empty, so pressing those controls changes nothing outside the components themselves.
 */
import { useState } from 'react';
import { AddButton } from '../AddButton';
import { EmptyState } from '../EmptyState';
import { HeaderActionButton } from '../HeaderActionButton';
import { Icon } from '../Icon';
import { IconTile } from '../IconTile';
import { Markdown } from '../Markdown';
import { Pill } from '../Pill';
import { PillButton } from '../PillButton';
import { PrimaryButton } from '../PrimaryButton';
import { QueryError } from '../QueryError';
import { SettingsCard, SettingsRow } from '../SettingsCard';
import { Spinner } from '../Spinner';
import { Toggle } from '../Toggle';
import { UserAvatar } from '../UserAvatar';

/**
 * The lines begin at the margin because a template literal keeps its indentation, and four spaces
 * would turn Markdown text into a code block. The blank line before the table ends the list item,
 * so that the rows are not read as its continuation.
 */
const TEXT = `### What's new

- A **calmer** look, and [a link](https://example.com)
- Tables:

| Module | State |
|---|---|
| Finance | ready |
| Calendar | ready |
`;

/**
 * `no such icon` is there to show what `Icon` makes of a name it doesn't know. The sample people
 * have one to three words in their names, which must stay distinct because they also serve as
 * React keys.
 */
export function Pieces() {
  const [loading, setLoading] = useState(false);
  // One column on narrow screens, two from `md` up; `items-start` keeps the shorter column from
  // being stretched to the height of the other.
  return (
    <div className="grid grid-cols-1 items-start gap-4 md:grid-cols-2">
      <div className="space-y-4">
        <PrimaryButton icon="arrow_forward" onClick={() => setLoading(!loading)}>
          Continuar
        </PrimaryButton>
        <PrimaryButton loading={loading} loadingText="Guardando..." variant="secondary">
          Más tarde
        </PrimaryButton>
        <PrimaryButton disabled>Guardar</PrimaryButton>
        <div className="flex flex-wrap items-center gap-3">
          <HeaderActionButton icon="notifications" label="Notifications" badge={3} />
          <HeaderActionButton icon="settings" label="Settings" />
          <AddButton onPress={() => {}}>Añadir</AddButton>
          <PillButton tone="filled">Empezar</PillButton>
          <PillButton tone="outlined" icon="edit">
            Editar
          </PillButton>
          <PillButton tone="plain">Ver todo</PillButton>
          <Pill icon="schedule">Mañana</Pill>
          <IconTile icon="savings" />
          <Spinner />
          <Icon name="favorite" filled className="text-error" />
          <Icon name="favorite" />
          <Icon name="no such icon" />
          {['María José Pérez', 'Ana', 'Luis Gil', 'Eva Ruiz', 'Iker Sanz'].map((name) => (
            <UserAvatar key={name} user={{ name }} />
          ))}
        </div>
        <SettingsCard title="Preferencias">
          <SettingsRow
            icon="notifications"
            title="Avisos"
            description="Recordatorios de clases y pagos"
          >
            <Toggle defaultChecked ariaLabel="Avisos" />
          </SettingsRow>
          <SettingsRow icon="vibration" title="Vibración">
            <Toggle ariaLabel="Vibración" />
          </SettingsRow>
          <SettingsRow icon="language" title="Idioma" description="Español" onPress={() => {}} />
        </SettingsCard>
        <SettingsCard title="Zona de Peligro" danger>
          <SettingsRow danger icon="delete_forever" title="Eliminar todo" onPress={() => {}} />
        </SettingsCard>
      </div>
      <div className="space-y-4">
        <EmptyState
          icon="savings"
          title="Aún no hay movimientos"
          description="Registra tu primer gasto y aparecerá aquí."
          retryText="Añadir"
          onRetry={() => {}}
        />
        <QueryError compact onRetry={() => {}} />
        <Markdown>{TEXT}</Markdown>
      </div>
    </div>
  );
}
