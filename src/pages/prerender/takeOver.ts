import { enableStyles } from './loadApp';

/** Every page has one of these elements, except `LoadingPage` while it only shows its spinner. */
const RENDERED = 'h1, h2, form, main';

/**
 * Removes the prerendered page as soon as the application's own is rendered, which the selector `rendered` finds.
 * `before` is called while both pages are in the document.
 */
export function takeOver(
  prerendered: HTMLElement,
  root: HTMLElement,
  before = () => {},
  rendered = RENDERED,
) {
  const observer = new MutationObserver(() => {
    if (!root.querySelector(rendered)) return;
    observer.disconnect();
    enableStyles();
    before();
    prerendered.remove();
    // Reading the animations before the next frame would make the browser compute all styles twice.
    requestAnimationFrame(() => skipEntrance(root));
  });
  observer.observe(root, { childList: true, subtree: true });
}

/** Ends the entrance animations, since the same page was on the screen already. Spinners go on. */
function skipEntrance(root: HTMLElement) {
  for (const animation of root.getAnimations({ subtree: true })) {
    if (animation.effect?.getComputedTiming().endTime !== Infinity) animation.finish();
  }
}
