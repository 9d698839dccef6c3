import * as writeModule from '../../mcp/tavrin-write';
import type { Shell } from '../main/shell';
import type { TaskServiceDeps } from './task-service';

/** Reads and writes what the pages show, through the main window. */
export const getTaskServiceDeps = (shell: Shell): TaskServiceDeps => ({
  readStorageItem: (key, fallback) =>
    shell.readRendererStorageItem(key, fallback, { strict: true }),
  writeStorageItem: shell.writeRendererStorageItem,
  writeStorageBatch: shell.writeRendererStorageBatch,
  refreshSnapshot: shell.writeTavrinDataSnapshot,
  loadWriteModule: async () => writeModule,
});
