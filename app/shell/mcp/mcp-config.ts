import { homedir } from 'node:os';
import type { McpServerDefinition, McpServersConfig } from '../../src/bridge/mcpServers';
import { isRecord } from '../../src/utils/isRecord';

export const SERVER_NAME_PATTERN = /^[A-Za-z0-9._-]{1,80}$/;

/** Why each server was left out, by the server's name. */
type McpConfigErrors = Readonly<Record<string, string>>;
export type NormalizedMcpConfig = McpServersConfig & { errors: McpConfigErrors };

/** Reads a list of servers that the user has written, or that is stored. */
export function normalizeMcpConfig(config: unknown): NormalizedMcpConfig {
  const given = findServers(config);
  if (!isRecord(given)) return { mcpServers: {}, errors: { config: 'invalid_servers' } };
  const servers: [string, McpServerDefinition][] = [];
  const errors: [string, string][] = [];
  for (const [name, definition] of Object.entries(given)) {
    const server = normalizeServerDefinition(name, definition);
    if ('error' in server) {
      errors.push([name, server.error]);
    } else {
      const { name: _name, ...normalized } = server;
      servers.push([name, normalized]);
    }
  }
  // An assignment to the name `__proto__` would change the object itself, but `fromEntries` adds it
  // like any other name.
  return { mcpServers: Object.fromEntries(servers), errors: Object.fromEntries(errors) };
}

function normalizeServerDefinition(
  name: string,
  definition: unknown,
): (McpServerDefinition & { name: string }) | { error: string } {
  if (!SERVER_NAME_PATTERN.test(name)) return { error: 'invalid_server_name' };
  if (!isRecord(definition)) return { error: 'invalid_server_definition' };
  const { args, disabled } = definition;
  const command = readPath(definition.command);
  const cwd = readPath(definition.cwd);
  const env = Object.entries(isRecord(definition.env) ? definition.env : {}).filter(hasText);
  if (!command) return { error: 'missing_command' };
  return {
    name,
    command,
    args: Array.isArray(args) ? args.filter((part) => typeof part === 'string') : [],
    ...(cwd && { cwd }),
    ...(env.length > 0 && { env: Object.fromEntries(env) }),
    ...(disabled ? { disabled: true } : {}),
  };
}

/** Shows the names of a server's environment variables, but hides their values, which may be keys. */
export function redactMcpConfig(config: unknown): NormalizedMcpConfig {
  const { mcpServers, errors } = normalizeMcpConfig(config);
  const redacted = Object.entries(mcpServers).map(([name, server]) => {
    const names = Object.keys(server.env ?? {});
    const env = Object.fromEntries(names.map((name) => [name, HIDDEN_VALUE]));
    return [name, server.env ? { ...server, env } : server];
  });
  return { mcpServers: Object.fromEntries(redacted), errors };
}

export const HIDDEN_VALUE = '********';

/** Other programs call their list `mcpServers` or `servers`. */
function findServers(config: unknown = {}): unknown {
  if (!isRecord(config)) return null;
  const { servers, mcpServers = servers } = config;
  // A single server that is pasted without the list around it is refused. As an empty list, it
  // would delete all others.
  return mcpServers === undefined && !Object.keys(config).length ? {} : mcpServers;
}

function readPath(path: unknown): string {
  return typeof path === 'string' ? path.trim().replace(/^~(?=$|\/)/, homedir) : '';
}

const hasText = (entry: [string, unknown]): entry is [string, string] =>
  typeof entry[1] === 'string';
