/*
 * Makes the small pictures for the tray menu from drawings that are bundled as data URLs, so no
 * image file has to be found at run time. A picture is made when its key is first asked for and is
 * then kept for as long as the returned function lives.
 */
import type { WidgetType } from '../../src/bridge/widgets';
import type { DesktopRuntime, ShellImage } from '../runtime/desktopRuntime';
import board from './icons/board.png?inline';
import brainDump from './icons/brain-dump.png?inline';
import calendar from './icons/calendar.png?inline';
import focus from './icons/focus.png?inline';
import main from './icons/main.png?inline';
import quickAdd from './icons/quick-add.png?inline';
import settings from './icons/settings.png?inline';

/** The pictures have twice the size at which they are shown, for sharp screens. System menus take no SVG. */
const DRAWINGS = { main, quickAdd, brainDump, focus, board, calendar, settings };
export type TrayMenuIconKey = keyof typeof DRAWINGS;

const TRAY_MENU_ICON_SIZE = 16;

export function createMenuIcons({ images, application }: DesktopRuntime) {
  const trayMenuIconCache = new Map<TrayMenuIconKey, ShellImage>();

  return function getTrayMenuIcon(key: TrayMenuIconKey): ShellImage {
    // An empty image is kept as well, so a drawing that can't be read isn't tried again.
    const icon = trayMenuIconCache.get(key) ?? drawIcon(DRAWINGS[key]);
    trayMenuIconCache.set(key, icon);
    return icon;
  };

  function drawIcon(drawing: string): ShellImage {
    const icon = images.fromDataUrl(drawing);
    // There is nothing to scale, and the item still gets an image object.
    if (icon.isEmpty) return icon;
    const small = icon.resize({ width: TRAY_MENU_ICON_SIZE, height: TRAY_MENU_ICON_SIZE });
    return application.platform === 'darwin' ? small.asTemplate() : small;
  }
}

/**
 * Notes have no drawing of their own. Every other type is itself a key, so a new type without a
 * drawing doesn't compile.
 */
export const getWidgetMenuIconKey = (type: WidgetType): TrayMenuIconKey =>
  type === 'notes' ? 'board' : type;
