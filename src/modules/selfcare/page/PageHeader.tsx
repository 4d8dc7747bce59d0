/*
 * Heads the page with its title and the ways to the cycle calendar and the settings. The cycle
 * button depends on the menstrual settings, which are read here and not passed in. It asks the
 * calendar to open the cycle view through the router's state, so the request doesn't show in the
 * address.
 */
import { useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { HeaderActionButton } from '@/ui/HeaderActionButton';
import { Icon } from '@/ui/Icon';
import { useMenstrualSettings } from '../data/cycle';

export function PageHeader() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  // Undefined until the settings are there, so the button appears late and never flashes up for
  // someone who has the cycle switched off.
  const tracksCycle = useMenstrualSettings().data?.is_enabled;
  return (
    <div className="flex flex-wrap items-center justify-end gap-2 lg:col-span-2">
      <Icon name="self_improvement" size={32} className="text-primary" />
      <div className="min-w-0 flex-1 basis-28">
        <h2 className="text-xl font-bold sm:text-2xl">{t('selfcarePage.heading')}</h2>
        <p className="text-sm text-on-surface-variant">{t('selfcarePage.subheading')}</p>
      </div>
      {tracksCycle && (
        <button
          type="button"
          title={t('selfcarePage.cycleHint')}
          aria-label={t('selfcarePage.cycleHint')}
          onClick={() => void navigate('/calendar', { state: { openMenstrual: true } })}
          className="flex min-h-11 items-center gap-1.5 rounded-full bg-pink-500/15 px-3 text-sm font-semibold text-pink-500 transition hover:bg-pink-500/25 active:scale-95 sm:px-4"
        >
          <Icon name="favorite" size={20} />
          <span className="max-sm:hidden">{t('selfcarePage.cycle')}</span>
        </button>
      )}
      <HeaderActionButton
        icon="settings"
        label={t('selfcarePage.settings')}
        onPress={() => void navigate('/settings/selfcare')}
      />
    </div>
  );
}
