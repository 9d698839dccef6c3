import type { ChildProcessWithoutNullStreams } from 'node:child_process';
import spawn from 'cross-spawn';
import type { McpServerDefinition, McpServerStatus } from '../../src/bridge/mcpServers';
import { isRecord } from '../../src/utils/isRecord';
import type { Clock, Stop } from '../runtime/desktopRuntime';
import { systemClock } from '../runtime/systemClock';
import type { LogDesktop } from '../texts/desktop-log';
import { HIDDEN_VALUE } from './mcp-config';

const MCP_PROTOCOL_VERSION = '2025-06-18';
const DEFAULT_REQUEST_TIMEOUT_MS = 20_000;
const LONGEST_LINE = 16 * 1024 * 1024;
/** Most lines that are logged for one run of a server, since some servers write without end. */
const MOST_LOGGED = 200;

type Answer = { resolve: (result: unknown) => void; reject: (error: Error) => void };
type Message = Record<string, unknown>;

export type SessionDeps = { clock?: Clock; logger?: LogDesktop };

/**
 * One MCP server: a process of another program that reads and writes one message a line. It is
 * started when it is needed, also after it has ended for whatever reason.
 */
export class McpServerSession {
  connected = false;
  initialized = false;
  lastError: string | null = null;
  /** The tools as the server has described them. */
  tools: readonly Message[] = [];
  readonly name: string;
  readonly definition: McpServerDefinition;
  private process: ChildProcessWithoutNullStreams | null = null;
  /** The current attempt to connect, for which all requests wait that come meanwhile. */
  private connecting: Promise<McpServerStatus> | null = null;
  /** The beginning of a line whose end has not come yet. */
  private buffer = '';
  private nextId = 1;
  private readonly pending = new Map<unknown, Answer & { stopTimer: Stop }>();
  private logged = 0;
  private readonly deps: SessionDeps;

  constructor(name: string, definition: McpServerDefinition, deps: SessionDeps) {
    this.name = name;
    this.definition = definition;
    this.deps = deps;
  }

  get status(): McpServerStatus {
    const { name, connected, initialized, lastError } = this;
    const tools = this.tools.map(({ name, description, inputSchema }) => ({
      name: String(name),
      description: typeof description === 'string' ? description : '',
      inputSchema: inputSchema ?? null,
    }));
    return { name, connected, initialized, pid: this.process?.pid ?? null, lastError, tools };
  }

  connect(): Promise<McpServerStatus> {
    if (this.connecting) return this.connecting;
    const connecting = this.shakeHands().finally(() => {
      // By now, another attempt may be running.
      if (this.connecting === connecting) this.connecting = null;
    });
    this.connecting = connecting;
    return connecting;
  }

  /** Ends the server and rejects all open requests. `lastError` stays as it was. */
  disconnect(error = new Error('server_disconnected')) {
    const child = this.process;
    this.process = null;
    this.connecting = null;
    this.connected = false;
    this.initialized = false;
    this.tools = [];
    this.buffer = '';
    for (const id of [...this.pending.keys()]) this.takeRequest(id)?.reject(error);
    if (!child || child.killed) return;
    // If the command is only a launcher, the signal doesn't reach the server itself, but the server
    // sees its input end.
    child.stdin.end();
    child.kill();
  }

  async listTools(): Promise<readonly Message[]> {
    await this.requireConnection();
    return this.requestTools();
  }

  async callTool(name: unknown, args: unknown): Promise<unknown> {
    await this.requireConnection();
    if (typeof name !== 'string' || !name.trim()) throw new Error('missing_tool_name');
    return this.request('tools/call', { name, arguments: isRecord(args) ? args : {} });
  }

  request(method: string, params: object, timeoutMs = DEFAULT_REQUEST_TIMEOUT_MS) {
    return new Promise<unknown>((resolve, reject) => {
      if (!this.process?.stdin.writable) throw new Error('server_not_running');
      const id = this.nextId++;
      const fail = (error: Error) => this.takeRequest(id)?.reject(error);
      const { clock = systemClock } = this.deps;
      const stopTimer = clock.after(timeoutMs, () =>
        fail(new Error(`mcp_request_timeout:${method}`)),
      );
      this.pending.set(id, { resolve, reject, stopTimer });
      try {
        this.write({ id, method, params }, (error) => error && fail(error));
      } catch (error) {
        fail(error as Error);
      }
    });
  }

  notify(method: string, params: object) {
    this.write({ method, params });
  }

