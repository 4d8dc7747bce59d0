import { enableStyles } from './loadApp';

/** What stands on every page but the one that only says to wait. */
const RENDERED = 'h1, h2, form, main';

/** Lets the application's own page take the place of the prerendered one as soon as it is rendered. */
export function takeOver(prerendered: HTMLElement, root: HTMLElement, before = () => {}) {
  const observer = new MutationObserver(() => {
    if (!root.querySelector(RENDERED)) return;
    observer.disconnect();
    enableStyles();
    before();
    prerendered.remove();
    // Asked any earlier, the page would be styled twice.
    requestAnimationFrame(() => skipEntrance(root));
  });
  observer.observe(root, { childList: true, subtree: true });
}

/** The same page has been on screen: it needn't come in again. Spinners go on. */
function skipEntrance(root: HTMLElement) {
  for (const animation of root.getAnimations({ subtree: true })) {
    if (animation.effect?.getComputedTiming().endTime !== Infinity) animation.finish();
  }
}
