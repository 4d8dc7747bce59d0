// Runs before the first paint, so that nobody sees another theme flash by.
(() => {
  const root = document.documentElement;
  let theme = 'dark';
  try {
    theme = localStorage.getItem('theme') || theme;
    // Links in mails name the language of their letter, for a device where nobody has chosen one: Spanish
    // is stored there, too, and an account brings its own.
    const [, linked] = /[#&]language=(en|es)/.exec(location.hash) || [];
    const isChosen =
      (localStorage.getItem('app_language') === 'en' && !localStorage.getItem('language_linked')) ||
      localStorage.getItem('language_chosen') ||
      localStorage.getItem('preferences_owner');
    if (linked && !isChosen) {
      localStorage.setItem('app_language', linked);
      localStorage.setItem('language_linked', 'true');
    }
    root.lang = localStorage.getItem('app_language') === 'en' ? 'en' : 'es';
  } catch {}
  if (/^(dark|amoled|cyberpunk|emerald|ocean|amber)$/.test(theme)) root.classList.add('dark');
  if (/^(amoled|cyberpunk|rose|emerald|ocean|amber)$/.test(theme)) {
    root.classList.add(`theme-${theme}`);
    root.dataset.theme = theme;
  }
})();

// Safari, which alone has no idle callbacks, keeps a page that is left while it starts, and may never go on with it
// when Back leads there. The start page doesn't need the application: there the root is no first child.
addEventListener('pageshow', ({ persisted }) => {
  const isSafari = !('requestIdleCallback' in window);
  if (persisted && isSafari && document.querySelector('#root:empty:first-child')) location.reload();
});
