import { basename } from 'node:path';
import { app } from 'electron';
import { startShell } from '../../main';
import { noteRun, STORE_SOON, waitForFormerRun } from '../formerRun';
import { createElectronRuntime } from './electronRuntime';

app.commandLine.appendSwitch(STORE_SOON);

// A second process ends before it is ready, since it must not even open the files of page storage.
if (app.requestSingleInstanceLock()) {
  app.whenReady().then(start);
} else {
  app.quit();
}

async function start() {
  const folder = app.getPath('userData');
  await waitForFormerRun(folder, basename(process.execPath, '.exe').toLowerCase());
  app.once('web-contents-created', (_event, contents) => {
    contents.once('did-finish-load', () => noteRun(folder, findStorageProcesses()));
  });
  await startShell(createElectronRuntime());
}

/**
 * The two processes that use the files of page storage: the main process locks them, a service
 * writes them.
 */
const findStorageProcesses = () =>
  app
    .getAppMetrics()
    .filter(
      ({ type, serviceName }) => type === 'Browser' || serviceName?.includes('StorageService'),
    )
    .map(({ pid }) => pid);
