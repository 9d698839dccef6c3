import { createShell } from './main/create-shell';
import type { Shell } from './main/shell';
import { getQuitSteps, getStartSteps, type Step } from './main/steps';
import type { DesktopRuntime } from './runtime/desktopRuntime';

/** Starts the application, or brings forward the one that runs already. */
export async function startShell(runtime: DesktopRuntime): Promise<Shell | null> {
  const { application } = runtime;
  // Two processes with the same page storage would lose each other's changes.
  if (!application.claimSingleInstance()) {
    application.quit();
    return null;
  }
  const shell = createShell(runtime);
  application.on('quit', () => {
    for (const step of getQuitSteps(shell)) void take(step, shell);
  });
  application.on('allWindowsClosed', () => {
    if (application.platform !== 'darwin') application.quit();
  });
  for (const step of getStartSteps(shell)) {
    if (!shell.isQuitting) await take(step, shell);
  }
  return shell;
}

/** Runs a step and logs its failure, so that the other steps still run. */
async function take({ name, run }: Step, { logDesktop }: Pick<Shell, 'logDesktop'>) {
  try {
    await run();
  } catch (error) {
    logDesktop('error', 'A step has failed', { step: name, message: (error as Error).message });
  }
}
