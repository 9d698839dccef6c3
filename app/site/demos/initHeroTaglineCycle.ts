/**
 * Changes the two words beside the heading, each on its own chain of timers. Once the texts are
 * there, apply shows the first words and starts the chains, and step then swaps a word and
 * schedules its own next run. Both chains keep their timers in one set, so a single call of stop
 * ends them.
 */
const WORDS = [
  { id: 'word-left', list: 'tagline_left_list', fallback: ['Time', 'Tasks', 'Thoughts'] },
  { id: 'word-right', list: 'tagline_right_list', fallback: ['in sight', 'in reach', 'in place'] },
];

const FIRST_STEP_MS = 6000;
const APART_MS = 3000;
const LEAVE_MS = 500;
const STAY_MS = 5500;

/** Changes the two words beside the heading in turn. Returns a function that stops it. */
export function initHeroTaglineCycle(
  window: Window = globalThis.window,
  { document } = window,
): () => void {
  const timers = new Set<number>();
  let shown = '';

  const later = (step: () => void, wait: number) => {
    const timer = window.setTimeout(() => {
      // A timer that has fired leaves the set, which thus holds only pending ones.
      timers.delete(timer);
      step();
    }, wait);
    timers.add(timer);
  };
  const stop = () => {
    for (const timer of timers) window.clearTimeout(timer);
    timers.clear();
  };

  function apply() {
    // The page keeps its first words until its texts are loaded.
    if (window.i18n && !window.i18n.translations) return;
    const lists = WORDS.map(({ list, fallback }) => readWords(window, list) ?? fallback);
    const signature = JSON.stringify(lists);
    // Either language event may bring the same lists again, and then the running cycle goes on
    // undisturbed.
    if (signature === shown) return;
    shown = signature;
    // Old chains must end first, or two of them would write to the same element.
    stop();
    const isStill = window.matchMedia('(prefers-reduced-motion: reduce)').matches;
    for (const [index, { id }] of WORDS.entries()) {
      const element = document.getElementById(id);
      const words = lists[index] ?? [];
      if (!element) continue;
      element.classList.remove('exit', 'enter');
      element.textContent = words[0] ?? '';
      // The left word first changes after 6 s and the right one after 9 s. Each round takes 500 +
      // 5500 ms, so they stay 3 s apart.
      if (!isStill) later(() => step(element, words, 1), FIRST_STEP_MS + index * APART_MS);
    }
  }

  function step(element: HTMLElement, words: readonly string[], next: number) {
    element.classList.add('exit');
    later(() => {
      // The count only grows, and the remainder wraps it: with three words, 3 leads back to the
      // first.
      element.textContent = words[next % words.length] ?? '';
      element.classList.replace('exit', 'enter');
      // Reading the position makes the browser place the new word below, from where it then moves up.
      element.getBoundingClientRect();
      element.classList.remove('enter');
      later(() => step(element, words, next + 1), STAY_MS);
    }, LEAVE_MS);
  }

  apply();
  window.addEventListener('i18nReady', apply);
  window.addEventListener('languageChanged', apply);
  window.addEventListener('pagehide', stop);
  return () => {
    stop();
    window.removeEventListener('i18nReady', apply);
    window.removeEventListener('languageChanged', apply);
    window.removeEventListener('pagehide', stop);
  };
}

function readWords({ i18n }: Window, name: string): string[] | null {
  const list = i18n?.translations && i18n.t(`landing.hero.${name}`, { returnObjects: true });
  const isComplete =
    Array.isArray(list) &&
    list.length > 0 &&
    list.every((word) => typeof word === 'string' && word.trim());
  return isComplete ? list : null;
}
