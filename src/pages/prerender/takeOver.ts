import { enableStyles } from './loadApp';

/** Elements that every page has, except the one that only shows a spinner. */
const RENDERED = 'h1, h2, form, main';

/** Lets the application's own page take the place of the prerendered one as soon as it is rendered. */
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

/** The same page has been on screen: it needn't come in again. Spinners go on. */
function skipEntrance(root: HTMLElement) {
  for (const animation of root.getAnimations({ subtree: true })) {
    if (animation.effect?.getComputedTiming().endTime !== Infinity) animation.finish();
  }
}
