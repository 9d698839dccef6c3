import { contextBridge, ipcRenderer } from 'electron';
import { createDesktopBridge } from '../../../src/bridge/desktopBridge';

/** Runs before a page's own scripts, and apart from them: the page gets nothing but the bridge. */
const bridge = createDesktopBridge(
  (channel, ...payload) => ipcRenderer.invoke(channel, ...payload),
  (channel, handler) => {
    const hear = (_event: unknown, payload: unknown) => handler(payload as never);
    ipcRenderer.on(channel, hear);
    return () => void ipcRenderer.off(channel, hear);
  },
);
contextBridge.exposeInMainWorld('desktopBridge', bridge);
