/*
 * Connects three request channels to the shell's shortcut functions and hands on the fields of the
 * payload. A missing payload arrives there as undefined arguments.
 */
import type { Handlers } from '../channels/handle-requests';
import type { Shell } from '../main/shell';

type Deps = Pick<
  Shell,
  | 'runDesktopShortcutAction'
  | 'updateDesktopShortcut'
  | 'updateAppShortcut'
  | 'getCompleteSettingsState'
>;

/** Requests of pages about shortcuts. */
export function createShortcutHandlers(shell: Deps) {
  // In `settings:update-shortcut` the order counts: the update is called before the settings are
  // read, so `state` is asked for after the change.
  return {
    'desktop:run-shortcut-action': (_caller, payload) =>
      shell.runDesktopShortcutAction(payload?.id, { noteSlot: payload?.noteSlot }),
    'settings:update-shortcut': async (_caller, payload) => ({
      ...shell.updateDesktopShortcut(payload?.id, payload?.shortcut, payload?.language),
      state: await shell.getCompleteSettingsState(payload?.language),
    }),
    'settings:update-app-shortcut': (_caller, payload) =>
      shell.updateAppShortcut(payload?.id, payload?.shortcut, payload?.language),
  } satisfies Partial<Handlers>;
}
