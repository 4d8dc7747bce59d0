/*
 * Lists the audit log with a text search and a filter by action. Both work in the browser on the
 * entries already loaded, so typing or choosing sends no request. The body shows one of four
 * things, namely loading, error, an empty state or the table, while the search and the filter stay
 * in place above it. The refresh and retry buttons both act on the same query.
 */
import { useEffect, useState } from 'react';
import { finderOf } from '@/core/formats';
import { translate, useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { QueryError } from '@/ui/QueryError';
import { SearchInput } from '@/ui/SearchInput';
import { Select } from '@/ui/Select';
import { type AuditLog, useAuditLogs } from '../data/reports';
import { formatDay, formatTime } from '../rules/dates';
import { showStaffError } from '../shared/feedback';
import { Loading, RefreshButton, TabPage } from '../shared/layout';
import { Chip, type Tone } from '../shared/tones';

/**
 * Each name is the last part of a text key under admin.audit. The order has to match the order of
 * the cells in AuditRow.
 */
const COLUMNS = ['colDate', 'colUser', 'colAction', 'colDetails'] as const;

/**
 * Looks for lower-case words anywhere in the action name, and the first match wins: 'close_ticket'
 * is an error, 'create_user' a success, 'edit_user' a warning and 'login' primary. A name with
 * both 'create' and 'delete' gets the error tone, so keep that test first. The chip's upper case
 * is only styling and doesn't affect the match.
 */
function auditActionColor(action: string): Tone {
  if (/delete|suspend|close/.test(action)) return 'error';
  if (/create|add|open/.test(action)) return 'success';
  return /update|edit/.test(action) ? 'warning' : 'primary';
}

/**
 * Falls back from the email to the user id and then to an empty string, which the row replaces
 * with 'N/A'.
 */
const actorOf = ({ users, user_id }: AuditLog) => users?.email ?? user_id ?? '';

export default function AdminAuditTab() {
  const { t } = useTranslation();
  const query = useAuditLogs();
  const [search, setSearch] = useState('');
  const [action, setAction] = useState('');
  const { data: logs = [], error } = query;

  // Depends on the error, so the toast appears once for each new error and not on every render. It
  // uses the imported translate instead of t, which would otherwise belong in the dependencies and
  // could repeat the toast when it changes.
  useEffect(() => {
    if (error) showStaffError(translate('admin.audit.fetchError'));
  }, [error]);

  // An entry has to pass both the action filter and the search. The search covers action, email,
  // user id and target id, but neither the full name nor the details, although the row shows them.
  const isFound = finderOf(search.trim());
  // Built from all loaded entries, not from the filtered ones; otherwise choosing one action would
  // remove the others from the select. The set drops repeats and keeps the order of first
  // appearance.
  const actions = new Set(logs.map((log) => log.action));
  const shown = logs.filter(
    (log) =>
      (!action || log.action === action) &&
      isFound(log.action, log.users?.email, log.user_id, log.target_id),
  );

  // The order of the tests matters. While pending or after an error the list can be empty too, so
  // the empty state comes last, or it would claim that there are no logs. An error also takes the
  // place of entries loaded earlier.
  function body() {
    if (query.isPending) return <Loading />;
    if (error)
      return (
        <QueryError message={t('admin.audit.loadError')} onRetry={() => void query.refetch()} />
      );
    // Two cases end here: if entries were loaded, the filters excluded them all; if none were, the
    // log itself is empty.
    if (shown.length === 0) {
      return (
        <EmptyState
          icon="history"
          title={t(logs.length ? 'admin.audit.noResults' : 'admin.audit.noLogs')}
        />
      );
    }
    return (
      <div className="control-card">
        {/* On phones each row is a small grid instead of a line that would scroll sideways. */}
        <table className="w-full text-left text-sm max-md:block">
          <thead className="text-xs text-on-surface-variant uppercase max-md:sr-only">
            <tr className="border-b border-outline-variant/60">
              {COLUMNS.map((column) => (
                <th key={column} className="p-3 font-semibold">
                  {t(`admin.audit.${column}`)}
                </th>
              ))}
            </tr>
          </thead>
          <tbody className="divide-y divide-outline-variant/60 max-md:block">
            {shown.map((log) => (
              <AuditRow key={log.id} log={log} />
            ))}
          </tbody>
        </table>
      </div>
    );
  }

  return (
    <TabPage
      title={t('admin.audit.title')}
      subtitle={t('admin.audit.subtitle')}
      action={<RefreshButton label={t('admin.audit.refresh')} query={query} />}
    >
      <div className="grid gap-3 sm:grid-cols-[2fr_1fr]">
        <SearchInput
          placeholder={t('admin.audit.searchPlaceholder')}
          value={search}
          onChange={setSearch}
        />
        <Select
          ariaLabel={t('admin.audit.colAction')}
          placeholder={action}
          options={[
            { value: '', label: t('admin.audit.allActions') },
            ...[...actions].map((value) => ({ value, label: value })),
          ]}
          value={action}
          onChange={setAction}
        />
      </div>
      {body()}
    </TabPage>
  );
}

/**
 * Draws one entry, with its cells in the order of COLUMNS. An empty full name counts as unknown,
 * like a missing one. Only null details get the 'no details' text, so an empty object is still
 * printed as {}; the indented JSON relies on the pre-wrap style to keep its lines and still break
 * long ones.
 */
function AuditRow({ log }: { log: AuditLog }) {
  const { t } = useTranslation();
  return (
    <tr className="grid-cols-[auto_1fr] gap-x-4 gap-y-2 align-top max-md:grid max-md:p-3 md:*:p-3">
      <td className="whitespace-nowrap tabular-nums">
        <p className="font-medium">{formatDay(log.created_at)}</p>
        <p className="text-xs text-on-surface-variant">{formatTime(log.created_at)}</p>
      </td>
      <td className="wrap-anywhere md:w-1/4">
        <p className="font-medium">{log.users?.full_name || t('admin.audit.unknownUser')}</p>
        <p className="text-xs text-on-surface-variant">{actorOf(log) || 'N/A'}</p>
      </td>
      <td className="col-span-2">
        <Chip tone={auditActionColor(log.action)} className="uppercase">
          {log.action}
        </Chip>
      </td>
      <td className="col-span-2 space-y-1 text-xs text-on-surface-variant wrap-anywhere md:w-2/5">
        {log.details === null ? (
          <p>{t('admin.audit.noDetails')}</p>
        ) : (
          <pre className="rounded-lg bg-surface-container p-2 whitespace-pre-wrap">
            {JSON.stringify(log.details, null, 2)}
          </pre>
        )}
        {log.target_id && <p>Target ID: {log.target_id}</p>}
      </td>
    </tr>
  );
}
