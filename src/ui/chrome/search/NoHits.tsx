/*
 * Fills the place of the search results when there are none to show, and says why. A pure function
 * turns the text, the chip and the trouble into an icon, a title and an explanation, which the
 * component lays out. With trouble the box has the role of an alert; without it the attribute is
 * left out.
 */
import { type Translate, useTranslation } from '@/core/texts';
import { Icon } from '../../Icon';
import type { SearchChip } from './sources';
import type { SearchTrouble } from './useSearch';

interface NoHitsProps {
  text: string;
  chip: SearchChip;
  trouble: SearchTrouble | undefined;
}

function explain(t: Translate, { text, chip, trouble }: NoHitsProps) {
  if (trouble === 'offline') {
    return { icon: 'cloud_off', title: t('common.sync.offline'), about: t('search.offline') };
  }
  // Any trouble other than being offline gets the general message, so a failed search is not
  // presented as one without hits.
  if (trouble) return { icon: 'error', title: t('common.loadError'), about: t('search.failed') };
  const about = t(chip === 'all' ? 'search.noHitsFor' : 'search.noHitsIn', {
    module: t(`search.chips.${chip}`),
    text,
  });
  return { icon: 'search_off', title: t('search.noHits'), about };
}

export function NoHits(props: NoHitsProps) {
  const { t } = useTranslation();
  const { icon, title, about } = explain(t, props);
  return (
    <div
      role={props.trouble && 'alert'}
      className="flex flex-col items-center px-4 py-14 text-center"
    >
      <span className="mb-4 flex size-16 items-center justify-center rounded-2xl bg-surface-container text-on-surface-variant">
        <Icon name={icon} size={32} />
      </span>
      <p className="font-semibold">{title}</p>
      <p className="mt-1 text-sm wrap-anywhere text-on-surface-variant">{about}</p>
    </div>
  );
}
