import type { Shell } from '../main/shell';
import type { MenuItem } from '../runtime/desktopRuntime';
import type { DesktopUiStrings } from '../texts/desktop-ui-strings';

/** For builds whose users are to look for updates themselves. */
const SHOW_MANUAL_UPDATE_ENTRY: boolean = false;

export const getUpdateEntry = (shell: Shell, { tray }: DesktopUiStrings): MenuItem[] =>
  SHOW_MANUAL_UPDATE_ENTRY
    ? [
        {
          label: tray.checkForUpdates,
          choose: () => void shell.checkForAppUpdates({ userInitiated: true }),
        },
      ]
    : [];
