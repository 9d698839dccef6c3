/*
 * Starts the Board script, as a widget or as the interactive list. The names in `run` are set
 * first, since the board's modules take their cache from there. After the check for a client
 * update the widget path only reads, while the interactive path settles pending operations before
 * it opens the list.
 */
import { notice } from '../core/ask';
import { checkForClientUpdate } from '../core/checkForClientUpdate';
import type { PendingOperation } from '../core/journal';
import { replay } from '../core/replay';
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
// Reached after a reported error too, as the `catch` above does not throw again.
Script.complete();

async function main() {
  const client = 'scriptableBoard';
  if (await checkForClientUpdate(client, REVISIONS[client], 'TAVRIN-Board.scriptable')) return;
  if (config.runsInWidget) return showWidget();
  if (!run.settings && !(await setup())) return;
  const isSettled = await replay({
    question: ({ body: { content } }) => ({
      title: '有操作等待确认',
      message: content === undefined ? undefined : String(content),
    }),
    discard: '丢弃重试记录',
    tooOld: '已超过重试期限，请先检查 Board，避免重复添加。',
    send,
  });
  // `add` refuses new content while an older operation is unconfirmed, so the list waits for the
  // replay.
  if (isSettled) await showBoard();
}

async function showWidget() {
  const configured = Boolean(run.settings);
  // Read before loading, so that a failed load still leaves items to show.
  let items = configured ? cached({ summary: true }) : [];
  let stale = false;
  if (configured) {
    try {
      items = await load({ summary: true });
    } catch {
      stale = true;
    }
  }
  // Read after `load`, which may have stored a newer total.
  const { total = items.length } = cachedPage({ summary: true });
  const family = config.widgetFamily;
  Script.setWidget(buildBoardWidget(items, { family, configured, stale, total }));
}

async function send(operation: PendingOperation): Promise<boolean> {
  try {
    await submit(operation);
    return true;
  } catch (error) {
    await notice(`尚未确认：${(error as Error).message}`);
    return false;
  }
}
