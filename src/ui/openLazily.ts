import { showToast } from '@/core/notices/toast';
import { translate } from '@/core/texts';

/**
 * Opens something whose code is fetched only now. Without a connection it says so, where a lazy
 * component alone would take the whole page away.
 */
export async function openLazily<Loaded>(
  load: () => Promise<Loaded>,
  open: (loaded: Loaded) => void,
  onFailure?: () => void,
) {
  let loaded: Loaded;
  try {
    loaded = await load();
  } catch (error) {
    console.warn('A part of the page could not be loaded:', error);
    showToast({ message: translate('common.loadError'), icon: 'cloud_off' });
    onFailure?.();
    return;
  }
  open(loaded);
}
