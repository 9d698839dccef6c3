/*
 * Starts the script, as a widget or as an app screen. It registers the handlers for local and
 * reminder storage, reads the settings and picks the files before any of them is used. A widget
 * run then draws one page and ends. An app run asks for a setup if there is none, settles
 * operations left from an earlier run, and shows the list only once that has succeeded.
 */
import { ask, notice } from '../core/ask';
import { checkForClientUpdate } from '../core/checkForClientUpdate';
import { replay } from '../core/replay';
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
  // Must come before `main`, since the replay and the cache read the file names that this sets.
  selectStorage();
  await main();
} catch (error) {
  if (!config.runsInWidget) await notice(`暂时无法连接：${(error as Error).message}`);
}
Script.complete();

async function main() {
  const client = 'scriptableBrainDump';
  if (await checkForClientUpdate(client, REVISIONS[client], 'TAVRIN.scriptable')) return;
  // The widget branch comes before setup and replay, because both ask the user questions.
  if (config.runsInWidget) return showWidget();
  if (!run.settings && !(await setup())) return;
  const isSettled = await replay({
    question: () => ({
      title: '有一项操作等待确认',
      message: '重试会沿用原请求编号。超过 7 天请先检查云端结果，避免重复新增。',
    }),
    discard: '丢弃本地重试记录',
    tooOld: '操作已超过去重期限，请先检查云端结果。',
    send: async (operation) => Boolean(await submit(operation)),
  });
  if (isSettled) await showList();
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
    // If loading fails, the last cached page is shown and marked as stale; it may be null.
    return { data: cachedPage(), stale: true };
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
    // An error in this second attempt is not caught here, but reaches the notice at the top level.
    if (answer && (await setup())) await showTasks();
  }
}
