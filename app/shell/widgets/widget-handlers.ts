/*
 * Maps requests of pages to calls of the widget window manager and returns its answers. Payloads
 * come unchecked, so the handlers test what they rely on, and a refusal is an ordinary result with
 * an error code, not an exception. Most requests about one widget find it through findId, which
 * falls back to the calling page.
 */
import { isRecord } from '../../src/utils/isRecord';
import type { Handlers } from '../channels/handle-requests';
import type { Shell } from '../main/shell';
import type { ShellWindow } from '../runtime/desktopRuntime';
import { parseWidgetTypeFromPayload } from './widget-config';

const refuse = (error: string) => ({ success: false, error }) as const;

/** Requests of pages about widgets. If the page of a widget names none, it means its own. */
export function createWidgetHandlers({
  widgetWindowManager: widgets,
}: Pick<Shell, 'widgetWindowManager'>) {
  const findOwnId = ({ page }: ShellWindow) => widgets.findWidgetIdByWebContentsId(page.id);

  function findId(caller: ShellWindow, payload?: { id?: string }): string | null {
    const id = payload?.id;
    // An id that belongs to no widget is treated like a missing one. The result is null if the
    // caller is no widget either.
    return id !== undefined && widgets.hasWidget(id) ? id : findOwnId(caller);
  }

  return {
    'widget:create': (_caller, payload) => {
      const type = parseWidgetTypeFromPayload(payload);
      // The manager gets the whole payload, of which only the type has been checked here.
      return type ? widgets.createWidget(type, payload) : refuse('invalid_widget_type');
    },
    'widget:list': () => ({ success: true, widgets: widgets.listWidgets() }),
    'widget:close': (caller, payload) => widgets.closeWidget(findId(caller, payload)),
    'widget:minimize': (caller, payload) => widgets.minimizeWidget(findId(caller, payload)),
    'widget:toggleFullscreen': (caller, payload) =>
      widgets.toggleFullscreen(findId(caller, payload)),
    'widget:updateBounds': (_caller, payload) =>
      isRecord(payload)
        ? widgets.updateBounds(payload.id, payload.bounds)
        : refuse('invalid_payload'),
    'widget:togglePin': (caller, payload) =>
      isRecord(payload)
        ? widgets.togglePin(findId(caller, payload), Boolean(payload.pinned))
        : refuse('invalid_payload'),
    'widget:set-theme': (caller, payload) => {
      // Ignores an id in the payload: a page sets the theme of its own widget only.
      const id = findOwnId(caller);
      return id ? widgets.setTheme(id, payload?.theme) : refuse('widget_not_found');
    },
    'widget:set-buttons-visible': (caller, payload) =>
      widgets.setWindowButtonsVisible(findId(caller, payload), Boolean(payload?.visible)),
    'widget:get-snapshot': () => ({ success: true, ...widgets.getSnapshot() }),
  } satisfies Partial<Handlers>;
}
