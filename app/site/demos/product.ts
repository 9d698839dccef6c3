/*
 * Brings the product page to life: the changing words where the page has them, the light and the
 * staggered texts of the cards, and the tabs of the dimensions. The parts share no state and work
 * on the page's elements directly.
 */
import { initHeroTaglineCycle } from './initHeroTaglineCycle';

if (document.getElementById('word-left')) initHeroTaglineCycle();
letCardsGlow();
revealCards();
showDimensions();

/** The light on a card follows the pointer. */
function letCardsGlow() {
  // One listener on the document serves all cards, as closest finds the card from whatever lies
  // under the pointer.
  document.addEventListener('pointermove', ({ target, clientX, clientY }) => {
    const card = target instanceof Element && target.closest<HTMLElement>('.lens-card');
    if (!card) return;
    const { left, top } = card.getBoundingClientRect();
    // The position is relative to the card: a pointer at 250 over a card that starts at 200 gives
    // 50px.
    card.style.setProperty('--mouse-x', `${clientX - left}px`);
    card.style.setProperty('--mouse-y', `${clientY - top}px`);
  });
}

/** A card's words come one after the other when it is first seen. */
function revealCards() {
  const observer = new IntersectionObserver(
    (entries) => {
      for (const { isIntersecting, target } of entries) {
        if (!isIntersecting) continue;
        // Each card plays only once. Its texts follow 100 ms apart, the third one after 200 ms.
        observer.unobserve(target);
        for (const [index, text] of target.querySelectorAll('.reveal-text').entries()) {
          setTimeout(() => text.classList.add('visible'), index * 100);
        }
      }
    },
    { threshold: 0.2 },
  );
  for (const card of document.querySelectorAll('.lens-card')) {
    // The classes must be there before the observer reports, since its callback looks for them.
    card.querySelector('h3')?.classList.add('reveal-text');
    card.querySelector('p')?.classList.add('reveal-text');
    observer.observe(card);
  }
}

/** Shows the modules for time, information or perception. */
function showDimensions() {
  const tabs = [...document.querySelectorAll<HTMLElement>('[data-dimension-tab]')];
  const panels = [...document.querySelectorAll<HTMLElement>('[data-dimension-panel]')];

  function setActiveDimension(dimension: string | undefined) {
    for (const tab of tabs) {
      const isActive = tab.dataset.dimensionTab === dimension;
      tab.classList.toggle('is-active', isActive);
      tab.setAttribute('aria-pressed', String(isActive));
    }
    for (const panel of panels) {
      panel.classList.toggle('hidden', panel.dataset.dimensionPanel !== dimension);
    }
  }

  for (const tab of tabs) {
    tab.addEventListener('click', () => setActiveDimension(tab.dataset.dimensionTab));
  }
  // A link may lead to a module in a panel that is not shown.
  const followAddress = () => {
    const target = document.getElementById(location.hash.slice(1));
    const panel = target?.closest<HTMLElement>('[data-dimension-panel]');
    if (!panel) return;
    setActiveDimension(panel.dataset.dimensionPanel);
    // The panel is shown first, because an element that isn't displayed can't be scrolled to.
    target?.scrollIntoView();
  };
  window.addEventListener('hashchange', followAddress);
  setActiveDimension('time');
  // This comes after the default, so that a hash inside another panel wins.
  followAddress();
}
