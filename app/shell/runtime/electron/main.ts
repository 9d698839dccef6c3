import { app } from 'electron';
import { startShell } from '../../main';
import { createElectronRuntime } from './electronRuntime';

app.whenReady().then(() => startShell(createElectronRuntime()));
