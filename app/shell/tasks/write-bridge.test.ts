/*
 * Tests the bridge over real HTTP, together with the client that reaches it through the config
 * file, and the rate limiter. `open` builds a bridge whose task service only echoes its calls;
 * `start` also starts it, then reads the address and token from the config file, as other programs
 * must. `ask` sends a request with that token and gives back the status and the parsed body. The
 * limiter's own test needs no bridge, since it sets the clock by hand.
 */
import { once } from 'node:events';
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createBridgeClient } from '../../mcp/bridge-client';
import { createRateLimiter } from './rate-limiter';
import type { TaskService } from './task-service';
import { createTavrinMcpBridge } from './write-bridge';

/** Creates a bridge on a free port. Its task service answers with what it was asked. */
async function open({ port = 0, isWriteAllowed = (): boolean => true } = {}) {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-bridge-'));
  const configPath = join(folder, 'bridge.json');
  const echo = (operation: string) => vi.fn(async (...given: unknown[]) => ({ operation, given }));
  // `createTasks` is left out, since no route calls it; hence the cast below.
  const taskService = {
    createTask: echo('createTask'),
    updateTask: echo('updateTask'),
    archiveTask: echo('archiveTask'),
    createBoardItem: echo('createBoardItem'),
  };
  const refreshSnapshot = vi.fn(async () => {});
  // The bridge refuses to be created without the storage functions and `loadWriteModule`, so they
  // are given even though the echoing service never needs them.
  const bridge = createTavrinMcpBridge({
    port,
    configPath,
    taskService: taskService as unknown as TaskService,
    isWriteAllowed,
    readStorageItem: vi.fn(),
    writeStorageItem: vi.fn(),
    writeStorageBatch: vi.fn(),
    loadWriteModule: vi.fn(),
    refreshSnapshot,
  });
  // `stop` also copes with a bridge that never started or has stopped already, so this suits each
  // test.
  onTestFinished(async () => {
    await bridge.stop();
    rmSync(folder, { recursive: true });
  });
  // The clock moves on by two seconds for each request, so that none exceeds the limits.
  let time = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => (time += 2000));
  return { bridge, configPath, taskService, refreshSnapshot };
}
const readConfig = (file: string) => JSON.parse(readFileSync(file, 'utf8'));

async function start(options?: Parameters<typeof open>[0]) {
  const opened = await open(options);
  await opened.bridge.start();
  const { url, token } = readConfig(opened.configPath);
  // The lower-case scheme and the doubled space show that the bridge doesn't insist on one
  // spelling of the header.
  async function ask(route: string, body?: string, authorization = `bearer  ${token} `) {
    const [method, path] = route.split(' ');
    const response = await fetch(`${url}${path}`, {
      method,
      body,
      headers: { authorization },
    });
    return [response.status, await response.json()];
  }
  return { ...opened, ask, url, token };
}

test('each route of the bridge runs one operation, and other routes are refused', async () => {
  const { ask } = await start();
  const asks = (operation: string, ...given: unknown[]) => [200, { operation, given }];
  expect(await ask('POST /tasks?x=1', '{"text":"Tea"}')).toEqual(
    asks('createTask', { text: 'Tea' }),
  );
  // A JSON list is valid but no record, so the operation gets an empty body instead of an error.
  expect(await ask('POST /tasks', '[1]')).toEqual(asks('createTask', {}));
  // The id is decoded only after the path has been matched. Decoded earlier, `a/b` would look like
  // an id followed by an action.
  expect(await ask('PATCH /tasks/a%2Fb', '{"done":false}')).toEqual(
    asks('updateTask', 'a/b', { done: false }),
  );
  // The route itself decides the change: the `done: false` that was sent is ignored.
  expect(await ask('POST /tasks/42/complete', '{"done":false}')).toEqual(
    asks('updateTask', '42', { done: true }),
  );
  expect(await ask('POST /tasks/42/archive')).toEqual(asks('archiveTask', '42'));
  expect(await ask('POST /board-items', '')).toEqual(asks('createBoardItem', {}));
  for (const route of [
    'GET /tasks',
    'PATCH /tasks/',
    'POST /tasks/42/delete',
    'DELETE /tasks/42',
  ]) {
    expect(await ask(route)).toEqual([404, { error: 'not_found' }]);
  }
});

test('the bridge refuses requests without the token, and those that are too long', async () => {
  const { ask, taskService, token } = await start();
  // The third header has one character too many, and the last has the right token under the wrong
  // scheme.
  for (const other of ['', 'Bearer ', `Bearer ${token}0`, `Basic ${token}`]) {
    for (const route of ['POST /tasks', 'POST /snapshot']) {
      expect(await ask(route, '{}', other)).toEqual([401, { error: 'unauthorized' }]);
    }
  }
  expect(await ask('GET /health', undefined, '')).toEqual([200, { ok: true, writable: true }]);
  expect(await ask('POST /tasks', '{"text":')).toEqual([400, { error: 'invalid_json' }]);
  // With its quotes the body has 1,048,578 characters, two more than allowed. The bridge then cuts
  // the connection, so `fetch` fails and no status arrives.
  await expect(ask('POST /tasks', `"${'x'.repeat(2 ** 20)}"`)).rejects.toThrow('fetch failed');
  expect(taskService.createTask).not.toHaveBeenCalled();

  // This has to follow the check above, since it does reach `createTask`.
  taskService.createTask.mockRejectedValueOnce(new Error('storage_conflict'));
  expect(await ask('POST /tasks')).toEqual([400, { error: 'storage_conflict' }]);
});

