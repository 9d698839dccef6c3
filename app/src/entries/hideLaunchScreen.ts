const FADE_FALLBACK_MS = 320;

/** Fades out the static launch screen and removes it. Calling this more than once does no harm. */
export function hideLaunchScreen() {
  const screen = document.querySelector('.launch-screen');
  if (!screen) return;
  screen.classList.add('is-hidden');
  const remove = () => screen.remove();
  screen.addEventListener('transitionend', remove, { once: true });
  setTimeout(remove, FADE_FALLBACK_MS);
}
