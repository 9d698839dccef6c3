/*
 * Lets the user choose where tasks are kept and saves that choice. Each of the three choices has a
 * function that returns only the settings it changes, or null if the user gives up, in which case
 * nothing is saved. After a save, the file names are switched to match the new mode. The result
 * tells the caller whether to go on and load the list.
 */
import { ask, notice } from '../core/ask';
import { askForConnection } from '../core/askForConnection';
import { removeFile } from '../core/files';
import { pendingOperations } from '../core/journal';
import { ORIGIN, run, type ScriptableSettings, saveSettings } from '../core/run';
import type { Phone } from '../phone';
import { selectStorage } from './selectStorage';

declare const Calendar: Phone['Calendar'];

const DEFAULT_API_URL = `${ORIGIN}/api/v1/tasks`;

export const ENTRY = 'tavrin.cloud-api';

export async function setup(): Promise<boolean> {
  // The journal's file name depends on the mode, so switching now would leave a waiting operation
  // behind in the old file.
  if (pendingOperations().length) {
    await notice('请先处理待确认的操作，再切换模式。');
    return false;
  }
  const answer = await ask({
    title: '使用方式',
    message: '本地模式只保存在这台设备，切换模式不会自动迁移事项。',
    actions: ['本地模式 · 无需账号', 'TAVRIN 云端', 'Apple 提醒事项'],
    cancel: '取消',
    isSheet: true,
  });
  if (!answer) return false;
  // The functions stand in the same order as the actions above, because the tapped place is the
  // index.
  const change = await [chooseLocal, connectCloud, chooseReminders][answer.place]?.();
  if (!change) return false;
  // The settings of the other modes are kept, in case the user switches back.
  saveSettings(ENTRY, { ...run.settings, ...change });
  selectStorage();
  // Only a newly entered connection carries a token. Its cache and journal may belong to another
  // account, so they are removed, after `selectStorage` has set their names.
  if (change.token) {
    removeFile(run.cache);
    removeFile(run.journal);
  }
  return true;
}

const chooseLocal = async (): Promise<ScriptableSettings> => ({ mode: 'local' });

async function chooseReminders(): Promise<ScriptableSettings | null> {
  const lists = (await Calendar.forReminders()).filter((list) => list.allowsContentModifications);
  if (!lists.length) {
    await notice('没有可编辑的提醒事项列表，请检查权限或先创建列表。');
    return null;
  }
  const answer = await ask({
    title: '选择提醒事项列表',
    message: '直接读写此列表；不支持原生子任务层级。',
    actions: lists.map(({ title }) => title),
    cancel: '取消',
    isSheet: true,
  });
  // Cancelling gives place -1, which finds no list.
  const list = lists[answer?.place ?? -1];
  if (!list) return null;
  return { mode: 'reminders', calendarId: list.identifier, calendarTitle: list.title };
}

async function connectCloud(): Promise<ScriptableSettings | null> {
  const { mode, url, token } = run.settings ?? {};
  // Coming back from another mode reuses the stored connection. Choosing cloud while already in it
  // asks again, which is how a token gets replaced.
  if (mode !== 'cloud' && url && token) return { mode: 'cloud' };
  const connection = await askForConnection({
    title: 'TAVRIN API',
    message:
      'API 地址已填好。从 TAVRIN 设置 → MCP / API → API 复制访问密钥，粘贴到下方。凭证仅存入本机钥匙串。',
    defaultUrl: DEFAULT_API_URL,
    records: 'tasks',
    refusal: '请填写完整的 HTTPS API 地址和访问密钥。',
  });
  return connection && { mode: 'cloud', ...connection };
}
