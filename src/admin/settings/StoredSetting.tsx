import { type ReactNode, useState } from 'react';
import { useTranslation } from '@/core/texts';
import { PillButton } from '@/ui/PillButton';
import { QueryError } from '@/ui/QueryError';
import { TextArea } from '@/ui/TextArea';
import { useWrite } from '../shared/feedback';

interface StoredSettingProps<Value> {
  /** Undefined when `raw` can't be read. */
  value: Value | undefined;
  raw: unknown;
  /** What the editor starts from in that case. */
  substitute: () => Value | Promise<Value>;
  onRetry: () => void;
  children: (value: Value) => ReactNode;
}

/** A setting's editor. Over an unreadable value it opens only when asked to, so nobody saves blanks by mistake. */
export function StoredSetting<Value>(props: StoredSettingProps<Value>) {
  const { value, raw, substitute, onRetry, children } = props;
  const { t } = useTranslation();
  const [start, setStart] = useState<Value>();
  const [run, isBusy] = useWrite('Error fetching settings:', t('common.loadError'));
  const edited = value ?? start;
  if (edited !== undefined) return children(edited);
  return (
    <div className="control-card flex flex-col gap-3 p-4">
      <QueryError compact message={t('adminPage.settings.unreadable')} onRetry={onRetry} />
      <TextArea
        readOnly
        label={t('adminPage.settings.storedValue')}
        className="font-mono"
        value={typeof raw === 'string' ? raw : JSON.stringify(raw)}
      />
      <PillButton
        tone="warning"
        icon="edit"
        className="self-start"
        isBusy={isBusy}
        onClick={() => run(async () => setStart(await substitute()))}
      >
        {t('adminPage.settings.replace')}
      </PillButton>
    </div>
  );
}
