import type { SettingsState } from '../../bridge/requests';
import { readText } from '../../storage/storedText';
import { LANGUAGE_KEY, normalizeUiLanguage } from '../../utils/language';

type Language = SettingsState['language'];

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
    allowWriteTitle: 'Allow Writes',
    allowWriteDescription:
      'Let AI assistants create, update, and complete tasks via MCP. Read-only when disabled.',
  },
};

export type SettingsCopy = typeof en;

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
    allowWriteTitle: '允许写入',
    allowWriteDescription: '允许 AI 助手通过 MCP 创建、更新和完成任务。关闭后仅可读取数据。',
  },
};

/** The window has its own texts, so that it opens without the dictionaries of the pages. */
const SETTINGS_COPY: Record<Language, SettingsCopy> = { en, 'zh-CN': zhCN };

export const getCopy = (language: Language): SettingsCopy => SETTINGS_COPY[language];

/** Until the shell has said which one, that of the pages or of the browser. */
export function getCurrentLanguage(settingsState?: SettingsState | null): Language {
  const language = settingsState?.language || readText(LANGUAGE_KEY) || navigator.language;
  return normalizeUiLanguage(language) ?? 'zh-CN';
}
