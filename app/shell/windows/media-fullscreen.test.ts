/*
 * Runs the media fullscreen handlers against a fake window that writes each call into a list, then
 * compares the list with the expected order. The cases cover both kinds of fullscreen and two
 * windows that must keep their state.
 */
import { expect, test } from 'vitest';
import { createEvents } from '../runtime/createEvents';
import type { Cancellable, Rectangle, ShellWindow, WindowEvent } from '../runtime/desktopRuntime';
import { installMediaFullscreen } from './media-fullscreen';

const PLACE = { x: 10, y: 20, width: 300, height: 200 };

type Place = { isFull?: boolean; hasPlace?: boolean };

test.each<[NodeJS.Platform, Place, string[]]>([
  ['darwin', {}, ['simple true', 'focus', 'simple false', 'back']],
  ['win32', {}, ['full true', 'focus', 'full false', 'back']],
  ['darwin', { isFull: true }, ['focus']],
  ['darwin', { hasPlace: true }, ['focus']],
])('a player fills the screen of %s once, and leaves the window as it was: %o', (...row) => {
  const [platform, { isFull = false, hasPlace = false }, expected] = row;
  const { on, emit } = createEvents<Record<WindowEvent, [Cancellable]>>();
  const done: string[] = [];
  const window = {
    on,
    isDestroyed: () => false,
    isFullScreen: () => isFull,
    isSimpleFullScreen: () => false,
    setFullScreen: (full: boolean) => done.push(`full ${full}`),
    setSimpleFullScreen: (full: boolean) => done.push(`simple ${full}`),
    getBounds: () => PLACE,
    // Compares by identity: the handler must hand back the very object that `getBounds` gave it.
    setBounds: (bounds: Rectangle) => done.push(bounds === PLACE ? 'back' : 'elsewhere'),
    page: { focus: () => done.push('focus') },
  } as unknown as ShellWindow;
  installMediaFullscreen(window, { platform, useExistingViewport: () => hasPlace });

  // The second round shows that leaving clears the remembered state. Each event comes twice, and
  // the repeat must add nothing: on win32, four events still give four entries, two for entering
  // and two for leaving.
  for (let round = 1; round <= 2; round++) {
    done.length = 0;
    for (const event of ['enter', 'enter', 'leave', 'leave'] as const) {
      emit(`${event}PageFullScreen`, { cancel() {} });
    }
    expect(done).toEqual(expected);
  }
});
