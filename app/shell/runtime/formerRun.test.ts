/*
 * Checks with real processes that a start waits for noted processes only while they still run the
 * expected program.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { noteRun, waitForFormerRun } from './formerRun';

test('a start waits for what is left of the former run, and for no other program', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-'));
  // Nothing is noted in a new folder, so this has to return at once.
  await waitForFormerRun(folder, 'node');
  const former = spawn(process.execPath, ['-e', 'setInterval(() => {}, 1000)']);
  onTestFinished(() => void former.kill());
  await once(former, 'spawn');
  noteRun(folder, [former.pid ?? 0]);
  // The process is alive, but its name doesn't fit, so it is neither waited for nor killed.
  await waitForFormerRun(folder, 'another');

  setTimeout(() => former.kill(), 200);
  await waitForFormerRun(folder, 'node');
  // Signal 0 only asks whether the process exists.
  expect(() => process.kill(former.pid ?? 0, 0)).toThrow('ESRCH');
});

// The time limit of 9 seconds is below the 10 after which waitForFormerRun kills, so waiting for
// the ended process fails the test.
test('a start does not wait for a process that has ended but is still listed', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-'));
  // `sh` never asks how the first process has ended, so the system goes on listing it.
  const script = 'node -e "" & echo $!; exec sleep 60';
  const parent = spawn('sh', ['-c', script]);
  onTestFinished(() => void parent.kill());
  const [pid] = await once(parent.stdout, 'data');
  noteRun(folder, [Number(pid)]);
  await waitForFormerRun(folder, 'node');
}, 9000);
