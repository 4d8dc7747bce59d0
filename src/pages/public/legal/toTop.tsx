/*
 * Takes the reader back to the top, from a floating button or from any other control that calls
 * `scrollToTop`.
 */
import { useSyncExternalStore } from 'react';
import { useTranslation } from '@/core/texts';
import { focusArea } from '@/ui/focusArea';
import { Icon } from '@/ui/Icon';

const FAR_PX = 300;

export function scrollToTop() {
  scrollTo({ top: 0, behavior: 'smooth' });
  const page = document.querySelector<HTMLElement>('.page');
  // The floating button becomes inert near the top and cannot keep the focus.
  if (page) focusArea(page);
}

function watchScroll(onScroll: () => void) {
  addEventListener('scroll', onScroll, { passive: true });
  return () => removeEventListener('scroll', onScroll);
}

export function FloatingBackToTop() {
  const { t } = useTranslation();
  // The snapshot is a boolean, so scrolling renders the button again just when the 300 px mark is
  // crossed: 300 hides it, 301 shows it.
  const isFar = useSyncExternalStore(watchScroll, () => scrollY > FAR_PX);
  return (
    <button
      type="button"
      aria-label={t('common.backToTop')}
      title={t('common.backToTop')}
      inert={!isFar}
      onClick={scrollToTop}
      className="fixed right-4 bottom-[calc(4.75rem+env(safe-area-inset-bottom))] z-40 flex size-12 items-center justify-center rounded-full bg-primary text-on-primary shadow-lg transition duration-300 ease-spring hover:brightness-110 inert:translate-y-3 inert:scale-75 inert:opacity-0"
    >
      <Icon name="arrow_upward" />
    </button>
  );
}
