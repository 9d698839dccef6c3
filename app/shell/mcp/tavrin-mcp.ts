/*
 * Describes how to start the bundled MCP server, and tries out that very description. The test
 * runs from the cheap checks to the costly one: the server file, then a newly written snapshot,
 * then a client that starts the server and asks for its tools. Whatever fails is turned into a
 * code, and the code picks the text in the user's language. Nothing is thrown for a failing
 * server; the caller gets a result with success set to false.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import type {
  LocalApiState,
  McpLaunchConfig,
  McpSelfTestResult,
  McpServersConfig,
} from '../../src/bridge/mcpServers';
import type { ShellFiles } from '../files/shell-files';
import type { Shell } from '../main/shell';
import type { Application, Clock, Folders } from '../runtime/desktopRuntime';
import { type DesktopLocale, getDesktopLocale } from '../texts/desktop-locale';
import { McpClientManager } from './mcp-client-manager';

/** What has to be known to start the server for assistants. */
type LaunchDeps = {
  files: Pick<ShellFiles, 'dataSnapshot'>;
  runtime: { application: Pick<Application, 'scriptRunner'>; folders: Pick<Folders, 'mcp'> };
};

/**
 * Both halves name runtime, and the intersection joins them: application has to offer scriptRunner
 * as well as locale.
 */
export type TavrinMcpDeps = LaunchDeps &
  Pick<
    Shell,
    'getTavrinSnapshotStatus' | 'writeTavrinDataSnapshot' | 'readDesktopPreferences' | 'logDesktop'
  > & { runtime: { application: Pick<Application, 'locale'>; clock: Clock } };

/** How other programs start the server that comes with the application. */
export function getTavrinMcpConfig(shell: LaunchDeps): McpLaunchConfig {
  // The script runner's own variables are spread last, so one of them with the same name would
  // replace the snapshot path.
  const { command, env } = shell.runtime.application.scriptRunner;
  return {
    command,
    args: [getTavrinMcpServerPath(shell)],
    env: { TAVRIN_SNAPSHOT_PATH: shell.files.dataSnapshot, ...env },
  };
}

const getTavrinMcpServerPath = ({ runtime }: LaunchDeps): string =>
  join(runtime.folders.mcp, 'tavrin-server.cjs');

/** The same as an entry in the list of servers that other programs read. */
const getTavrinMcpClientConfig = (shell: LaunchDeps): McpServersConfig => ({
  mcpServers: { tavrin: getTavrinMcpConfig(shell) },
});

/**
 * Programs on this machine reach the data through the server for assistants only, never over a web
 * address.
 */
export const getTavrinApiState = (): LocalApiState => ({
  running: false,
  disabled: true,
  url: null,
});

/** Starts the server as an assistant's program would, and says in the user's language what fails. */
export async function testTavrinMcpDataSource(
  shell: TavrinMcpDeps,
  language?: string,
): Promise<McpSelfTestResult> {
  // A language that is passed in decides alone, and the stored preferences are not even read.
  const locale = language
    ? getDesktopLocale(null, language, language)
    : getDesktopLocale(shell.readDesktopPreferences(), null, shell.runtime.application.locale);
  // Reads the snapshot status anew at each failure, and leaves the error key out when there is no
  // text for it.
  const report = (code: string, error?: string) => ({
    success: false as const,
    code,
    message: getMcpDiagnosticMessage(code, locale),
    snapshot: shell.getTavrinSnapshotStatus(),
    ...(error && { error }),
  });
  // Has to come before the write, so that a missing server leaves the snapshot untouched.
  if (!existsSync(getTavrinMcpServerPath(shell))) return report('server_file_missing');
  // The answer is ignored on purpose of the next check: if the write fails but the status is still
  // ok, the test continues with the snapshot that is there.
  await shell.writeTavrinDataSnapshot();
  const snapshot = shell.getTavrinSnapshotStatus();
  if (!snapshot.ok) return report(snapshot.code);

  const manager = new McpClientManager({
    clock: shell.runtime.clock,
    logger: shell.logDesktop,
    // The manager gets a list with just the built-in server, made in memory, and writeConfig
    // stores nothing. The user's own list of servers stays out of the test.
    readConfig: () => getTavrinMcpClientConfig(shell),
    writeConfig: () => false,
  });
  try {
    // The call is awaited for its effect and its errors. The tools are then taken from the
    // manager's entry for the server, the first one because the list has no other.
    await manager.listTools('tavrin');
    const tools = manager.listServers()[0]?.tools ?? [];
    return { success: true, code: 'ok', message: MESSAGES.ok[locale], snapshot, tools };
  } catch (error) {
    const { message } = error as Error;
    // An exit with code 7 matches none of the known failures, so its whole text becomes the code
    // and is also shown as the message.
    return report(getFailureCode(error as NodeJS.ErrnoException), message || 'mcp_test_failed');
  } finally {
    // Runs after the returns above too, so the client is disconnected whether the test passed or
    // failed.
    manager.disconnectAll();
  }
}

/** A code without a text of its own is shown as it is. */
export function getMcpDiagnosticMessage(code: string, locale: DesktopLocale): string {
  const unknown = { en: 'Unknown MCP error.', 'zh-CN': '未知 MCP 错误。' };
  // A plain lookup would also find inherited names such as toString, which are no messages.
  return Object.hasOwn(MESSAGES, code)
    ? MESSAGES[code as keyof typeof MESSAGES][locale]
    : code || unknown[locale];
}

/**
 * The first match wins, and the text is looked at before the error's code. For example, "spawn
 * node ENOENT" gives node_not_found, and an error with the code EACCES gives permission_denied if
 * its text has none of the three words.
 */
function getFailureCode({ message, code }: NodeJS.ErrnoException): string {
  if (message.includes('timeout')) return 'mcp_timeout';
  if (message.includes('ENOENT')) return 'node_not_found';
  if (message.includes('JSON')) return 'invalid_response';
  return code === 'EACCES' || code === 'EPERM' ? 'permission_denied' : message || 'mcp_test_failed';
}

/**
 * The keys are the codes that callers receive. Each entry needs both languages, since the text is
 * picked by locale without a fallback.
 */
const MESSAGES = {
  ok: { en: 'Ready.', 'zh-CN': '已就绪。' },
  snapshot_missing: {
    en: 'Snapshot is missing. Open Tavrin and update the current snapshot.',
    'zh-CN': '还没有快照。打开 Tavrin 并更新当前快照。',
  },
  snapshot_invalid_json: {
    en: 'Snapshot is not valid JSON. Update the current snapshot again.',
    'zh-CN': '快照不是有效 JSON，请重新更新当前快照。',
  },
  snapshot_unreadable: { en: 'Snapshot cannot be read.', 'zh-CN': '无法读取快照。' },
  server_file_missing: {
    en: 'Built-in Tavrin MCP server file is missing.',
    'zh-CN': '内置 Tavrin MCP server 文件缺失。',
  },
  node_not_found: {
    en: 'The program that runs the MCP server could not be started.',
    'zh-CN': '无法启动运行 MCP server 的程序。',
  },
  mcp_timeout: { en: 'MCP server did not respond in time.', 'zh-CN': 'MCP server 响应超时。' },
  invalid_response: {
    en: 'MCP server returned an invalid response.',
    'zh-CN': 'MCP server 返回了无效响应。',
  },
  permission_denied: { en: 'Permission denied.', 'zh-CN': '没有读取或执行权限。' },
};