test('the server for assistants repeats a request once if the user has changed the list meanwhile', async () => {
  const { configPath, taskService } = await start();
  const send = createBridgeClient(configPath);
  const conflict = new Error('storage_conflict');
  // Only the first call fails; the second gets the usual echo.
  taskService.createTask.mockRejectedValueOnce(conflict);
  await expect(send('POST', '/tasks', { text: 'Tea' })).resolves.toEqual({
    operation: 'createTask',
    given: [{ text: 'Tea' }],
  });
  // Now each call fails, so the count below shows that the client gives up after its second
  // attempt.
  taskService.archiveTask.mockRejectedValue(conflict);
  await expect(send('POST', '/tasks/1/archive')).rejects.toThrow('storage_conflict');
  expect(taskService.archiveTask).toHaveBeenCalledTimes(2);
});

test('an answer of another program that has taken the port after a crash is no success', async () => {
  const { configPath } = await open();
  const other = createServer((_request, response) => response.end('<html>')).listen(0, '127.0.0.1');
  onTestFinished(() => void other.close());
  await once(other, 'listening');
  const { port } = other.address() as AddressInfo;
  // The bridge was never started, so the config is written by hand and leads to a server that
  // answers 200 with something other than JSON.
  writeFileSync(configPath, JSON.stringify({ url: `http://127.0.0.1:${port}`, token: '' }));
  const send = createBridgeClient(configPath);
  await expect(send('POST', '/tasks', { text: 'Tea' })).rejects.toThrow('desktop_app_not_running');
});

test('the user can forbid all writes, but the newest data can always be read', async () => {
  const { ask, refreshSnapshot } = await start({ isWriteAllowed: () => false });
  // The clock now stands still. Eleven snapshots at one instant would exceed the burst limit of
  // ten, but that route answers before the limiter is asked.
  vi.spyOn(performance, 'now').mockReturnValue(0);
  for (let read = 1; read < 12; read++) {
    expect(await ask('POST /snapshot')).toEqual([200, { ok: true }]);
    expect(refreshSnapshot).toHaveBeenCalledTimes(read);
  }
  expect(await ask('POST /tasks/1/archive')).toEqual([400, { error: 'writes_disabled' }]);
  expect(await ask('GET /health')).toEqual([200, { ok: true, writable: true }]);
});

test('while the bridge is open, a file says how to reach it, which only its user can read', async () => {
  const { bridge, configPath } = await open();
  // A file that others may read is already there. Merely writing into it would keep its mode, so
  // this shows that starting narrows the mode to 0600.
  writeFileSync(configPath, '{}', { mode: 0o644 });
  const started = await bridge.start();
  const config = readConfig(configPath);
  expect(started).toEqual({ success: true, url: config.url, configPath, config });
  expect(config).toMatchObject({
    host: '127.0.0.1',
    token: expect.stringMatching(/^[\da-f]{64}$/),
  });
  expect(statSync(configPath).mode & 0o777).toBe(0o600);
  const { url, token } = config;
  // A bridge that is already listening keeps its port and token, and this time answers with the
  // token instead of the whole config.
  await expect(bridge.start()).resolves.toEqual({ success: true, url, configPath, token });

  // The port of the first bridge is taken.
  const second = await open({ port: config.port });
  await expect(second.bridge.start()).resolves.toMatchObject({ success: true });
  const { url: free } = readConfig(second.configPath);
  expect(free).not.toBe(url);
  expect(await (await fetch(`${free}/health`)).json()).toMatchObject({ ok: true });

  await bridge.stop();
  expect(existsSync(configPath)).toBe(false);
  await expect(fetch(url)).rejects.toThrow('fetch failed');

  // The config file can't be written, so nobody could find the bridge.
  mkdirSync(configPath);
  // A folder stands in the file's place, and clearing it away fails too, since that isn't done
  // recursively. `start` must still answer with a failure rather than throw.
  await expect(bridge.start()).resolves.toMatchObject({ success: false });
  await expect(fetch(url)).rejects.toThrow('fetch failed');
});

test('ten requests may come within a second, and sixty within a minute', () => {
  let time = 0;
  const { check } = createRateLimiter(() => time);
  // Gives the answer to the last of `count` requests, all sent at the same time.
  const send = (count: number) => Array.from({ length: count }, () => check('a')).at(-1);
  expect(send(10)).toBeNull();
  expect(send(1)).toBe('rate_limited_burst');
  expect(check('b')).toBeNull();
  // Ten requests at time 0 and ten in each of these five seconds make exactly sixty. This holds
  // only if the refused eleventh wasn't counted.
  for (let second = 1; second < 6; second++) {
    time = second * 1000;
    expect(send(10)).toBeNull();
  }
  time = 59_999;
  expect(send(1)).toBe('rate_limited');
  // The ten requests from time 0 are now a full minute old and no longer count, which makes room
  // for these nine.
  time = 60_000;
  expect(send(9)).toBeNull();
});
