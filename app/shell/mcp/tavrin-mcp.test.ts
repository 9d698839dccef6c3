/*
 * Runs testTavrinMcpDataSource against small scripts that it writes as the server file into a
 * fresh temporary folder. The shell is cut down to what the function reads, and its clock is a
 * played one, so the case of the timeout need not last twenty real seconds. Each row names one
 * failure and the code expected for it, and the message has to follow from that code. The last
 * table checks the lookup of messages alone.
 */
import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setImmediate } from 'node:timers/promises';
import { expect, test, vi } from 'vitest';
import type { SnapshotStatus } from '../../src/bridge/mcpServers';
import { DEFAULT_DESKTOP_PREFERENCES } from '../files/desktop-preferences';
import { createPlayedClock } from '../runtime/chromium/playedClock';
import { getMcpDiagnosticMessage, testTavrinMcpDataSource } from './tavrin-mcp';

/**
 * Keeps the process alive by reading its input, but never writes an answer.
 */
const MUTE = 'process.stdin.resume()';
/**
 * The 7 comes back in the expected text, "code=7 signal=null".
 */
const DEAF = 'process.exit(7)';

const READ: SnapshotStatus = {
  ok: true,
  code: 'ok',
  path: 'snapshot.json',
  exportedAt: null,
  keyCount: 0,
  readonly: true,
};
const MISSING: SnapshotStatus = { ok: false, code: 'snapshot_missing', path: 'snapshot.json' };

type Given = { script?: string | null; snapshot?: SnapshotStatus; command?: string };

test.each<[string, Given, string]>([
  ['the server is not there', { script: null }, 'server_file_missing'],
  ['there is no data', { snapshot: MISSING }, 'snapshot_missing'],
  ['nothing runs the server', { command: 'tavrin-no-such-program' }, 'node_not_found'],
  ['the server is silent', { script: MUTE }, 'mcp_timeout'],
  ['the server ends at once', { script: DEAF }, 'MCP server exited: code=7 signal=null'],
])('when %s, the test of it says so', async (_case, given, code) => {
  // The defaults replace undefined only, so a script of null stays null and no server file is
  // written.
  const { script = MUTE, snapshot = READ, command = process.execPath } = given;
  const mcp = mkdtempSync(join(tmpdir(), 'tavrin-mcp-'));
  if (script) writeFileSync(join(mcp, 'tavrin-server.cjs'), script);
  const { clock, pass } = createPlayedClock(async () => {});
  // This answer reports a failure in every row, yet the test goes on, because the status read
  // after the write decides.
  const writeTavrinDataSnapshot = vi.fn(async () => ({
    success: false,
    path: snapshot.path,
    snapshot: null,
  }));
  const shell = {
    runtime: {
      clock,
      application: { scriptRunner: { command }, locale: 'en-US' },
      folders: { mcp },
    },
    files: { dataSnapshot: snapshot.path },
    getTavrinSnapshotStatus: () => snapshot,
    writeTavrinDataSnapshot,
    readDesktopPreferences: () => DEFAULT_DESKTOP_PREFERENCES,
    logDesktop: () => {},
  };

  const tested = testTavrinMcpDataSource(shell, 'en-GB');
  // By then, the test of the server is waiting for an answer.
  await setImmediate();
  if (code === 'mcp_timeout') await pass(20_000);
  await expect(tested).resolves.toMatchObject({ success: false, code, snapshot });
  // The exit text has no entry among the messages, so it is both code and message.
  expect((await tested).message).toBe(getMcpDiagnosticMessage(code, 'en'));
  // A missing server file is noticed before the snapshot would be written.
  expect(writeTavrinDataSnapshot).toHaveBeenCalledTimes(script ? 1 : 0);
});

// Every object inherits toString, so that row shows that only the table's own entries count as
// messages.
test.each([
  ['mcp_timeout', 'zh-CN', 'MCP server 响应超时。'],
  ['toString', 'en', 'toString'],
  ['', 'en', 'Unknown MCP error.'],
] as const)('%j means in %s: %s', (code, locale, message) => {
  expect(getMcpDiagnosticMessage(code, locale)).toBe(message);
});
