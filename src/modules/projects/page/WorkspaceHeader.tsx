/*
 * Draws the top of the project workspace: the current view's icon and name, the number of
 * projects, and buttons for the explorer, the timer and the settings. The first two are opened by
 * the parent through callbacks, whereas the settings are a page of their own, reached through the
 * router.
 */
import { useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { HeaderActionButton } from '@/ui/HeaderActionButton';
import { Icon } from '@/ui/Icon';
import type { ViewMode } from '../rules/vocabulary';
import { VIEW_ICONS } from './options';

interface WorkspaceHeaderProps {
  /**
   * Selects both icon and heading, so a new view mode needs an entry in VIEW_ICONS and a text
   * under projectsPage.views.
   */
  viewMode: ViewMode;
  /**
   * Only 1 takes the singular text; 0 shares the plural.
   */
  count: number;
  /**
   * Called from two places, the project count and the folder button.
   */
  onExplore: () => void;
  onFocus: () => void;
}

export function WorkspaceHeader({ viewMode, count, onExplore, onFocus }: WorkspaceHeaderProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  // The count is 44 px high for touch, but its negative margins take off 10 px above and below, so
  // it fills only 24 px of the layout.
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-1">
      <span className="flex size-11 items-center justify-center rounded-xl bg-primary/10 text-primary">
        <Icon name={VIEW_ICONS[viewMode]} />
      </span>
      <div className="max-w-full flex-1 basis-24">
        <h1 className="text-lg leading-tight font-bold md:text-2xl">
          {t(`projectsPage.views.${viewMode}`)}
        </h1>
        <button
          type="button"
          onClick={onExplore}
          className="-my-2.5 flex min-h-11 items-center text-sm text-on-surface-variant hover:text-primary"
        >
          {t(count === 1 ? 'projectsPage.countOne' : 'projectsPage.count', { n: count })}
          <Icon name="expand_more" size={18} />
        </button>
      </div>
      <div className="ml-auto flex items-center gap-1">
        <HeaderActionButton
          icon="folder_managed"
          label={t('projectsPage.explorer.open')}
          onPress={onExplore}
        />
        <button
          type="button"
          title={t('projectsPage.startPomodoro')}
          onClick={onFocus}
          className="flex min-h-11 items-center gap-1.5 rounded-full bg-primary/10 px-3 text-sm font-semibold text-primary transition hover:bg-primary/20"
        >
          <Icon name="timer" size={20} />
          <span className="max-sm:sr-only">{t('projectsPage.focus')}</span>
        </button>
        <HeaderActionButton
          icon="settings"
          label={t('projectsPage.settings')}
          onPress={() => void navigate('/settings/projects')}
        />
      </div>
    </div>
  );
}
