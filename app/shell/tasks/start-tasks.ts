import * as writeModule from '../../mcp/tavrin-write';
import type { Shell } from '../main/shell';
import { createDesktopTaskService, type TaskService, type TaskServiceDeps } from './task-service';
import { createTavrinMcpBridge, type McpBridge } from './write-bridge';

type StorageDeps = Pick<
  Shell,
  | 'readRendererStorageItem'
  | 'writeRendererStorageItem'
  | 'writeRendererStorageBatch'
  | 'writeTavrinDataSnapshot'
>;
type BridgeDeps = StorageDeps &
  Pick<Shell, 'files' | 'taskService' | 'readDesktopPreferences' | 'logDesktop'>;

export const createTaskService = (shell: StorageDeps): TaskService =>
  createDesktopTaskService(getDeps(shell));

export function createWriteBridge(shell: BridgeDeps): McpBridge {
  return createTavrinMcpBridge({
    ...getDeps(shell),
    configPath: shell.files.mcpBridge,
    taskService: shell.taskService ?? undefined,
    // The user can only forbid other programs to write. What the user sends from a note always
    // arrives.
    isWriteAllowed: () => shell.readDesktopPreferences().mcpAllowWrite !== false,
    logger: (level, message, meta) => shell.logDesktop(level, `[MCP Bridge] ${message}`, meta),
  });
}

export async function startWriteBridge({
  writeBridge,
  logDesktop,
}: Pick<Shell, 'writeBridge' | 'logDesktop'>) {
  const result = await writeBridge?.start();
  if (!result) return;
  // The rest of the result holds the token, which must not get into the log.
  const { success } = result;
  const meta = success ? { success, url: result.url } : { success, error: result.error };
  logDesktop(success ? 'info' : 'warn', 'TAVRIN MCP bridge start result', meta);
}

/** Lets the task service read and write page storage through the main window. */
const getDeps = (shell: StorageDeps): TaskServiceDeps => ({
  readStorageItem: (key, fallback) =>
    shell.readRendererStorageItem(key, fallback, { strict: true }),
  writeStorageItem: shell.writeRendererStorageItem,
  writeStorageBatch: shell.writeRendererStorageBatch,
  refreshSnapshot: shell.writeTavrinDataSnapshot,
  loadWriteModule: loadTavrinWriteModule,
});

const loadTavrinWriteModule = async () => writeModule;
