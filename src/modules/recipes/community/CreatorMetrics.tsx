/*
 * Shows an author how their published recipes are doing: three figures for likes, saved copies and
 * approval rate, then a bar of likes for each recipe. All numbers come from one calculation over
 * the publications passed in, and this component only arranges and labels them.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { creatorMetrics } from '../rules/publications';
import type { PublicRecipe } from '../rules/recipeMapping';
import { Figures } from '../shared/Figures';

/**
 * Each bar's percent becomes the width of its filled part, so 40 fills two fifths of the track.
 * The like count beside the title is the recipe's own number, not the percentage.
 */
export function CreatorMetrics({ publications }: { publications: PublicRecipe[] }) {
  const { t } = useTranslation();
  const metrics = creatorMetrics(publications);
  // Without metrics the whole section disappears, heading included, so the parent needs no check
  // of its own.
  if (!metrics) return null;
  // Each name completes a text key such as myPublications.metrics.likes, and the constant
  // assertion keeps the names literal so that the keys can be checked. The approval rate is
  // already on a scale of percent: 75 becomes "75%".
  const tiles = [
    { name: 'likes', icon: 'favorite', color: 'text-red-500', value: metrics.likes },
    { name: 'saved', icon: 'bookmark', color: 'text-primary', value: metrics.copies },
    {
      name: 'approved',
      icon: 'verified',
      color: 'text-success',
      value: `${metrics.approvalRate}%`,
    },
  ] as const;

  return (
    <section className="control-card flex min-w-0 flex-col gap-3 p-4">
      <div className="flex items-center gap-3">
        <Icon name="analytics" className="text-primary" />
        <div>
          <h2 className="font-semibold">{t('myPublications.metrics.title')}</h2>
          <p className="text-sm text-on-surface-variant">{t('myPublications.metrics.subtitle')}</p>
        </div>
      </div>
      <Figures
        figures={tiles.map(({ name, icon, color, value }) => ({
          label: t(`myPublications.metrics.${name}`),
          value: (
            <span className="flex items-center justify-center gap-1.5 text-lg">
              <Icon filled name={icon} size={18} className={color} />
              {value}
            </span>
          ),
        }))}
      />
      <h3 className="text-sm font-semibold text-on-surface-variant">
        {t('myPublications.metrics.byRecipe')}
      </h3>
      <ul className="flex flex-col gap-2">
        {metrics.bars.map(({ publication: { id, title, likes_count }, percent }) => (
          <li key={id}>
            <p className="mb-1 flex justify-between gap-3 text-sm">
              <span className="truncate">{title}</span>
              <span className="shrink-0 font-semibold tabular-nums">♥ {likes_count}</span>
            </p>
            <div className="h-1.5 rounded-full bg-primary/20">
              <div
                style={{ width: `${percent}%` }}
                className="h-full origin-left animate-grow-across rounded-full bg-primary transition-[width] duration-800 ease-out"
              />
            </div>
          </li>
        ))}
      </ul>
    </section>
  );
}
