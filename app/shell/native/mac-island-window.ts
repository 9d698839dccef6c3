/*
 * Loads the native module that places the dock's windows on macOS, and wraps it in a function that
 * takes a window, a rectangle and the island flag. Other systems get null silently, while a
 * failure to prepare or load the module is logged first. Callers therefore have a single case to
 * handle.
 */
import type { PlaceIslandWindow } from '../dock/dock-state';
import type { Application } from '../runtime/desktopRuntime';
import type { LogDesktop } from '../texts/desktop-log';
import { type NativeApp, prepareNative } from './native-files';

type IslandWindowOptions = {
  app: NativeApp & Pick<Application, 'platform' | 'loadModule'>;
  sourcePath: string;
  logger?: LogDesktop;
};

/** Answers where the window's top edge is afterwards. */
export type SetNativeBounds = (
  handle: Uint8Array,
  x: number,
  y: number,
  width: number,
  height: number,
  isIsland?: boolean,
) => number;

/** Null if the native module can't be used. The dock then places its windows itself. */
export async function createMacIslandWindow({
  app,
  sourcePath,
  logger,
}: IslandWindowOptions): Promise<PlaceIslandWindow | null> {
  if (app.platform !== 'darwin') return null;
  try {
    const file = await prepareNative(app, sourcePath);
    const { setBounds } = app.loadModule(file) as { setBounds: SetNativeBounds };
    // The handle is fetched at each placement, so one loaded module serves any window.
    return (window, { x, y, width, height }, isIsland) =>
      setBounds(window.getNativeHandle(), x, y, width, height, isIsland);
  } catch (error) {
    const { message } = error as Error;
    logger?.('warn', 'Native island window placement unavailable', { message });
    return null;
  }
}
