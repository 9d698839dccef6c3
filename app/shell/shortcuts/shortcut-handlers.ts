import type { Handlers } from '../channels/handle-requests';
import type { Shell } from '../main/shell';

/** What pages ask of shortcuts. */
export function createShortcutHandlers(shell: Shell) {
  return {
    'desktop:run-shortcut-action': (_caller, { id, noteSlot }) =>
      shell.runDesktopShortcutAction(id, { noteSlot }),
    'settings:update-shortcut': async (_caller, { id, shortcut, language }) => ({
      ...shell.updateDesktopShortcut(id, shortcut, language),
      state: await shell.getCompleteSettingsState(language),
    }),
    'settings:update-app-shortcut': (_caller, { id, shortcut, language }) =>
      shell.updateAppShortcut(id, shortcut, language),
  } satisfies Partial<Handlers>;
}
