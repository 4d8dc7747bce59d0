/*
 * Lists the published legal documents in a sheet, one card per document and version, with its text
 * folded away. The query starts when the component mounts, which the legal card does only while
 * the sheet is open. `ListState` takes the query and calls the row function with its rows.
 */
import { useTranslation } from '@/core/texts';
import { Disclosure } from '@/ui/Collapse';
import { EmptyState } from '@/ui/EmptyState';
import { ListState } from '@/ui/ListState';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { useLegalHistory } from '../data/settings';
import { formatMoment } from '../rules/dates';
import { type LegalType, spanishContent } from '../rules/settings';
import { Chip } from '../shared/tones';

/**
 * `as const` keeps each tone a literal, which `Chip` needs to accept it as a `Tone`.
 */
const BADGES = {
  terms: { label: 'admin.settings.termsLabel', tone: 'blue' },
  privacy: { label: 'admin.settings.privacyLabel', tone: 'purple' },
  cookies: { label: 'adminPage.legal.cookiesBadge', tone: 'amber' },
} as const;

export function LegalHistory({ onClose }: SheetProps) {
  const { t } = useTranslation();
  return (
    <Sheet wide title={t('admin.settings.legalHistoryTitle')} onClose={onClose}>
      <ListState
        query={useLegalHistory()}
        empty={<EmptyState icon="history" title={t('admin.settings.legalHistoryEmpty')} />}
      >
        {(rows) =>
          rows.map(({ id, type, version, is_active, users, created_at, content }) => {
            // The cast only satisfies the compiler. A row's type must be a key of `BADGES`,
            // because the lines below read `badge.tone` without a check.
            const badge = BADGES[type as LegalType];
            // The publisher's name falls back from full name to email to 'Admin'. It uses `||`, so
            // an empty name falls through like a missing one, and a row without a user still
            // renders. Empty Spanish content is replaced in the same way.
            return (
              <article key={id} className="control-card px-4 pt-4 pb-2">
                <div className="flex flex-wrap items-center gap-2">
                  <h3 className="font-semibold">
                    {t('admin.settings.versionLabel', { v: version })}
                  </h3>
                  <Chip tone={badge.tone}>{t(badge.label)}</Chip>
                  {is_active && <Chip tone="success">{t('adminPage.legal.active')}</Chip>}
                </div>
                <p className="text-sm text-on-surface-variant">
                  {t('adminPage.legal.publishedBy', {
                    name: users?.full_name || users?.email || 'Admin',
                    time: formatMoment(created_at),
                  })}
                </p>
                <Disclosure title={t('adminPage.legal.showContent')} className="text-sm">
                  <textarea
                    readOnly
                    aria-label={t(badge.label)}
                    value={spanishContent(content) || 'No content'}
                    className="control-field field-sizing-content max-h-50 resize-none font-mono text-sm"
                  />
                </Disclosure>
              </article>
            );
          })
        }
      </ListState>
    </Sheet>
  );
}
