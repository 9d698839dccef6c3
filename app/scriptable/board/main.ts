import { ask, notice } from '../core/ask';
import { checkForClientUpdate } from '../core/checkForClientUpdate';
import { isTooOld, pendingOperations, removePending } from '../core/journal';
import { REVISIONS } from '../core/revisions';
import { run } from '../core/run';
import type { Phone } from '../phone';
import { buildBoardWidget } from './buildBoardWidget';
import { cached, cachedPage, load, submit } from './cloudBoard';
import { readBoardSettings, setup } from './setup';
import { showBoard } from './showBoard';

declare const Script: Phone['Script'];
declare const config: Phone['config'];

Object.assign(run, {
  title: 'Board',
  cache: 'tavrin-board-cache.json',
  journal: 'tavrin-board-pending.json',
});

try {
  run.settings = readBoardSettings();
  await main();
} catch (error) {
  if (!config.runsInWidget) await notice((error as Error).message);
}
Script.complete();

async function main() {
  const client = 'scriptableBoard';
  if (await checkForClientUpdate(client, REVISIONS[client], 'TAVRIN-Board.scriptable')) return;
  if (config.runsInWidget) return showWidget();
  if (!run.settings && !(await setup())) return;
  if (await replay()) await showBoard();
}

async function showWidget() {
  const configured = Boolean(run.settings);
  let items = configured ? cached({ summary: true }) : [];
  let stale = false;
  if (configured) {
    try {
      items = await load({ summary: true });
    } catch {
      stale = true;
    }
  }
  const { total = items.length } = cachedPage({ summary: true });
  const family = config.widgetFamily;
  Script.setWidget(buildBoardWidget(items, { family, configured, stale, total }));
}

/** Asks about each write whose outcome is open. False ends the run. */
async function replay(): Promise<boolean> {
  for (const operation of pendingOperations()) {
    const { content } = operation.body;
    const answer = await ask({
      title: '有操作等待确认',
      message: content === undefined ? undefined : String(content),
      actions: ['重试', { destructive: '丢弃重试记录' }],
      cancel: '取消',
    });
    if (!answer) return false;
    if (answer.place === 1) {
      removePending(operation.id);
      continue;
    }
    if (isTooOld(operation)) {
      await notice('已超过重试期限，请先检查 Board，避免重复添加。');
      return false;
    }
    try {
      await submit(operation);
    } catch (error) {
      await notice(`尚未确认：${(error as Error).message}`);
      return false;
    }
  }
  return true;
}
