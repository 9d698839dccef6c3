/*
 * Runs McpClientManager against real child processes, so that starting, talking and ending go
 * through actual pipes. The first test starts a memory server through npx; the others that need a
 * server use the Node script in `SERVER`, whose faults are chosen by an environment variable.
 * `open` gives them a manager whose configuration lives in a variable and whose clock the test
 * moves by hand. Each manager is disconnected when its test finishes, even after a failed
 * assertion.
 */
import { mkdtempSync } from 'node:fs';
import { homedir, tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createPlayedClock } from '../runtime/chromium/playedClock';
import { McpClientManager } from './mcp-client-manager';

/**
 * A server that speaks the protocol, except where `BREAKS` says otherwise. Its one tool answers
 * which messages have come.
 */
const SERVER = `
  const heard = [];
  const say = (message) => console.log(JSON.stringify(message));
  console.error('Key ' + process.env.KEY);
  console.log('null\\n[1]\\nStarted with ' + process.env.KEY);
  const answers = {
    initialize: () => ({}),
    'tools/list': () => ({ tools: [{ name: 'tell' }, null] }),
    'tools/call': ({ arguments: { fail } }) => {
      if (fail) throw { code: 7, message: fail };
      return heard;
    },
  };
  require('node:readline').createInterface({ input: process.stdin }).on('line', (line) => {
    const { id, method, params, ...rest } = JSON.parse(line);
    heard.push(method ?? rest);
    const breaks = process.env.BREAKS;
    if (breaks === 'mute') return;
    if (breaks === 'dying') process.exit(3);
    if (breaks === 'flooding') process.stdout.write('x'.repeat(17 * 1024 * 1024));
    if (method === 'initialize') say({ jsonrpc: '2.0', id: 99, method: 'ping' });
    if (!answers[method]) return;
    // All ids of requests are numbers, so this answer belongs to none of them.
    say({ id: String(id), result: 'text id' });
    try {
      say({ id, result: answers[method](params) });
    } catch (error) {
      say({ id, error });
    }
  });
`;
/**
 * The given variables are spread last, so `{ BREAKS: 'mute' }` keeps the default `KEY`, while `{
 * KEY: 'another' }` replaces it.
 */
const server = (env: { KEY?: string; BREAKS?: string } = {}, command = process.execPath) => ({
  command,
  args: ['-e', SERVER],
  env: { KEY: 'a-secret', ...env },
});

function open(mcpServers: object, canWrite = true) {
  let stored: unknown = { mcpServers };
  const { clock, pass } = createPlayedClock(async () => {});
  const logger = vi.fn();
  const manager = new McpClientManager({
    clock,
    logger,
    readConfig: () => stored,
    writeConfig(config) {
      if (canWrite) stored = JSON.parse(JSON.stringify(config));
      return canWrite;
    },
  });
  onTestFinished(() => manager.disconnectAll());
  return { manager, pass, logger, getStored: () => stored };
}

test('a real MCP server is started when it is needed, with its own settings', async () => {
  // A fresh directory starts the server with an empty memory, so `read_graph` returns just the
  // entity created below.
  const file = join(mkdtempSync(join(tmpdir(), 'tavrin-memory-')), 'memory.json');
  // `--no` keeps npx from installing a missing package, so the server has to be there already.
  const memory = {
    command: 'npx',
    args: ['--no', 'mcp-server-memory'],
    env: { MEMORY_FILE_PATH: file },
  };
  const manager = new McpClientManager({
    readConfig: () => ({ mcpServers: { memory } }),
    writeConfig: () => false,
  });
  onTestFinished(() => manager.disconnectAll());
  const tools = await manager.listTools('memory');
  expect(tools.map(({ name }) => name)).toContain('create_entities');
  const entities = [{ name: 'Tavrin', entityType: 'application', observations: ['calm'] }];
  await manager.callTool('memory', 'create_entities', { entities });
  await expect(manager.callTool('memory', 'read_graph', null)).resolves.toMatchObject({
    structuredContent: { entities },
  });
});

test('simultaneous requests share one server, and its other output does no harm', async () => {
  const { manager, logger } = open({ tool: server() });
  // All three calls start before the handshake is over. The first sets the session's `connecting`
  // promise and the other two wait for it, hence the single `initialize` below.
  const [status, tools, heard] = await Promise.all([
    manager.connect('tool'),
    manager.listTools('tool'),
    manager.callTool('tool', 'tell', 'no object'),
  ]);
  expect(tools).toEqual([{ name: 'tell' }]);
  expect(status.tools).toEqual([{ name: 'tell', description: '', inputSchema: null }]);
  // The second entry is the reply to the script's ping, without the id, which the script cuts off.
  // The first `tools/list` belongs to the handshake, the second to `listTools`.
  expect(heard).toEqual([
    'initialize',
    { jsonrpc: '2.0', result: {} },
    'notifications/initialized',
    'tools/list',
    'tools/list',
    'tools/call',
  ]);
  await expect(manager.callTool('tool', 'tell', { fail: 'No.' })).rejects.toMatchObject({
    message: 'No.',
    code: 7,
  });
  await expect(manager.callTool('tool', ' ', {})).rejects.toThrow('missing_tool_name');
  expect(JSON.stringify(logger.mock.calls)).toContain('Started with ********');
  expect(JSON.stringify(logger.mock.calls)).not.toContain('a-secret');
});

