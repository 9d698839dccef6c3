import { ask, notice } from '../core/ask';
import { checkForClientUpdate } from '../core/checkForClientUpdate';
import { isTooOld, pendingOperations, removePending } from '../core/journal';
import { stores } from '../core/request';
import { REVISIONS } from '../core/revisions';
import { readSettings, run } from '../core/run';
import type { Phone } from '../phone';
import { buildWidget } from './buildWidget';
import { localRequest } from './localRequest';
import { reminderRequest } from './reminderRequest';
import { selectStorage } from './selectStorage';
import { ENTRY, setup } from './setup';
import { showTasks } from './showTasks';
import { cachedPage, load, loadCloudWidget, submit } from './taskStorage';

declare const Script: Phone['Script'];
declare const config: Phone['config'];

run.title = 'BrainDump';
Object.assign(stores, { local: localRequest, reminders: reminderRequest });

try {
  run.settings = readSettings(ENTRY);
  selectStorage();
  await main();
} catch (error) {
  if (!config.runsInWidget) await notice(`暂时无法连接：${(error as Error).message}`);
}
Script.complete();

async function main() {
  const client = 'scriptableBrainDump';
  if (await checkForClientUpdate(client, REVISIONS[client], 'TAVRIN.scriptable')) return;
  if (config.runsInWidget) return showWidget();
  if (!run.settings && !(await setup())) return;
  if (await replay()) await showList();
}

async function showWidget() {
  const configured = Boolean(run.settings);
  const { data, stale } = configured ? await loadForWidget() : { data: null, stale: false };
  Script.setWidget(buildWidget(data, { stale, configured, family: config.widgetFamily }));
}

async function loadForWidget() {
  try {
    if (run.settings?.mode === 'cloud') return await loadCloudWidget();
    return { data: await load(false), stale: false };
  } catch {
    return { data: cachedPage(), stale: true };
  }
}

/** Asks about each write whose outcome is open. False ends the run. */
async function replay(): Promise<boolean> {
  while (true) {
    const [operation] = pendingOperations();
    if (!operation) return true;
    const answer = await ask({
      title: '有一项操作等待确认',
      message: '重试会沿用原请求编号。超过 7 天请先检查云端结果，避免重复新增。',
      actions: ['重试', { destructive: '丢弃本地重试记录' }],
      cancel: '取消',
    });
    if (!answer) return false;
    if (answer.place === 1) {
      removePending(operation.id);
    } else if (isTooOld(operation)) {
      await notice('操作已超过去重期限，请先检查云端结果。');
      return false;
    } else if (!(await submit(operation))) {
      return false;
    }
  }
}

async function showList() {
  try {
    await showTasks();
  } catch (error) {
    const answer = await ask({
      title: '暂时无法读取事项',
      message: (error as Error).message,
      actions: ['重新设置'],
      cancel: '取消',
    });
    if (answer && (await setup())) await showTasks();
  }
}
