const FADE_FALLBACK_MS = 320;

/** Fades the static launch screen out and takes it off the page; may run more than once. */
export function hideLaunchScreen() {
  const screen = document.querySelector('.launch-screen');
  if (!screen) return;
  screen.classList.add('is-hidden');
  const remove = () => screen.remove();
  screen.addEventListener('transitionend', remove, { once: true });
  setTimeout(remove, FADE_FALLBACK_MS);
}
