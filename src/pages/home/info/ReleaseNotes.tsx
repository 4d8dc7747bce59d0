/*
 * Shows the notes of one release, the newest unless the user picks another from a list of
 * versions. One query brings all releases with their texts in every language, so changing the
 * version or the language needs no further request. The picker appears only with two or more
 * releases. With no release to show, loaded data leads to an empty state and missing data to the
 * query's fallback.
 */
import { useState } from 'react';
import { allRows, defineQuery, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import { toDayKey } from '@/core/dates';
import { formatDisplayDate } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { QueryFallback } from '@/ui/ListState';
import { Markdown } from '@/ui/Markdown';
import { Swap } from '@/ui/Swap';

/**
 * The select embeds the translation rows of each release under the alias texts. The descending
 * order matters beyond display, since the first row is the one shown by default.
 */
const readReleases = () =>
  allRows(
    db
      .from('app_changelogs')
      .select('id, version, created_at, texts:app_changelog_translations(language, content)')
      .order('created_at', { ascending: false }),
  );
const releasesQuery = defineQuery('release_notes', readReleases, { dependsOn: ['app_changelogs'] });

export function ReleaseNotes() {
  const { t } = useTranslation();
  // With a stale time of 0, cached notes count as outdated at once, so opening the page can fetch
  // a release published since.
  const query = useUserQuery(releasesQuery(), { staleTime: 0 });
  const [chosenId, choose] = useState<string>();
  const releases = query.data ?? [];
  // Falls back to the newest release while nothing is chosen, and also if the chosen id is gone
  // after a refetch. With no releases at all it is undefined, which the markup below tests for.
  const shown = releases.find(({ id }) => id === chosenId) ?? releases[0];

  return (
    <section>
      <div className="mb-2 flex flex-wrap items-end justify-between gap-3">
        <h2 className="flex-1 basis-40 px-1 text-sm font-semibold text-on-surface-variant">
          {t('appInfo.changelog')}
        </h2>
        {releases.length > 1 && (
          <div className="control-field relative flex w-auto max-w-full min-w-36 items-center gap-2 pr-3 focus-within:border-primary focus-within:outline-2 focus-within:-outline-offset-1 focus-within:outline-primary">
            <span aria-hidden className="min-w-0 flex-1 wrap-anywhere">
              {shown?.version}
            </span>
            <Icon name="expand_more" size={22} className="text-on-surface-variant" />
            {/* A browser's own field would cut a long name; its text can't take a second line. */}
            <select
              aria-label={t('appInfo.chooseVersion')}
              value={shown?.id}
              onChange={(event) => choose(event.target.value)}
              className="absolute inset-0 size-full cursor-pointer opacity-0"
            >
              {releases.map(({ id, version }) => (
                <option key={id} value={id}>
                  {version}
                </option>
              ))}
            </select>
          </div>
        )}
      </div>
      {shown ? (
        <Swap id={shown.id} className="control-card p-5">
          <Release {...shown} />
        </Swap>
      ) : query.data ? (
        <EmptyState
          icon="history_edu"
          title={t('appInfo.noReleases')}
          description={t('appInfo.noReleasesDesc')}
        />
      ) : (
        <QueryFallback query={query} />
      )}
    </section>
  );
}

/**
 * The type is taken from what the query function returns, so a change to its select reaches this
 * component without a second declaration.
 */
function Release({ version, created_at, texts }: Awaited<ReturnType<typeof readReleases>>[number]) {
  const { language } = useTranslation();
  // Texts without content are put aside first, or an empty translation in the user's language
  // would win over a written one in another.
  const written = texts.filter(({ content }) => content);
  // With the app in Spanish, an empty Spanish text and a written English one, the English one is
  // shown. The wrapper's lang attribute then names the text's language and not the app's. If
  // nothing is written, only version and date remain.
  const text = written.find((one) => one.language === language) ?? written[0];
  return (
    <>
      <div className="flex flex-wrap items-baseline justify-between gap-x-3">
        <h3 className="font-mono text-lg font-bold wrap-anywhere">{version}</h3>
        <time dateTime={created_at} className="text-sm text-on-surface-variant">
          {formatDisplayDate(toDayKey(new Date(created_at)), language)}
        </time>
      </div>
      {text && (
        <div lang={text.language} className="mt-3">
          <Markdown>{text.content}</Markdown>
        </div>
      )}
    </>
  );
}