// The flood is 17 MiB without a line break, over the session's limit of 16 MiB. The mute server
// fails through the 20-second timeout of `initialize`.
test.each([
  ['does not exist', server({}, 'tavrin-no-such-program'), /ENOENT/],
  ['dies in mid-sentence', server({ BREAKS: 'dying' }), 'MCP server exited: code=3 signal=null'],
  ['never ends its line', server({ BREAKS: 'flooding' }), 'mcp_line_too_long'],
  ['never answers', server({ BREAKS: 'mute' }), 'mcp_request_timeout:initialize'],
])(
  'a server that %s ends with its reason, and can be tried again',
  async (_fault, tool, reason) => {
    const { manager, pass } = open({ tool });
    for (const _attempt of ['first', 'second']) {
      // The expectation is attached before the clock moves, so the rejection already has a
      // handler. `connect` has set its timer by then, because everything up to the first request
      // runs synchronously.
      const failed = expect(manager.connect('tool')).rejects.toThrow(reason);
      if (tool.env.BREAKS === 'mute') await pass(20_000);
      await failed;
      expect(manager.listServers()).toMatchObject([
        { name: 'tool', connected: false, lastError: expect.stringMatching(reason) },
      ]);
    }
  },
);

test('a running server ends only when its own definition was changed and stored', async () => {
  const { manager, getStored } = open({ tool: server() });
  const { pid } = await manager.connect('tool');
  const changed = {
    mcpServers: { tool: server({ KEY: 'another' }), off: { command: 'x', disabled: 1 } },
  };
  const refused = { 'bad name': { command: 'x' }, empty: { command: ' ' }, list: [] };
  expect(manager.saveConfig({ mcpServers: { ...changed.mcpServers, ...refused } })).toMatchObject({
    success: false,
    errors: {
      'bad name': 'invalid_server_name',
      empty: 'missing_command',
      list: 'invalid_server_definition',
    },
  });
  // One wrong entry keeps the whole list from being stored, so even the new `KEY` has not ended
  // the process.
  await expect(manager.connect('tool')).resolves.toMatchObject({ pid });

  expect(manager.saveConfig(changed)).toMatchObject({
    success: true,
    mcpServers: { tool: { env: { KEY: '********' } }, off: { disabled: true } },
  });
  expect(manager.listServers()).toMatchObject([{ connected: false }, { disabled: true }]);
  await expect(manager.connect('off')).rejects.toThrow('server_disabled');
  expect((await manager.connect('tool')).pid).not.toBe(pid);

  manager.disconnect('tool');
  // The request for `initialize` is still open when `disconnect` comes, and is rejected by it.
  // Without the earlier `disconnect`, the running server would answer `connect` at once.
  const waiting = manager.connect('tool');
  manager.disconnect('tool');
  await expect(waiting).rejects.toThrow('server_disconnected');
  expect(manager.saveConfig(undefined).success).toBe(true);
  expect(getStored()).toEqual({ mcpServers: {} });
});

test('a running server goes on if its new definition can’t be stored', async () => {
  const { manager } = open({ tool: server() }, false);
  await manager.connect('tool');
  // The empty list is valid, but servers are ended only after a successful write.
  expect(manager.saveConfig({}).success).toBe(false);
  expect(manager.listServers()).toMatchObject([{ connected: true }]);
});

test('a list of servers is read safely, whatever the user has written into it', async () => {
  // `JSON.parse` makes `__proto__` an ordinary key, whereas an object literal would set the
  // prototype. The number in `args`, the blank `cwd` and the numeric `PORT` are dropped, and an
  // `env` left empty is omitted.
  const config = JSON.parse(
    '{"servers":{"__proto__":{"command":"~/bin/x","args":["a",1],"cwd":" ","env":{"PORT":1}}}}',
  );
  const { manager } = open({});
  const { success, mcpServers } = manager.saveConfig(config);
  expect(success).toBe(true);
  expect(Object.entries(mcpServers)).toEqual([
    ['__proto__', { command: `${homedir()}/bin/x`, args: ['a'] }],
  ]);
  // The name fits the pattern, and plain objects inherit a `constructor`, so it is the check for
  // an own property that refuses it.
  await expect(manager.connect('constructor')).rejects.toThrow('server_not_found');
  await expect(manager.connect('../x')).rejects.toThrow('invalid_server_name');
  for (const wrong of [{ mcpServers: [] }, [], { filesystem: { command: 'npx' } }]) {
    expect(manager.saveConfig(wrong).errors).toEqual({ config: 'invalid_servers' });
  }
});
