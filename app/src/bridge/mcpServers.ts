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
