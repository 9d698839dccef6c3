import { app } from 'electron';
import { startShell } from '../../main';
import { createElectronRuntime } from './electronRuntime';

// A second process must not even open the files of page storage, so it ends before it is ready.
if (app.requestSingleInstanceLock()) {
  app.whenReady().then(() => startShell(createElectronRuntime()));
} else {
  app.quit();
}
