import { spawn } from 'node:child_process';
import { availableParallelism } from 'node:os';
import { startBackend } from '../../dev/backend/startBackend';
import { buildPage } from './buildPage';
import { playDevices } from './playDevices';

const STEPS = 200;

/** Lets as many processes as there are cores play devices, and tells the seeds that found a fault. */
export async function soakSync(steps: number) {
  const processes = availableParallelism();
  const stories = Math.ceil(steps / STEPS / processes);
  const first = Math.floor(Math.random() * 1e9);
  const began = performance.now();
  const codes = await Promise.all(
    Array.from({ length: processes }, (_, index) => {
      const words = ['seeds', String(first + index * stories), String(stories)];
      const part = spawn(process.execPath, ['scripts/run.mjs', 'tests/soak.ts', ...words], {
        stdio: 'inherit',
      });
      return new Promise((resolve) => part.on('exit', resolve));
    }),
  );
  const minutes = ((performance.now() - began) / 60_000).toFixed(1);
  console.log(`${stories * processes * STEPS} steps in ${minutes} minutes, seeds from ${first}`);
  if (codes.some((code) => code !== 0)) process.exitCode = 1;
}

/** Plays the part of one process. A seed that found a fault finds it again. */
export async function playSeeds(first: number, count: number) {
  const [backend, runPage] = await Promise.all([startBackend(), buildPage()]);
  for (let seed = first; seed < first + count; seed++) {
    const faults = await playDevices(seed, STEPS, backend, runPage);
    if (!faults.length) continue;
    console.log(`Seed ${seed}: ${faults.join('\n')}`);
    process.exitCode = 1;
  }
  await backend.close();
}
