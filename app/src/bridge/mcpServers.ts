/** How the application starts a server that offers the tools of another program. */
export type McpServerDefinition = {
  command: string;
  args: readonly string[];
  cwd?: string;
  /** Environment variables, mostly keys and passwords. */
  env?: Readonly<Record<string, string>>;
  /** Keeps the server in the list without starting it. */
  disabled?: true;
};

export type McpServersConfig = {
  /** The servers by the names that the user gave them. */
  mcpServers: Readonly<Record<string, McpServerDefinition>>;
};

export type McpTool = { name: string; description: string; inputSchema: unknown };

type McpConnection = {
  name: string;
  connected: boolean;
  /** Whether the server has listed its tools, so that they can be called. */
  initialized: boolean;
  lastError: string | null;
  tools: readonly McpTool[];
};

export type McpServerStatus = McpConnection & { pid: number | null };

export type McpServerListing = McpConnection &
  Pick<McpServerDefinition, 'command' | 'args'> & { disabled: boolean };

/** How other programs start the application's own server, which reads the user's data. */
export type McpLaunchConfig = {
  command: string;
  args: readonly string[];
  env: Readonly<Record<string, string>>;
};

/** The state of the copy of the user's data that the application's own server reads. */
export type SnapshotStatus = { path: string } & (
  | { ok: true; code: 'ok'; exportedAt: string | null; keyCount: number; readonly: boolean }
  | { ok: false; code: string; error?: string }
);

export type LocalApiState = { running: false; disabled: true; url: null };

export type TavrinMcpState = {
  snapshotPath: string;
  mcp: McpLaunchConfig;
  snapshot: SnapshotStatus;
  api: LocalApiState;
};

/** `message` explains the `code` in the user's language. */
export type McpSelfTestResult = { code: string; message: string; snapshot: SnapshotStatus } & (
  | { success: true; tools: readonly McpTool[] }
  | { success: false; error?: string }
);
