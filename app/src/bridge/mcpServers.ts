/** How the application starts a server of another program's tools. */
export type McpServerDefinition = {
  command: string;
  args: readonly string[];
  cwd?: string;
  /** Mostly keys and passwords. */
  env?: Readonly<Record<string, string>>;
  /** It stays in the list, but nothing starts it. */
  disabled?: true;
};

export type McpServersConfig = {
  /** By the name that the user gave it. */
  mcpServers: Readonly<Record<string, McpServerDefinition>>;
};

export type McpTool = { name: string; description: string; inputSchema: unknown };

type McpConnection = {
  name: string;
  connected: boolean;
  /** Whether it has also told its tools, so that they can be called. */
  initialized: boolean;
  lastError: string | null;
  tools: readonly McpTool[];
};

export type McpServerStatus = McpConnection & { pid: number | null };

export type McpServerListing = McpConnection &
  Pick<McpServerDefinition, 'command' | 'args'> & { disabled: boolean };

/** How other programs start the server that reads the user's data. */
export type McpLaunchConfig = {
  command: string;
  args: readonly string[];
  env: Readonly<Record<string, string>>;
};

/** Of the copy of the user's data, which that server reads. */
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

/** The message says in the user's language what the code means. */
export type McpSelfTestResult = { code: string; message: string; snapshot: SnapshotStatus } & (
  | { success: true; tools: readonly McpTool[] }
  | { success: false; error?: string }
);
