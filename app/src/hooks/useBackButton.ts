import { useEffect, useEffectEvent } from 'react';
import { hasTouchInput } from './useTouchDevice';

/** What closes the open layers, the topmost last. Each has an entry of its own in the history. */
const layers: (() => void)[] = [];
const countEntries = (): number => history.state?.layers ?? 0;
let entryCount = countEntries();

/** On a phone, the Back button closes what fills the screen, instead of leaving the page. */
export function useBackButton(isOpen: boolean, close: () => void) {
  const closeLatest = useEffectEvent(close);
  useEffect(() => {
    if (!isOpen || !hasTouchInput()) return;
    const layer = () => closeLatest();
    layers.push(layer);
    setTimeout(addEntries);
    // The entry stays for the next layer. Going back here would cancel a reload or a link that follows.
    return () => void layers.splice(layers.indexOf(layer), 1);
  }, [isOpen]);
}

function addEntries() {
  entryCount = countEntries();
  while (entryCount < layers.length) {
    // Otherwise the Back button would also scroll to where the page was when the layer opened.
    history.scrollRestoration = 'manual';
    history.pushState({ layers: ++entryCount }, '');
  }
  history.scrollRestoration = 'auto';
}

window.addEventListener('popstate', () => {
  const before = entryCount;
  entryCount = countEntries();
  if (entryCount >= before) return;
  const closing = layers.slice(entryCount, before).reverse();
  for (const close of closing) close();
  // The entry of a layer that was closed by other means is passed over.
  if (!closing.length) history.back();
  // A dialog may stay open, for example while it is busy.
  setTimeout(addEntries);
});
