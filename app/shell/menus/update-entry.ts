import type { Shell } from '../main/shell';
import type { MenuItem } from '../runtime/desktopRuntime';
import type { DesktopUiStrings } from '../texts/desktop-ui-strings';

export type UpdateEntryDeps = Pick<Shell, 'checkForAppUpdates'>;

/**
 * Whether the menus offer to look for updates. On macOS with Apple's processors, nothing else looks
 * for repairs: small updates that change only some files of a version.
 */
const SHOW_MANUAL_UPDATE_ENTRY = Boolean(import.meta.env.VITE_UPDATE_ENTRY);

export const getUpdateEntry = (shell: UpdateEntryDeps, { tray }: DesktopUiStrings): MenuItem[] =>
  SHOW_MANUAL_UPDATE_ENTRY
    ? [
        {
          label: tray.checkForUpdates,
          choose: () => void shell.checkForAppUpdates({ userInitiated: true }),
        },
      ]
    : [];