  private async shakeHands(): Promise<McpServerStatus> {
    if (this.connected && this.initialized) return this.status;
    if (this.definition.disabled) throw new Error('server_disabled');
    this.disconnect();
    this.lastError = null;
    let child: ChildProcessWithoutNullStreams | null = null;
    const requireSame = () => {
      if (this.process !== child) throw new Error('server_disconnected');
    };
    try {
      child = this.startProcess();
      await this.request('initialize', {
        protocolVersion: MCP_PROTOCOL_VERSION,
        capabilities: {},
        clientInfo: { name: 'Tavrin', version: process.env.npm_package_version || 'desktop' },
      });
      requireSame();
      this.notify('notifications/initialized', {});
      this.initialized = true;
      await this.requestTools();
      requireSame();
      return this.status;
    } catch (error) {
      if (this.process === child) this.handleProcessExit(error as Error);
      throw error;
    }
  }

  private startProcess(): ChildProcessWithoutNullStreams {
    const { command, args, cwd, env } = this.definition;
    const child = spawn(command, [...args], {
      cwd,
      env: { ...process.env, ...env },
      stdio: 'pipe',
      windowsHide: true,
    }) as ChildProcessWithoutNullStreams;
    this.process = child;
    this.connected = true;
    this.logged = 0;
    const { stdin, stdout, stderr } = child;
    // An earlier process may still write or end while the next one runs. Only the current one is
    // listened to.
    const whileCurrent =
      <Event extends unknown[]>(handle: (...event: Event) => void) =>
      (...event: Event) => {
        if (this.process === child) handle(...event);
      };
    const end = whileCurrent((error: Error) => this.handleProcessExit(error));
    stdout.setEncoding('utf8').on(
      'data',
      whileCurrent((text: string) => this.handleStdout(text)),
    );
    stderr.setEncoding('utf8').on('data', (text: string) => this.handleStderr(text));
    for (const part of [child, stdin, stdout, stderr]) part.on('error', end);
    child.on('exit', (code, signal) =>
      end(new Error(`MCP server exited: code=${code} signal=${signal}`)),
    );
    return child;
  }

  private async requireConnection() {
    if (this.connecting || !this.connected || !this.initialized) await this.connect();
  }

  private async requestTools(): Promise<readonly Message[]> {
    const result = await this.request('tools/list', {});
    const tools = isRecord(result) ? result.tools : null;
    this.tools = Array.isArray(tools) ? tools.filter(isRecord) : [];
    return this.tools;
  }

  private write(message: Message, onWritten?: (error?: Error | null) => void) {
    const input = this.process?.stdin;
    if (input?.writable) {
      input.write(`${JSON.stringify({ jsonrpc: '2.0', ...message })}\n`, onWritten);
    }
  }

  private handleStdout(text: string) {
    const [end = '', ...lines] = text.split('\n');
    this.buffer += end;
    for (const next of lines) {
      const line = this.buffer.trim();
      this.buffer = next;
      if (line) this.handleMessageLine(line);
    }
    if (this.buffer.length > LONGEST_LINE) this.handleProcessExit(new Error('mcp_line_too_long'));
  }

  private handleMessageLine(line: string) {
    let message: unknown;
    try {
      message = JSON.parse(line);
    } catch (error) {
      const { message } = error as Error;
      this.log('Ignored non-JSON MCP stdout', { line: this.hideKeys(line).slice(0, 200), message });
      return;
    }
    if (!isRecord(message)) return;
    const { id, method, error, result } = message;
    if (method !== undefined) {
      if (id !== undefined) this.write({ id, ...answerServer(method) });
      return;
    }
    const request = this.takeRequest(id);
    if (error) request?.reject(createServerError(error));
    else request?.resolve(result);
  }

  private handleStderr(text: string) {
    const message = this.hideKeys(text.trim()).slice(0, 1000);
    if (message) this.log('MCP server stderr', { message });
  }

  private handleProcessExit(error: Error) {
    this.lastError = error.message || 'server_exited';
    this.disconnect(error);
  }

  /**
   * Takes a request out of the open ones. Its id is a number, so an answer with a text as its id
   * finds none.
   */
  private takeRequest(id: unknown): Answer | undefined {
    const request = this.pending.get(id);
    request?.stopTimer();
    this.pending.delete(id);
    return request;
  }

  private log(message: string, meta: object) {
    this.logged += 1;
    if (this.logged > MOST_LOGGED) return;
    this.deps.logger?.('warn', message, { server: this.name, ...meta });
  }

  /**
   * Replaces keys by asterisks. This has to come before the text is shortened, which could leave
   * half a key.
   */
  private hideKeys(text: string): string {
    const keys = Object.values(this.definition.env ?? {}).filter(Boolean);
    // A key may be the beginning of a longer one, which therefore has to be replaced first.
    keys.sort((left, right) => right.length - left.length);
    return keys.reduce((shown, key) => shown.replaceAll(key, HIDDEN_VALUE), text);
  }
}

const answerServer = (method: unknown) =>
  method === 'ping' ? { result: {} } : { error: { code: -32601, message: 'Method not found' } };

function createServerError(error: unknown): Error {
  const { message, code, data } = isRecord(error) ? error : {};
  const text = typeof message === 'string' && message ? message : 'mcp_request_failed';
  return Object.assign(new Error(text), { code, data });
}
