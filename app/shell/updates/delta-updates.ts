/*
 * Joins the updater for small repairs to the shell and answers one function that starts a look for
 * them. The folders lead to the config and the files, and the client made from these goes into an
 * action that also gets the dialog, the locale and a way to quit. Client and action report to the
 * same progress callback, which does nothing while there is no main window.
 */
import type { Shell } from '../main/shell';
import type { Application, Network } from '../runtime/desktopRuntime';
import { getDesktopLocale } from '../texts/desktop-locale';
import { createDeltaUpdateAction, createDeltaUpdater } from './desktop-delta-updater';
import type { ShowMessageBox } from './message-box';
import { getUpdateFiles, readDeltaConfig, type UpdateFolders } from './update-files';

export type DeltaUpdatesDeps = Pick<
  Shell,
  'mainWindow' | 'isQuitting' | 'readDesktopPreferences'
> & {
  runtime: {
    application: Pick<Application, 'locale' | 'quit'>;
    folders: UpdateFolders;
    network: Pick<Network, 'fetch'>;
  };
};

/** Answers a function that looks for repairs. It throws in a build that was made without a place for them. */
export function createDeltaUpdates(shell: DeltaUpdatesDeps, dialog: ShowMessageBox) {
  const { application, folders, network } = shell.runtime;
  let desktopDeltaAction: ReturnType<typeof createDeltaUpdateAction> | null = null;

  const progress = (fraction: number) => shell.mainWindow?.setProgress(fraction);

  function createAction() {
    const { config, ...files } = getUpdateFiles(folders);
    return createDeltaUpdateAction({
      client: createDeltaUpdater({
        ...files,
        config: readDeltaConfig(config),
        fetcher: network.fetch,
        progress,
      }),
      dialog,
      locale: () => getDesktopLocale(shell.readDesktopPreferences(), undefined, application.locale),
      progress,
      quit() {
        // Set before the quit starts, so code that reads the flag while the application closes
        // already finds it true.
        shell.isQuitting = true;
        application.quit();
      },
    });
  }

  return async (options: { userInitiated: boolean }) => {
    // Built at the first call and then kept. If createAction throws, this stays null and the next
    // call tries again.
    desktopDeltaAction ??= createAction();
    return desktopDeltaAction(options);
  };
}
