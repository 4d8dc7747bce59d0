// Runs before the first paint, so that nobody sees another theme flash by.
(() => {
  const root = document.documentElement;
  let theme = 'dark';
  try {
    theme = localStorage.getItem('theme') || theme;
    root.lang = localStorage.getItem('app_language') === 'en' ? 'en' : 'es';
  } catch {}
  if (/^(dark|amoled|cyberpunk|emerald|ocean|amber)$/.test(theme)) root.classList.add('dark');
  if (/^(amoled|cyberpunk|rose|emerald|ocean|amber)$/.test(theme)) {
    root.classList.add(`theme-${theme}`);
    root.dataset.theme = theme;
  }
})();
