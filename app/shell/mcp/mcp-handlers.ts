/*
 * Answers requests by their names and passes those about MCP servers to one manager, which is
 * created when first needed and kept on `shell`. Connecting, listing tools and calling a tool go
 * through `answer`, which turns a rejection into `success: false`. When they succeed, they also
 * return the list of servers, read after the work is done.
 */
import type { Handlers } from '../channels/handle-requests';
import type { ShellFiles } from '../files/shell-files';
import type { Shell } from '../main/shell';
import { McpClientManager } from './mcp-client-manager';
import { readMcpServersConfig, writeMcpServersConfig } from './mcp-servers-config';
import {
  getTavrinApiState,
  getTavrinMcpConfig,
  type TavrinMcpDeps,
  testTavrinMcpDataSource,
} from './tavrin-mcp';

type Deps = TavrinMcpDeps &
  Pick<Shell, 'mcpClientManager'> & { files: Pick<ShellFiles, 'mcpServers'> };

/**
 * Requests of the settings about the server for assistants, and about the MCP servers that the
 * application may use.
 */
export function createMcpHandlers(shell: Deps) {
  /** Adds the state of all servers to an answer, so that the page need not ask for it. */
  async function answer<Found extends object>(
    fallback: string,
    use: (manager: McpClientManager) => Promise<Found>,
  ) {
    const manager = getMcpClientManager(shell);
    try {
      // Without this `await`, a rejection would pass by the `catch` below.
      const found = await use(manager);
      return { success: true, ...found, servers: manager.listServers() } as const;
    } catch (error) {
      // A reason such as `server_not_found` is handed on as it is; `fallback` serves errors with
      // an empty message.
      return { success: false, error: (error as Error).message || fallback } as const;
    }
  }

  return {
    'mcp:get-state'() {
      // Asking for the state may create the manager, but starts no server.
      const manager = getMcpClientManager(shell);
      const tavrin = {
        snapshotPath: shell.files.dataSnapshot,
        mcp: getTavrinMcpConfig(shell),
        snapshot: shell.getTavrinSnapshotStatus(),
        api: getTavrinApiState(),
      };
      return {
        success: true,
        config: manager.getConfig(),
        tavrin,
        servers: manager.listServers(),
      };
    },
    'tavrin-mcp:test': (_caller, { language } = {}) => testTavrinMcpDataSource(shell, language),
    'tavrin-api:get-snapshot': async () => ({
      ...(await shell.writeTavrinDataSnapshot()),
      snapshotStatus: shell.getTavrinSnapshotStatus(),
      api: getTavrinApiState(),
    }),
    'mcp:save-config'(_caller, payload) {
      const manager = getMcpClientManager(shell);
      // If the list is refused, `errors` in `saved` gives the reasons, while `config` below still
      // shows the list stored before.
      const saved = manager.saveConfig(payload?.config);
      // The user edits the whole list, so here its keys are not hidden.
      return { ...saved, config: manager.getConfig(), servers: manager.listServers() };
    },
    'mcp:connect': (_caller, { name }) =>
      answer('mcp_connect_failed', async (manager) => ({ status: await manager.connect(name) })),
    'mcp:disconnect'(_caller, { name }) {
      // `disconnect` has nothing to wait for and accepts unknown names, so `answer` isn't needed.
      // The list is built after it and shows the server as not connected.
      const manager = getMcpClientManager(shell);
      return { ...manager.disconnect(name), servers: manager.listServers() };
    },
    'mcp:list-tools': (_caller, { name }) =>
      answer('mcp_list_tools_failed', async (manager) => ({
        tools: await manager.listTools(name),
      })),
    'mcp:call-tool': (_caller, { name, toolName, arguments: given }) =>
      answer('mcp_call_tool_failed', async (manager) => ({
        result: await manager.callTool(name, toolName, given),
      })),
  } satisfies Partial<Handlers>;
}

/**
 * All requests have to share this one manager: a second would know nothing of the first one's
 * sessions and would start the same servers again.
 */
function getMcpClientManager(shell: Deps): McpClientManager {
  const { files, logDesktop, runtime } = shell;
  shell.mcpClientManager ??= new McpClientManager({
    clock: runtime.clock,
    logger: logDesktop,
    readConfig: () => readMcpServersConfig(files.mcpServers),
    writeConfig: (config) => writeMcpServersConfig(files.mcpServers, config),
  });
  return shell.mcpClientManager;
}
