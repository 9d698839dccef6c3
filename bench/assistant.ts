import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { StdioClientTransport } from '@modelcontextprotocol/sdk/client/stdio.js';
import type { Page } from 'playwright';
import { getTavrinMcpConfig } from '../app/shell/mcp/tavrin-mcp';
import { buildMcpServer } from '../scripts/buildMcpServer.mjs';
import { openDesktop } from './openDesktop';
import { getTime } from './paint';
import type { Row } from './rows';

const RUNS = 11;

/** How long an assistant waits for the application, and what copying the data for it costs the page. */
export async function assistant(records: Record<string, unknown>): Promise<Row[]> {
  await buildMcpServer('.cache/mcp');
  const { desktop, main } = await openDesktop(records);
  const { page } = main;
  await desktop.pass(1000);
  const { args, ...program } = getTavrinMcpConfig(desktop.shell);
  const client = new Client({ name: 'assistant', version: '1' });
  await client.connect(new StdioClientTransport({ ...program, args: [...args] }));
  const readBusyTime = await watchThread(page);
  const shown = page.locator('[data-braindump-task-id]').first();

  const rows: Row[] = [];
  for (let run = 0; run < RUNS; run++) {
    // Asked anew in each run, as the lines of the last note are now above the earlier tasks.
    const id = await shown.getAttribute('data-braindump-task-id');
    const text = `Edit ${run} from afar`;
    const isPainted = await watchText(page, text);
    const start = getTime();
    await client.callTool({ name: 'update_task', arguments: { id, text } });
    rows.push({
      what: "an assistant's edit is painted",
      measured: (await isPainted()) - start,
      goal: 100,
    });

    for (const name of ['get_today_context', 'list_tasks']) {
      const start = getTime();
      await client.callTool({ name, arguments: {} });
      rows.push({ what: `an assistant calls ${name}`, measured: getTime() - start, goal: 50 });
    }

    const lines = Array.from({ length: 30 }, (_, line) => ({
      text: `Line ${line} of note ${run}`,
    }));
    const sent = getTime();
    const note = { slot: 0, target: 'brainDump', text: `Note ${run}`, entries: lines };
    await desktop.shell.sendDesktopNote?.(note);
    rows.push({ what: 'a note of 30 lines is sent', measured: getTime() - sent, goal: 300 });

    // The calendar and others follow the note when the page is idle. That is no work of the copy's.
    let busy = 0;
    for (let before = -1, tries = 0; busy - before >= 1 && tries < 20; tries++) {
      before = busy;
      await page.waitForTimeout(200);
      busy = await readBusyTime();
    }
    await desktop.shell.writeTavrinDataSnapshot();
    const measured = (await readBusyTime()) - busy;
    rows.push({ what: 'copying the data, in the page', measured, goal: 10 });
  }
  await client.close();
  await desktop.quit();
  return rows;
}

/** Waits for a text on the page. Returns a function that resolves with the time of its first frame. */
async function watchText(page: Page, text: string) {
  const watched = await page.evaluateHandle((text) => {
    const painted = new Promise<number>((resolve) => {
      const observer = new MutationObserver(() => {
        if (!document.body.textContent.includes(text)) return;
        observer.disconnect();
        requestAnimationFrame(() => {
          // A message is delivered only after the prepared frame was painted.
          const { port1, port2 } = new MessageChannel();
          port1.onmessage = () => resolve(performance.timeOrigin + performance.now());
          port2.postMessage(null);
        });
      });
      observer.observe(document.body, { childList: true, subtree: true, characterData: true });
    });
    return { painted };
  }, text);
  return () => watched.evaluate(({ painted }) => painted);
}

/** Returns a function that reads for how many milliseconds the page's thread has worked so far. */
async function watchThread(page: Page) {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  return async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0) * 1000;
  };
}
