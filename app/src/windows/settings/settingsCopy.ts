/*
 * Holds the texts of the settings window in English and Chinese, and decides which of the two
 * languages applies. The English object is the model: its type is derived from it, and the Chinese
 * one has to fit that type. `useSettings` first asks for the current language, then fetches the
 * matching texts and hands both to the hooks of the tabs. The texts are constants without state,
 * but the language is worked out anew at every call, because the settings may arrive after the
 * first render.
 */
import type { SettingsState } from '../../bridge/requests';
import { readText } from '../../storage/storedText';
import { LANGUAGE_KEY, normalizeUiLanguage } from '../../utils/language';

/**
 * Taken from the settings of the bridge, so the languages are defined in one place. If one is
 * added there, the table of texts below fails to compile until it has an entry for it.
 */
type Language = SettingsState['language'];

/**
 * A new text starts here, since the type of all translations is derived from this object. Names in
 * double braces are placeholders that the caller fills in: with 12 tools, `testDataSource` in
 * `useLocalMcp` turns `testReady` into "MCP data source is ready: 12 tools." It replaces the first
 * occurrence only, so the placeholder may stand in the text just once. The quoted phrase in
 * `usageLabel` is the one that the setup message of `buildAgentMcpCommand` tells the assistant to
 * wait for, so change them together.
 */
const en = {
  pageTitle: 'Desktop Settings',
  pageSubtitle: 'Keep tray actions, launch behavior, and shortcuts in one place.',
  tabs: { general: 'General', shortcuts: 'Shortcuts', mcp: 'MCP / API' },
  general: {
    launchTitle: 'Launch at Login',
    launchDescription: 'Start Tavrin automatically after you sign in.',
    hiddenTitle: 'Launch Hidden',
    hiddenDescription: 'Start quietly in the background after login.',
    hiddenDisabledDescription: 'Turn on “Launch at Login” before this option can work.',
    trayTitle: 'Minimize Main Window to Tray',
    trayDescription: 'Keep the app in the tray when closing the main window.',
    restoreWindowTitle: 'Restore Main Window Position',
    restoreWindowDescription: 'Reopen the app close to the last size and position you used.',
    restoreWidgetsTitle: 'Restore Widgets',
    restoreWidgetsDescription: 'Bring back the widget layout you were using last time.',
  },
  shortcuts: {
    scopeChipDesktop: 'Global',
    scopeChipApp: 'In-App',
    rowScopeDesktop: 'Apply Globally',
    rowScopeApp: 'In-App Only',
    saving: 'Saving...',
    recording: 'Recording...',
    recordCancelled: 'Recording cancelled.',
    recordHintDesktop: 'Press a new shortcut. Press Esc to cancel.',
    recordHintApp: 'Press a new in-app shortcut. Press Esc to cancel.',
    needsModifier: 'Use at least one modifier key, or an F-key.',
    restoreTitle: 'Restore default',
    noMatch: 'No matching shortcuts',
    failed: 'Update failed.',
  },
  mcp: {
    kicker: 'Local mode',
    connectTitle: 'Connection',
    diagnosticsTitle: 'Diagnostics & Snapshot',
    diagnosticsDescription: 'Check whether the current snapshot and MCP server are usable.',
    usageTitle: 'Reference Prompts',
    jsonSummary: 'View raw mcpServers JSON',
    tavrinTitle: 'Tavrin MCP Data Source',
    tavrinDescription:
      'Let MCP-capable AI assistants read and write your Tavrin data. No arbitrary filesystem access.',
    agentCommandLabel:
      'Recommended: copy this note to an agent that can configure MCP, and it can add Tavrin MCP step by step.',
    copyAgentCommand: 'Copy Agent Setup Command',
    agentCommandReady: 'Agent setup command copied.',
    usageLabel:
      'Say “use TAVRIN MCP” in each request that reads data. Authorization applies only to the current request.',
    copyConfig: 'Copy mcpServers JSON',
    copyReady: 'Config copied.',
    allowWriteTitle: 'Allow Writes',
    allowWriteDescription:
      'Let AI assistants create, update, and complete tasks via MCP. Read-only when disabled.',
    testDataSource: 'Test MCP Data Source',
    testReady: 'MCP data source is ready: {{count}} tools.',
    refreshSnapshot: 'Update Current Snapshot',
    snapshotPath: 'Current snapshot:',
    snapshotReadyTitle: 'Snapshot ready',
    snapshotMissingTitle: 'No usable snapshot yet',
    snapshotReady: 'Current snapshot updated. It overwrites the same file.',
    title: 'External MCP Servers',
    description:
      'Paste standard mcpServers JSON. Tavrin connects to these local MCP servers over stdio in the desktop app.',
    riskDescription:
      'Security note: external MCP servers launch local commands from this config. Only connect servers you trust; the built-in Tavrin MCP does not need to be configured here.',
    connectConfirm: 'External MCP servers launch local commands. Connect "{{name}}"?',
    save: 'Save Config',
    refresh: 'Refresh Status',
    empty: 'No MCP servers configured yet.',
    connected: 'Connected',
    disconnected: 'Disconnected',
    disabled: 'Disabled',
    connect: 'Connect',
    disconnect: 'Disconnect',
    listTools: 'Tools',
    saved: 'MCP config saved.',
    saveFailed: 'Invalid config. Check the JSON and server names.',
    invalidJson: 'Could not parse JSON.',
    refreshed: 'MCP status refreshed.',
    connectFailed: 'Connection failed.',
    toolsEmpty: 'This server has not exposed any tools yet.',
    usageExamples: [
      'Use Tavrin MCP to read my Board and summarize the themes that keep recurring. Do not use other apps or web search.',
      'Use Tavrin MCP to read today and overdue tasks, then choose the 3 tasks I should do first.',
      'Use Tavrin MCP to search for “review” and organize the related tasks and Board items.',
    ],
    cancel: 'Cancel',
  },
};

