/*
 * Builds the message that a user pastes into an assistant, so that the assistant adds the
 * application's server to its own configuration. The instructions come from a fixed text in the
 * chosen language, and the server configuration follows them as JSON. `useLocalMcp` calls this on
 * each render with the configuration it has just derived, and copies the result on request.
 */
import type { McpServersConfig } from '../../bridge/mcpServers';
import type { SettingsState } from '../../bridge/requests';

/** A text that the user gives to an assistant, which then sets itself up. */
export function buildAgentMcpCommand(
  config: McpServersConfig,
  language: SettingsState['language'],
): string {
  // Both texts end with a line that announces the configuration, so the blank line and the
  // indented JSON must come directly after them.
  return `${REQUESTS[language]}\n\n${JSON.stringify(config, null, 2)}`;
}

/**
 * The function above reads this object only when it is called, after the module has loaded, so the
 * later declaration does no harm. The name "tavrin" in the texts must stay equal to the key under
 * which `useLocalMcp` lists the server.
 */
const REQUESTS = {
  en: `Please help me set up Tavrin MCP.

I am new to MCP, so please do this step by step:
1. Add the MCP server below to my MCP client configuration.
2. Keep the server name as "tavrin".
3. Treat it as an Tavrin data source (read + write via the Tavrin desktop bridge). Do not grant arbitrary filesystem access.
4. After saving, tell me if I need to restart the client or reconnect MCP.
5. Once connected, test that the server exposes tools such as get_today_context and list_board_items.

TAVRIN MCP usage rules:
- Treat the server named "tavrin" as the TAVRIN data source: read exported snapshots and perform writes through the Tavrin desktop bridge.
- Only read TAVRIN data when my current request explicitly says “use TAVRIN MCP”. Authorization does not carry over to later requests.
- Setup and connection tests alone do not authorize reading personal data. Permission to read does not authorize unsolicited writes; only create, update, or complete items when I request those actions.
- Do not add arbitrary file access tools or permissions, or use general filesystem tools to bypass these rules. Do not use other apps or web search unless I ask.

MCP configuration:`,
  'zh-CN': `请帮我设置 TAVRIN MCP。

我是第一次使用 MCP，请按步骤操作：
1. 把下面这个 MCP server 添加到我的 MCP client 配置中。
2. server 名称保持为 "tavrin"。
3. 把它当作 TAVRIN 数据源（通过 Tavrin 桌面桥接进行读写），不要授予任意文件访问权限。
4. 保存后告诉我是否需要重启客户端或重新连接 MCP。
5. 连接后请测试 server 是否暴露 get_today_context、list_board_items 等工具。

TAVRIN MCP 使用约定：
- 将名为 "tavrin" 的 server 视为 TAVRIN 数据源：读取导出的快照，写入通过 Tavrin 桌面桥接完成。
- 只有当我在当前请求中明确说“使用 TAVRIN MCP”时，才读取 TAVRIN 数据；授权不延续到后续请求。
- 仅配置或测试连接不代表授权读取个人数据。读取授权不代表可以主动写入；只有我要求创建、更新或完成条目时才执行相应操作。
- 不添加任意文件访问工具或权限，不用通用文件工具绕过上述约定。除非我要求，不要使用其他应用或外部搜索。

MCP 配置：`,
};
