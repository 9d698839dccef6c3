// Runs inline at the head of the large pages. A page that the browser has kept may ask for the scripts of an
// older release: when these are gone, nothing else could say so.
addEventListener(
  'error',
  ({ target }) => {
    if (target instanceof HTMLScriptElement) document.documentElement.dataset.incomplete = '';
  },
  true,
);
addEventListener('click', ({ target }) => {
  if (target instanceof HTMLElement && target.matches('.launch-fault button')) location.reload();
});
