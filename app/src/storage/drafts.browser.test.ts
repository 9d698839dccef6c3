import { expect, test } from 'vitest';
import { keepDrafts, readDraft } from './drafts';

const KEY = 'nefo-brain-dump-input-draft';

/** As the page and its tab go, and another tab begins. */
function closeWindow(text: string) {
  sessionStorage.setItem(KEY, text);
  window.dispatchEvent(new Event('pagehide'));
  sessionStorage.clear();
}

test('what closed windows leave behind comes back once, and a page that loads again keeps its own', () => {
  keepDrafts();
  closeWindow('Call Mina');
  closeWindow('Ask Ada');
  expect([readDraft(KEY), readDraft(KEY)]).toEqual(['Ask Ada', 'Ask Ada']);

  window.dispatchEvent(new Event('pagehide'));
  window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
  sessionStorage.clear();
  expect(readDraft(KEY)).toBe('Call Mina');
  sessionStorage.clear();
  expect(readDraft(KEY)).toBeNull();
  expect(localStorage.length).toBe(0);
});
