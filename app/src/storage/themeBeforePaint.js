// Runs inline at the head of every page, so that no page is ever painted in the wrong theme.
(() => {
  // A site that embeds a module gives the theme in the address.
  const isEmbedded = location.pathname.startsWith('/embed/');
  let mode = isEmbedded && new URLSearchParams(location.search).get('theme');
  try {
    mode ||= JSON.parse(localStorage.getItem('nefo-darkmode-v3') ?? '');
  } catch {
    mode = 'light';
  }
  const systemIsDark = matchMedia('(prefers-color-scheme: dark)').matches;
  const isDark = mode === 'dark' || (mode === 'auto' && systemIsDark);
  document.documentElement.classList.toggle('dark', isDark);
})();
