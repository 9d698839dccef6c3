import { afterEach, beforeAll, beforeEach } from 'vitest';
import { cdp, commands } from 'vitest/browser';
import { cleanup } from 'vitest-browser-react';
import { i18n } from '../../app/src/services/i18n';
import '../../app/src/ui/styles.css';
import { LANGUAGE } from '../moment';

declare module 'vitest/browser' {
  interface BrowserCommands {
    playOutside: () => Promise<void>;
  }
}

beforeAll(() => commands.playOutside());

// Vite reports a syntax error in any file on the pages of all tests, which nobody could press then.
const noReports = new CSSStyleSheet();
noReports.replaceSync('vite-error-overlay { display: none }');
document.adoptedStyleSheets.push(noReports);

beforeEach(async () => {
  // The former test's page stores what was being written there when it closes, so it has to close first.
  await cleanup();
  // A press on the empty page ends the sentence. Else the caret would go back to it in this test.
  document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  localStorage.clear();
  sessionStorage.clear();
  // A picture that waits here for room would become a card on the board of the next test.
  for (const name of await caches.keys()) await caches.delete(name);
  await i18n.changeLanguage(LANGUAGE);
});

// If a row moves away while it is pressed for a drag, Playwright presses again and then misses that
// the drag begins. The drag would go on, and the page would get no mouse events in any later test.
afterEach(async ({ task }) => {
  if (task.result?.state !== 'fail') return;
  const data = { items: [], dragOperationsMask: 0 };
  await cdp().send('Input.dispatchDragEvent', { type: 'dragCancel', x: 0, y: 0, data });
});
