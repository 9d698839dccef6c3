/*
 * Answers the settings window: it reads and changes the shell's preferences, and passes requests
 * about the cloud task key on to the main window's page. Values from the page are checked at run
 * time before they are used, because the TypeScript types say nothing about what really arrives. A
 * change of preferences is answered with the complete state, read after the attempt to save.
 */
import type { CloudTaskApiState } from '../../src/bridge/cloudTaskApi';
import type { Requests } from '../../src/bridge/requests';
import type { DesktopPreferences } from '../files/desktop-preferences';
import type { Shell } from '../main/shell';
import { waitForFirst } from '../runtime/waitForFirst';
import { normalizeDesktopLocale } from '../texts/desktop-locale';
import type { WidgetWindowManager } from '../widgets/widget-window-manager';
import { closeWindow } from './close-window';
import type { Handlers } from './handle-requests';

type Deps = Pick<
  Shell,
  | 'settingsWindow'
  | 'createSettingsWindow'
  | 'getCompleteSettingsState'
  | 'updateDesktopPreferences'
  | 'expectRecording'
  | 'ensureMainWindow'
> & { widgetWindowManager: Pick<WidgetWindowManager, 'setAllPinned'> };

/**
 * Requests of the settings window: the shell's own settings, and the account's key for other
 * programs, which the main window's page manages.
 */
export function createSettingsHandlers(shell: Deps) {
  return {
    async 'settings:get-state'(caller, { language } = {}) {
      shell.expectRecording(caller);
      return { success: true, ...(await shell.getCompleteSettingsState(language)) };
    },

    'settings:open'(_caller, { tab } = {}) {
      shell.createSettingsWindow({ tab });
      return { success: true };
    },

    async 'settings:update-preferences'(_caller, payload) {
      // From here on, `change` holds nothing but checked values. The raw payload is used once
      // more, for the language of the answer.
      const change = readPreferences(payload);
      // The test is against undefined because false is a real choice, which unpins the widgets.
      if (change.widgetsAlwaysOnTop !== undefined)
        shell.widgetWindowManager.setAllPinned(change.widgetsAlwaysOnTop);
      const isSaved = shell.updateDesktopPreferences(change) !== null;
      // Read after the update, so that the page gets the state that now holds. It goes along with
      // a failure too, which lets the page correct a switch that it has already flipped.
      const state = await shell.getCompleteSettingsState(payload.language);
      return isSaved
        ? { success: true, ...state }
        : { success: false, error: 'not_saved', ...state };
    },

    'settings:record-keys'(caller, { isRecording }) {
      shell.expectRecording(caller, isRecording);
      return { success: true };
    },

    'settings:close'() {
      closeWindow(shell.settingsWindow);
      return { success: true };
    },

    async 'cloud-task-api:manage'(_caller, action) {
      // The action becomes part of a script that runs in the main window's page, so nothing but
      // these three fixed words may pass.
      if (!['status', 'rotate', 'revoke'].includes(action)) {
        return { success: false, error: 'unauthorized' };
      }
      const window = await shell.ensureMainWindow();
      if (!window) return { success: false, error: 'app_not_ready' };
      // Settles on whichever comes first: the page's answer, a failed script, a closed window or a
      // page that is left. Each of the last three gives `api_unavailable`.
      return waitForFirst<CloudTaskApiState>((settle) => {
        const fail = () => settle({ success: false, error: 'api_unavailable' });
        const { page } = window;
        page
          .run(buildManageScript(action))
          .then((answer) => settle(answer as CloudTaskApiState), fail);
        // A page that is loaded anew never answers what it was asked before.
        return [window.on('closed', fail), page.onLeave(fail)];
      });
    },
  } satisfies Partial<Handlers>;
}

/**
 * A switch that is missing from this list is dropped without an error when a page tries to change
 * it.
 */
const SWITCHES = [
  'launchAtLogin',
  'openAsHiddenOnLogin',
  'minimizeToTray',
  'restoreMainWindow',
  'restoreWidgets',
  'widgetsAlwaysOnTop',
  'mcpAllowWrite',
] as const;

/**
 * Keeps the known switches whose value is a boolean, so `{ launchAtLogin: true, restoreWidgets:
 * 'yes' }` becomes `{ launchAtLogin: true }`. Switches that were not sent stay absent, rather than
 * becoming false.
 */
function readPreferences(
  payload: Parameters<Requests['settings:update-preferences']>[0],
): Partial<DesktopPreferences> {
  const known = SWITCHES.filter((name) => typeof payload[name] === 'boolean');
  const change = Object.fromEntries(known.map((name) => [name, payload[name]]));
  return typeof payload.language === 'string'
    ? { ...change, language: normalizeDesktopLocale(payload.language) }
    : change;
}

/**
 * The function belongs to the page and may not be defined yet. The optional call then gives
 * undefined, and the script answers `app_not_ready` instead of throwing.
 */
const buildManageScript = (action: string) =>
  `window.tavrinManageCloudTaskApi?.('${action}') ?? { success: false, error: 'app_not_ready' }`;
