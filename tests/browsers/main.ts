/*
 * Runs the chosen scenarios in each installed browser, one after the other, and reports the result
 * in the exit code. The words of the command line pick both the browsers and the scenarios. The
 * server is shared by the whole run, while each browser gets its own screen.
 */
import { installBrowsers } from '../../scripts/setup.mjs';
import { startFirefox } from './firefox';
import { SCENARIOS } from './scenarios';
import { openScreen, type Screen } from './screen';
import { serve } from './serve';
import { type Scenario, tryScenario } from './tryScenario';
import { startWebKit } from './webkit';
import type { Wire } from './wire';

const HELP = `Tries the built application in Firefox and in WebKit, Safari's engine.

  npm run browsers                  everything in both
  npm run browsers firefox          everything in one of them
  npm run browsers webkit chip      the scenarios whose name holds these words

Scenarios:`;

const START: Record<string, (screen: Screen) => Promise<Wire>> = {
  firefox: startFirefox,
  webkit: startWebKit,
};

export default async function tryBrowsers(words: string[]) {
  const all = Object.keys(SCENARIOS);
  const browsers = Object.keys(START);
  const named = browsers.filter((browser) => words.includes(browser));
  // The words webkit chip give the browser webkit and the text chip, which matches "write beside a
  // chip". Without further words the text is empty and matches every name.
  const text = words.filter((word) => !browsers.includes(word)).join(' ');
  const chosen = all.filter((name) => name.includes(text));
  if (!chosen.length) {
    console.log([HELP, ...all.map((name) => `  ${name}`)].join('\n'));
    // Asking for help is a success, but a text that matches no scenario is an error.
    process.exitCode = text === 'help' ? 0 : 1;
    return;
  }

  const installed = installBrowsers(named.length ? named : browsers);
  const server = await serve();
  let [passed, failed] = [0, 0];
  for (const browser of installed) {
    const screen = await openScreen();
    const wire = (await START[browser]?.(screen)) as Wire;
    for (const name of chosen) {
      const faults = await tryScenario(SCENARIOS[name] as Scenario, wire, screen, server);
      if (faults.length) failed++;
      else passed++;
      console.log([`${faults.length ? '✗' : '✓'} ${browser}: ${name}`, ...faults].join('\n  '));
    }
    await wire.quit();
    await screen.close();
  }
  await server.close();
  console.log(`\n${passed} passed, ${failed} failed`);
  // A run in which nothing was tried fails as well.
  process.exitCode = failed || !passed ? 1 : 0;
}
