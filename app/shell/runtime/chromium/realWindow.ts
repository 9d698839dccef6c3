import { setTimeout } from 'node:timers/promises';
import type { CDPSession } from 'playwright';
import type { Rectangle } from '../desktopRuntime';

/** Where the browser shows a window on the screen. It can't hide windows, so hidden ones are minimised. */
export type RealPlace = {
  bounds: Rectangle;
  state: 'normal' | 'minimized' | 'maximized' | 'fullscreen';
};

/** Sets the size of a page without a screen. Its window has no frame, so the page fills it. */
export async function sizePage(session: CDPSession, { width, height }: Rectangle) {
  const metrics = { width, height, deviceScaleFactor: 0, mobile: false };
  await session.send('Emulation.setDeviceMetricsOverride', metrics);
}

export async function placeWindow(session: CDPSession, { bounds, state }: RealPlace) {
  const { windowId } = await session.send('Browser.getWindowForTarget');
  const set = (bounds: object) => session.send('Browser.setWindowBounds', { windowId, bounds });
  const bring = async (state: RealPlace['state']) => {
    if ((await findWindow(session)).state === state) return;
    await set({ windowState: state });
    // The window manager takes a moment, and until then the browser refuses every other change.
    for (let tries = 0; tries < 20; tries++) {
      if ((await findWindow(session)).state === state) return;
      await setTimeout(25);
    }
  };
  if (state === 'normal') {
    await bring('normal');
    await set({ left: bounds.x, top: bounds.y, width: bounds.width, height: bounds.height });
  } else if ((await findWindow(session)).state !== state) {
    // The browser can change a special state only to the normal one, not to another special one.
    await bring('normal');
    await bring(state);
  }
}

export async function findWindow(session: CDPSession): Promise<RealPlace> {
  const { bounds } = await session.send('Browser.getWindowForTarget');
  const { left: x = 0, top: y = 0, width = 0, height = 0, windowState: state = 'normal' } = bounds;
  return { bounds: { x, y, width, height }, state };
}
