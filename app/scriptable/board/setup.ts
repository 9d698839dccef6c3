/*
 * Reads and replaces the connection that the board uses. A replacement also drops both caches, as
 * their items came from the former connection.
 */
import { notice } from '../core/ask';
import { askForConnection } from '../core/askForConnection';
import { removeFile } from '../core/files';
import { pendingOperations } from '../core/journal';
import { ORIGIN, readSettings, run, type ScriptableSettings, saveSettings } from '../core/run';
import { WIDGET_CACHE } from './cloudBoard';

const DEFAULT_API_URL = `${ORIGIN}/api/v1/board-items`;
const ENTRY = 'tavrin.board-api';

/** Reads the connection to the board. Until it has a key of its own, that of the task list serves. */
export function readBoardSettings(): ScriptableSettings | null {
  const own = readSettings(ENTRY);
  const { token, url } = readSettings('tavrin.cloud-api') ?? {};
  if (own || !token || !url) return own;
  // A task address ending in `/v1/tasks/` becomes `/v1/board-items`, with the same key.
  return { mode: 'cloud', token, url: url.replace(/\/tasks\/?$/, '/board-items') };
}

export async function setup(): Promise<boolean> {
  const connection = await askForConnection({
    title: 'Board API',
    defaultUrl: DEFAULT_API_URL,
    records: 'board-items',
    refusal: '请填写完整的 API 地址和访问密钥。',
  });
  if (!connection) return false;
  // Pending operations were made for the present connection, so they must be settled before
  // another takes its place.
  if (pendingOperations().length) {
    await notice('请先处理待确认的操作，再更换连接。');
    return false;
  }
  saveSettings(ENTRY, { mode: 'cloud', ...connection });
  removeFile(run.cache);
  removeFile(WIDGET_CACHE);
  return true;
}
