import { createHash, randomBytes, timingSafeEqual } from 'node:crypto';
import { once } from 'node:events';
import { rmSync } from 'node:fs';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { skipEdits } from '../../src/records/editTimes';
import { isRecord } from '../../src/utils/isRecord';
import { replaceFile } from '../files/json-files';
import type { LogDesktop } from '../texts/desktop-log';
import { createRateLimiter } from './rate-limiter';
import { createDesktopTaskService, type TaskService, type TaskServiceDeps } from './task-service';

const DEFAULT_HOST = '127.0.0.1';
const DEFAULT_PORT = 17373;
const MAX_BODY_LENGTH = 1024 * 1024;

/** What the server for assistants needs to reach the bridge. It stands in a file. */
export type McpBridgeConfig = {
  host: string;
  port: number;
  token: string;
  url: string;
  updatedAt: string;
};

type BridgeOptions = TaskServiceDeps & {
  host?: string;
  port?: number;
  configPath: string;
  /** Unless given, the bridge creates a task service of its own. */
  taskService?: TaskService;
  logger?: LogDesktop;
};

type Started =
  | { success: true; url: string; configPath: string; config?: McpBridgeConfig; token?: string }
  | { success: false; error: string };

export type McpBridge = ReturnType<typeof createTavrinMcpBridge>;

/**
 * Lets other programs on this machine change tasks and cards over HTTP. They need the token, which
 * stands in a file that only programs of the same user can read.
 */
export function createTavrinMcpBridge(options: BridgeOptions) {
  const { host = DEFAULT_HOST, port = DEFAULT_PORT, configPath, isWriteAllowed, logger } = options;
  const { readStorageItem, writeStorageItem, loadWriteModule } = options;
  if (!configPath || !readStorageItem || !writeStorageItem || !loadWriteModule) {
    throw new Error('bridge_dependencies_required');
  }
  const taskService = options.taskService ?? createDesktopTaskService(options);
  const token = randomBytes(32).toString('hex');
  const limiter = createRateLimiter();
  let server: Server | null = null;
  let url = '';

  return {
    async start(): Promise<Started> {
      if (server?.listening) return { success: true, url, configPath, token };
      const started = createServer((request, response) => void handle(request, response));
      server = started;
      try {
        await listen(started);
        // `stop` may have been called in the meantime.
        if (server !== started) throw new Error('bridge_stopped');
        const config = describeBridge(started);
        replaceFile(configPath, `${JSON.stringify(config, null, 2)}\n`, { ownerOnly: true });
        url = config.url;
        return { success: true, url, configPath, config };
      } catch (error) {
        started.close();
        if (server === started) server = null;
        // If the file stayed, tasks and the token would be sent to whatever program has the port
        // now.
        forgetConfig();
        return { success: false, error: (error as Error).message || 'bridge_start_failed' };
      }
    },

    async stop(): Promise<{ success: true }> {
      const stopped = server;
      server = null;
      // The file is removed first, since the process may end before the rest is done.
      forgetConfig();
      limiter.dispose();
      if (stopped?.listening) await new Promise((resolve) => stopped.close(resolve));
      return { success: true };
    },
  };

  async function listen(started: Server) {
    try {
      await once(started.listen(port, host), 'listening');
    } catch {
      // The port is taken. Any free one will do, since other programs read it from the config file.
      await once(started.listen(0, host), 'listening');
    }
  }

  function describeBridge(started: Server): McpBridgeConfig {
    const { port } = started.address() as AddressInfo;
    const updatedAt = new Date().toISOString();
    return { host, port, token, url: `http://${host}:${port}`, updatedAt };
  }

  function forgetConfig() {
    try {
      rmSync(configPath, { force: true });
    } catch {
      // The next start replaces the file.
    }
  }

  async function handle(request: IncomingMessage, response: ServerResponse) {
    try {
      const { status, body } = await answer(request);
      reply(response, status, body);
    } catch (error) {
      const { message } = error as Error;
      logger?.('error', 'Tavrin MCP bridge handler crashed', { message });
      reply(response, 500, { error: message || 'bridge_internal_error' });
    }
  }

  async function answer(request: IncomingMessage): Promise<{ status: number; body: object }> {
    const { method = 'GET', headers, socket } = request;
    const { pathname: path } = new URL(request.url ?? '/', `http://${host}`);
    if (method === 'GET' && path === '/health') {
      return { status: 200, body: { ok: true, writable: true } };
    }
    if (!isAuthorized(headers.authorization))
      return { status: 401, body: { error: 'unauthorized' } };
    if (method === 'POST' && path === '/snapshot') {
      // Whoever has the token may read as often as they like, even if writes are forbidden.
      await options.refreshSnapshot?.();
      return { status: 200, body: { ok: true } };
    }
    try {
      const refusal = limiter.check(socket.remoteAddress ?? 'unknown');
      if (refusal) return { status: 429, body: { error: refusal } };
      const body = ['POST', 'PATCH', 'PUT'].includes(method) ? await readBody(request) : {};
      const operation = findOperation(`${method} ${path}`, body);
      if (!operation) return { status: 404, body: { error: 'not_found' } };
      if (isWriteAllowed?.() === false) throw new Error('writes_disabled');
      return { status: 200, body: await operation() };
    } catch (error) {
      const { message } = error as Error;
      logger?.('warn', 'Tavrin MCP bridge request failed', { message, path });
      return { status: 400, body: { error: message || 'bridge_request_failed' } };
    }
  }

  function isAuthorized(header = ''): boolean {
    const [, given = ''] = /^bearer +(.*)$/i.exec(header) ?? [];
    // This comparison always takes the same time, so that it tells nothing about the token.
    return timingSafeEqual(digest(given.trim()), digest(token));
  }

  function findOperation(request: string, body: Record<string, unknown>) {
    const [, route, segment = '', action = ''] =
      /^(\w+ \/tasks\/)([^/]+)(\/\w+)?$/.exec(request) ?? [];
    const id = () => decodeURIComponent(segment);
    switch (route ? `${route}{id}${action}` : request) {
      case 'POST /tasks':
        return () => taskService.createTask(body);
      case 'PATCH /tasks/{id}':
        return () => taskService.updateTask(id(), body);
      case 'POST /tasks/{id}/complete':
        return () => taskService.updateTask(id(), { done: true });
      case 'POST /tasks/{id}/archive':
        return () => taskService.archiveTask(id());
      case 'POST /board-items':
        return () => taskService.createBoardItem(body);
      default:
        return null;
    }
  }
}

const digest = (text: string) => createHash('sha256').update(text).digest();

/** Reads a JSON body. Anything but a record counts as an empty one. */
async function readBody(request: IncomingMessage): Promise<Record<string, unknown>> {
  let text = '';
  request.setEncoding('utf8');
  for await (const part of request) {
    text += part;
    if (text.length <= MAX_BODY_LENGTH) continue;
    request.socket.destroy();
    throw new Error('payload_too_large');
  }
  try {
    const body: unknown = JSON.parse(text || '{}');
    return isRecord(body) ? body : {};
  } catch {
    throw new Error('invalid_json');
  }
}

function reply(response: ServerResponse, status: number, body: object) {
  response.writeHead(status, {
    'Content-Type': 'application/json; charset=utf-8',
    'Cache-Control': 'no-store',
  });
  response.end(JSON.stringify(body, skipEdits, 2));
}