/**
 * Because the object is not declared `as const`, its texts have the type string rather than their
 * exact wording, which lets a translation differ. The keys remain binding at every depth.
 * `usageExamples` becomes a list of strings of no fixed length, so a language may have more or
 * fewer examples without an error.
 */
export type SettingsCopy = typeof en;

/**
 * The annotation turns a forgotten or a surplus key into a type error. It can't see inside the
 * texts: `{{count}}` and `{{name}}` must be kept letter by letter in a translation, or the value
 * has no place to go and the user sees a sentence without it.
 */
const zhCN: SettingsCopy = {
  pageTitle: '桌面设置',
  pageSubtitle: '把托盘、启动行为和快捷键都收在一个地方，方便随时调整。',
  tabs: { general: '通用', shortcuts: '快捷键', mcp: 'MCP / API' },
  general: {
    launchTitle: '开机自启动',
    launchDescription: '登录系统后自动启动 Tavrin，减少手动打开的步骤。',
    hiddenTitle: '登录后隐藏启动',
    hiddenDescription: '系统登录后先静默驻留，不主动打断你当前的工作流。',
    hiddenDisabledDescription: '需要先开启“开机自启动”，这个选项才会生效。',
    trayTitle: '关闭主窗口时最小化到托盘',
    trayDescription: '点关闭时保留桌面驻留，方便继续从托盘和快捷键进入。',
    restoreWindowTitle: '恢复主窗口位置',
    restoreWindowDescription: '重新打开应用时，尽量回到你上次停留的位置和尺寸。',
    restoreWidgetsTitle: '恢复上次小组件',
    restoreWidgetsDescription: '开机或重新启动后，自动恢复上次使用过的小组件布局。',
  },
  shortcuts: {
    scopeChipDesktop: '全局',
    scopeChipApp: '应用内',
    rowScopeDesktop: '应用于全局',
    rowScopeApp: '仅应用内',
    saving: '正在更新...',
    recording: '按键中...',
    recordCancelled: '已取消录制。',
    recordHintDesktop: '按下新的组合键，按 Esc 可以取消。',
    recordHintApp: '按下新的应用内快捷键，按 Esc 可以取消。',
    needsModifier: '请至少带一个修饰键，或者使用 F 键。',
    restoreTitle: '恢复默认',
    noMatch: '没有匹配的快捷键',
    failed: '更新失败。',
  },
  mcp: {
    kicker: '本地模式',
    connectTitle: '连接方式',
    diagnosticsTitle: '诊断与快照',
    diagnosticsDescription: '检查当前快照和 MCP server 是否可用。',
    usageTitle: '参考用法',
    jsonSummary: '查看原始 mcpServers JSON',
    tavrinTitle: 'TAVRIN MCP 数据源',
    tavrinDescription: '让支持 MCP 的 AI 助手读写你的 TAVRIN 数据，不会获得任意文件权限。',
    agentCommandLabel: '推荐：复制这段话发给支持配置 MCP 的 Agent，它会按步骤帮你添加 TAVRIN MCP。',
    copyAgentCommand: '复制给 Agent 的配置命令',
    agentCommandReady: '给 Agent 的配置命令已复制。',
    usageLabel: '每次读取数据时，请明确说“使用 TAVRIN MCP”；授权仅限当前请求。',
    copyConfig: '复制 mcpServers JSON',
    copyReady: '配置已复制。',
    allowWriteTitle: '允许写入',
    allowWriteDescription: '允许 AI 助手通过 MCP 创建、更新和完成任务。关闭后仅可读取数据。',
    testDataSource: '测试 MCP 数据源',
    testReady: 'MCP 数据源可用：{{count}} 个工具。',
    refreshSnapshot: '更新当前快照',
    snapshotPath: '当前快照：',
    snapshotReadyTitle: '快照已就绪',
    snapshotMissingTitle: '还没有可用快照',
    snapshotReady: '当前快照已更新，会覆盖同一个文件。',
    title: '外部 MCP 服务器',
    description: '粘贴标准 mcpServers JSON。Tavrin 会在桌面端通过 stdio 连接这些本地 MCP server。',
    riskDescription:
      '安全提示：外部 MCP server 会按配置启动本机命令。只连接你信任的 server；内置 TAVRIN MCP 不需要在这里配置。',
    connectConfirm: '外部 MCP server 会启动本机命令。确认连接 “{{name}}” 吗？',
    save: '保存配置',
    refresh: '刷新状态',
    empty: '还没有配置 MCP server。',
    connected: '已连接',
    disconnected: '未连接',
    disabled: '已禁用',
    connect: '连接',
    disconnect: '断开',
    listTools: '工具',
    saved: 'MCP 配置已保存。',
    saveFailed: '配置格式不对，检查 JSON 和 server 名称。',
    invalidJson: 'JSON 解析失败。',
    refreshed: 'MCP 状态已刷新。',
    connectFailed: '连接失败。',
    toolsEmpty: '这个 server 暂时没有暴露工具。',
    usageExamples: [
      '使用 TAVRIN MCP，读取我的 Board，帮我提炼最近反复出现的主题。不要使用其他应用或外部搜索。',
      '使用 TAVRIN MCP，读取今天和逾期任务，帮我选出最该先做的 3 件事。',
      '使用 TAVRIN MCP，搜索“复盘”，整理相关任务和 Board 内容。',
    ],
    cancel: '取消',
  },
};

/** The window has its own texts, so that it opens without the dictionaries of the pages. */
const SETTINGS_COPY: Record<Language, SettingsCopy> = { en, 'zh-CN': zhCN };

/**
 * Returns the same object for the same language each time, so the result can be compared by
 * identity between renders. Nobody may change it, as all callers share it.
 */
export const getCopy = (language: Language): SettingsCopy => SETTINGS_COPY[language];

/** Until the shell has said which one, that of the pages or of the browser. */
export function getCurrentLanguage(settingsState?: SettingsState | null): Language {
  // The order is the priority: the confirmed settings win over the stored choice, and that one
  // over the browser. `||` instead of `??` makes an empty text count as no answer too. With no
  // settings and nothing stored, a browser that reports "en-GB" passes "en-GB" on to the next
  // line.
  const language = settingsState?.language || readText(LANGUAGE_KEY) || navigator.language;
  // Only the first value found above is normalized; the later sources are not tried if it turns
  // out to be unknown. Chinese is the last resort, so the result is always a key of the table of
  // texts and `getCopy` finds an entry.
  return normalizeUiLanguage(language) ?? 'zh-CN';
}
