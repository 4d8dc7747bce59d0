/*
 * Lists export choices as rows; pressing one starts its export and tells the caller.
 */
import { SettingsCard, SettingsRow } from './SettingsCard';

interface ExportChoicesProps {
  /**
   * The icon serves as the row's key, so no two choices may share one.
   */
  choices: { icon: string; title: string; description: string; run: () => unknown }[];
  onChosen: () => void;
}

/** The formats in which a module's data can be taken out. */
export function ExportChoices({ choices, onChosen }: ExportChoicesProps) {
  return (
    <SettingsCard>
      {choices.map(({ run, ...row }) => (
        <SettingsRow
          key={row.icon}
          {...row}
          onPress={() => {
            // Not awaited: `onChosen` follows at once, while an asynchronous export may still be
            // running.
            void run();
            onChosen();
          }}
        />
      ))}
    </SettingsCard>
  );
}
