import { afterAll, beforeAll, expect, test } from 'vitest';
import { startBackend } from '../../dev/backend/startBackend';
import { buildPage } from './buildPage';
import type { RunPage } from './openWindow';
import { playDevices } from './playDevices';

const STEPS = 200;

let backend: Awaited<ReturnType<typeof startBackend>>;
let runPage: RunPage;
beforeAll(async () => {
  [backend, runPage] = await Promise.all([startBackend(), buildPage()]);
});
afterAll(() => backend.close());

// Two seeds that once found a fault, and a random one.
test.each([3, 7, Math.floor(Math.random() * 1e9)])(
  'three devices lose nothing and agree in the end (seed %i)',
  async (seed) => expect(await playDevices(seed, STEPS, backend, runPage)).toEqual([]),
);
