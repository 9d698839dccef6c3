/*
 * Keeps at most one session for each server name and routes requests to it. The stored
 * configuration is read and normalized anew for each request, and a session is used again only if
 * its definition still equals the stored one; otherwise it is ended and replaced. Saving ends the
 * sessions that no longer match, but starts none. Processes start in the session, at the first
 * request that needs them.
 */
import type {
  McpServerDefinition,
  McpServerListing,
  McpServerStatus,
  McpServersConfig,
} from '../../src/bridge/mcpServers';
import {
  type NormalizedMcpConfig,
  normalizeMcpConfig,
  redactMcpConfig,
  SERVER_NAME_PATTERN,
} from './mcp-config';
import { McpServerSession, type SessionDeps } from './mcp-server-session';

type ManagerDeps = SessionDeps & {
  readConfig: () => unknown;
  /** Answers whether it could be stored. */
  writeConfig: (config: McpServersConfig) => boolean;
};

/** The MCP servers that the user lets the application use. Each is started when it is first needed. */
export class McpClientManager {
  /**
   * A session stays here after its process has ended by itself, which keeps its `lastError` for
   * `listServers` and lets the next request start it again.
   */
  private readonly sessions = new Map<string, McpServerSession>();
  private readonly deps: ManagerDeps;

  constructor(deps: ManagerDeps) {
    this.deps = deps;
  }

  getConfig = (): NormalizedMcpConfig => normalizeMcpConfig(this.deps.readConfig() ?? {});

  getRedactedConfig = (): NormalizedMcpConfig => redactMcpConfig(this.deps.readConfig() ?? {});

  /**
   * Saves the whole list, or nothing if an entry is wrong. A running server goes on, unless the
   * user has removed it or changed how it is started.
   */
  saveConfig(config: unknown): { success: boolean } & NormalizedMcpConfig {
    const { mcpServers, errors } = normalizeMcpConfig(config);
    const isSound = Object.keys(errors).length === 0;
    // Storing comes before ending: if an entry is wrong or the write fails, running servers are
    // left alone.
    const success = isSound && this.deps.writeConfig({ mcpServers });
    if (success) this.disconnectRemovedServers(mcpServers);
    // `errors` has to come last, since the spread brings an empty `errors` of its own from the
    // list that is already normalized.
    return { success, ...redactMcpConfig({ mcpServers }), errors };
  }

  listServers(): McpServerListing[] {
    return Object.entries(this.getConfig().mcpServers).map(([name, definition]) => {
      const { command, args, disabled = false } = definition;
      const { connected, initialized, lastError, tools } = this.sessions.get(name)?.status ?? IDLE;
      return { name, command, args, disabled, connected, initialized, lastError, tools };
    });
  }

  async connect(name: string): Promise<McpServerStatus> {
    return this.findSession(name).connect();
  }

  /**
   * Forgets the session together with its `lastError`. A name without a session succeeds too.
   */
  disconnect(name: string): { success: true; connected: false } {
    this.sessions.get(name)?.disconnect();
    this.sessions.delete(name);
    return { success: true, connected: false };
  }

  disconnectAll() {
    for (const name of [...this.sessions.keys()]) this.disconnect(name);
  }

  async listTools(name: string) {
    return this.findSession(name).listTools();
  }

  async callTool(name: string, toolName: unknown, args: unknown): Promise<unknown> {
    return this.findSession(name).callTool(toolName, args);
  }

  getServerDefinition(name: string): McpServerDefinition {
    if (!SERVER_NAME_PATTERN.test(name)) throw new Error('invalid_server_name');
    const { mcpServers } = this.getConfig();
    const definition = Object.hasOwn(mcpServers, name) && mcpServers[name];
    if (!definition) throw new Error('server_not_found');
    return definition;
  }

  getOrCreateSession(name: string, definition: McpServerDefinition): McpServerSession {
    const known = this.sessions.get(name);
    if (known && isSame(known.definition, definition)) return known;
    known?.disconnect();
    const session = new McpServerSession(name, definition, this.deps);
    this.sessions.set(name, session);
    return session;
  }

  disconnectRemovedServers(servers: McpServersConfig['mcpServers']) {
    for (const [name, { definition }] of [...this.sessions]) {
      const stored = Object.hasOwn(servers, name) && servers[name];
      if (!stored || !isSame(stored, definition)) this.disconnect(name);
    }
  }

  /**
   * Throws for a name that is malformed or not stored. Its callers are `async`, so they pass this
   * on as a rejection.
   */
  private findSession = (name: string) =>
    this.getOrCreateSession(name, this.getServerDefinition(name));
}

const IDLE = { connected: false, initialized: false, lastError: null, tools: [] };

/**
 * The order of keys counts: `{ A, B }` and `{ B, A }` in `env` give different texts, so a mere
 * reordering ends the running server.
 */
const isSame = (left: McpServerDefinition, right: McpServerDefinition) =>
  JSON.stringify(left) === JSON.stringify(right);
