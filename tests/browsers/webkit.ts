/*
 * Starts WebKit's driver on a free port of this machine, opens one session in it and returns the
 * calls of a `Wire`. Each call becomes one or more HTTP requests below the session's address. The
 * session remembers one current window, so a call first turns to its own window and then sends its
 * request. Two calls at once could act on each other's window, so callers await one before they
 * begin the next.
 */
import { once } from 'node:events';
import { createServer } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import type { Screen } from './screen';
import type { Wire } from './wire';

/** Starts WebKit, Safari's engine, and controls it over HTTP requests. */
export async function startWebKit(screen: Screen): Promise<Wire> {
  const port = await findFreePort();
  const driver = screen.start('WebKitWebDriver', [`--port=${port}`]);
  const { sessionId } = await startSession(`http://127.0.0.1:${port}`);
  const session = `http://127.0.0.1:${port}/session/${sessionId}`;
  // New windows can only be opened from an open one, so the first stays open.
  const [first = ''] = await send<string[]>(`${session}/window/handles`);

  return {
    async open(url) {
      await turnTo(first);
      const { handle } = await send<{ handle: string }>(`${session}/window/new`, {
        type: 'window',
      });
      await turnTo(handle);
      // Fits into the screen of 1600 by 1400.
      await send(`${session}/window/rect`, { width: 1280, height: 1380 });
      await send(`${session}/url`, { url });
      return handle;
    },
    async run(window, code) {
      await turnTo(window);
      // The code has to be an expression, since it is put behind `return`.
      return send<string>(`${session}/execute/sync`, { script: `return ${code}`, args: [] });
    },
    async act(window, actions) {
      await turnTo(window);
      await send(`${session}/actions`, { actions });
    },
    async takePicture(window) {
      await turnTo(window);
      return send<string>(`${session}/screenshot`);
    },
    async close(window) {
      await turnTo(window);
      await send(`${session}/window`, null, 'DELETE');
    },
    async quit() {
      await send(session, null, 'DELETE');
      driver.kill();
    },
  };

  /** Chooses the window that the next requests apply to. */
  async function turnTo(handle: string) {
    await send(`${session}/window`, { handle });
  }
}

async function startSession(driver: string): Promise<{ sessionId: string }> {
  // The driver refuses connections until it listens. After 100 waits of 100 ms, about ten seconds,
  // the last error is thrown.
  for (let tries = 100; ; tries--) {
    try {
      return await send(`${driver}/session`, { capabilities: {} });
    } catch (error) {
      if (!tries) throw error;
      await wait(100);
    }
  }
}

async function send<Result>(
  url: string,
  body: object | null = null,
  method = body ? 'POST' : 'GET',
): Promise<Result> {
  // Without a body the method is GET, so DELETE has to be named.
  const response = await fetch(url, { method, body: body && JSON.stringify(body) });
  const { value } = await response.json();
  if (!response.ok) throw new Error(`${new URL(url).pathname}: ${value.message || value.error}`);
  return value;
}

async function findFreePort(): Promise<number> {
  // Port 0 lets the system choose. The listener then closes, so that the driver can take the port.
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const address = server.address();
  server.close();
  if (!address || typeof address === 'string') throw new Error('No port is free.');
  return address.port;
}
