/*
 * Switches the sample board's tabs: a click marks the tab, fades the tiles out, puts in a copy of
 * the tab's template and fades back in.
 */
import { followContents } from './followContents';

const FADE_MS = 150;

followContents('-50% 0px -50% 0px', { isSmooth: true });

const container = document.getElementById('tab-content-container');
const tabs = [...document.querySelectorAll<HTMLElement>('[data-tab]')];
let fading: ReturnType<typeof setTimeout> | undefined;

for (const chosen of tabs) {
  chosen.addEventListener('click', () => {
    for (const tab of tabs) {
      tab.classList.toggle('is-active', tab === chosen);
      tab.setAttribute('aria-pressed', String(tab === chosen));
    }
    const tiles = document.querySelector<HTMLTemplateElement>(`#tiles-${chosen.dataset.tab}`);
    if (!container || !tiles) return;
    container.style.opacity = '0';
    // A second choice within 150 ms replaces the pending swap.
    clearTimeout(fading);
    fading = setTimeout(() => {
      container.replaceChildren(tiles.content.cloneNode(true));
      container.style.opacity = '1';
    }, FADE_MS);
  });
}
