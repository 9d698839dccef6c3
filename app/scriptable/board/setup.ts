import { ask, notice } from '../core/ask';
import { removeFile } from '../core/files';
import { pendingOperations } from '../core/journal';
import {
  ORIGIN,
  readConnection,
  readSettings,
  run,
  type Settings,
  saveSettings,
} from '../core/run';
import { WIDGET_CACHE } from './cloudBoard';

const DEFAULT_API_URL = `${ORIGIN}/api/v1/board-items`;
const ENTRY = 'tavrin.board-api';

/** Until it has its own key, the board is reached with that of the task list. */
export function readBoardSettings(): Settings | null {
  const own = readSettings(ENTRY);
  const { token, url } = readSettings('tavrin.cloud-api') ?? {};
  if (own || !token || !url) return own;
  return { mode: 'cloud', token, url: url.replace(/\/tasks\/?$/, '/board-items') };
}

export async function setup(): Promise<boolean> {
  const { url = DEFAULT_API_URL, token } = run.settings ?? {};
  const answer = await ask({
    title: 'Board API',
    fields: [
      { placeholder: 'API URL', value: url },
      { placeholder: '访问密钥', value: token, isSecret: true },
    ],
    actions: ['保存'],
    cancel: '取消',
  });
  if (!answer) return false;
  const [typedUrl = '', typedToken = ''] = answer.texts;
  const connection = readConnection(typedUrl, typedToken, 'board-items');
  if (!connection) {
    await notice('请填写完整的 API 地址和访问密钥。');
    return false;
  }
  if (pendingOperations().length) {
    await notice('请先处理待确认的操作，再更换连接。');
    return false;
  }
  saveSettings(ENTRY, { mode: 'cloud', ...connection });
  removeFile(run.cache);
  removeFile(WIDGET_CACHE);
  return true;
}
