/** Browsers leave a control half outside its row when Tab reaches it. */
export const showFocused = () =>
  document.addEventListener('focusin', ({ target }) => {
    if (!(target instanceof Element) || !target.matches('.scroll-row :focus-visible')) return;
    const place = target.getBoundingClientRect();
    const room = target.closest('.scroll-row')?.getBoundingClientRect() ?? place;
    if (place.left >= room.left && place.right <= room.right) return;
    target.scrollIntoView({ block: 'nearest', inline: 'center' });
  });
