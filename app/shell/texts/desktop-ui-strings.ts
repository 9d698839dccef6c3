/**
 * Holds the shell's texts in English and Chinese, in one object whose keys are the names of the
 * locales. `en` comes first because its inferred type is the pattern that the Chinese dictionary
 * must match. `DesktopLocale` is in turn taken from the keys of the exported object, and
 * `getDesktopUiStrings` picks a dictionary by the normalized locale. Names in double braces are
 * placeholders for `interpolateDesktopMessage`, which leaves those without a value as they stand.
 * So if one is renamed here but not in the values passed in, the user sees the raw braces.
 */
const en = {
  messages: {
    shortcutMissing: 'Shortcut not found.',
    shortcutTaken: 'This shortcut is already assigned to "{{title}}".',
    shortcutUnavailable:
      'This shortcut is unavailable right now. Another app or the system may already be using it.',
    shortcutsTakenTitle: 'Some shortcuts belong to another app',
    shortcutsTaken: '{{keys}} can’t be used right now. You can choose other keys in the settings.',
    shortcutUnchanged: 'Shortcut unchanged.',
    shortcutUpdated: 'Shortcut updated and applied immediately.',
    shortcutNone: 'None',
  },
  shortcuts: {
    mainWindowShortcut: {
      title: 'Open Main Window',
      description: 'Show and focus the Tavrin main window.',
    },
    quickAddShortcut: {
      title: 'Quick Add Task',
      description: 'Open the quick capture window and jot down a task instantly.',
    },
    quickCaptureShortcut: {
      title: 'Brain Dump',
      description: 'Open or focus Brain Dump and place the cursor in the input field.',
    },
    focusTimerShortcut: {
      title: 'Focus Timer',
      description: 'Open the Focus Timer widget, or hide it again if it is already visible.',
    },
    boardShortcut: {
      title: 'Board',
      description: 'Open Board and place the cursor in the input field.',
    },
    notesShortcut: {
      title: 'Desktop Notes',
      description: 'Open or hide your desktop notes.',
    },
    calendarShortcut: {
      title: 'Calendar',
      description: "Open or focus Calendar and view the full month plus today's details.",
    },
  },
  appShortcuts: {
    focusBrainDump: {
      title: 'Brain Dump',
      description: 'Place the cursor in the Brain Dump input.',
    },
    toggleSoloMode: {
      title: 'Toggle Solo Mode',
      description: 'Toggle solo mode inside Brain Dump.',
    },
    focusPasteBoard: { title: 'Board', description: 'Place the cursor in the Board input.' },
    searchPasteBoard: { title: 'Search Board', description: 'Open search inside Board.' },
    toggleFocusTimer: {
      title: 'Focus Timer',
      description: 'Toggle the current Focus Timer state.',
    },
    prevBoardTab: {
      title: 'Previous Board Tab',
      description: 'Switch to the previous Board tab.',
    },
    nextBoardTab: { title: 'Next Board Tab', description: 'Switch to the next Board tab.' },
  },
  tray: {
    widgetsAlwaysOnTop: 'Keep Widgets on Top',
    settings: 'Settings…',
    checkForUpdates: 'Check for Updates…',
    closeAllWidgets: 'Close All Widgets',
    openWidgets: 'Open Widgets',
    quit: 'Quit',
  },
  updates: {
    checking: 'Checking for updates…',
    unavailableTitle: 'You are up to date',
    unavailableMessage: 'You are currently running {{version}}.',
    availableTitle: 'Update found',
    availableMessage:
      'Tavrin {{version}} is downloading in the background. We will prompt you when it is ready to install.',
    downloadedTitle: 'Update ready to install',
    downloadedMessage:
      'Tavrin {{version}} has finished downloading. Installing now will restart the app.',
    downloadedButtons: ['Later', 'Install Now'],
    notSupportedTitle: 'Auto-update is unavailable here',
    notSupportedMessage: 'Auto-update is only available in packaged desktop builds.',
    errorTitle: 'Update check failed',
    errorMessage: 'We could not complete the update check this time. Please try again in a bit.',
  },
  widgets: {
    focus: 'Tavrin · Focus Timer',
    brainDump: 'Tavrin · Brain Dump',
    calendar: 'Tavrin · Calendar',
    board: 'Tavrin · Board',
    notes: 'Tavrin · Desktop Notes',
  },
};

/**
 * A new text goes into `en` first; the compiler then refuses `zhCN` until it has the same key, and
 * it also refuses a key that only `zhCN` has. Since `en` isn't declared `as const`, its texts
 * count as plain `string`, which is what lets a translation differ. For the same reason the type
 * checks neither wording nor placeholders. `downloadedButtons` becomes `string[]`, so a list with
 * one or three buttons would compile as well, and their number and order must be kept by hand.
 */
export type DesktopUiStrings = typeof en;

/**
 * Placeholders keep their English names, because values are matched by key: with `title` set to
 * `Board`, `shortcutTaken` shows “Board” in its Chinese quotes, while a translated placeholder
 * name would stay in the text unfilled. The two buttons keep the order of `en`, later before
 * install, so that a position means the same in both languages. These texts also serve users whose
 * language isn't recognized, since `normalizeDesktopLocale` falls back to `zh-CN` when
 * `normalizeUiLanguage` finds no match.
 */
const zhCN: DesktopUiStrings = {
  messages: {
    shortcutMissing: '未找到要更新的快捷键。',
    shortcutTaken: '这个快捷键已经分配给“{{title}}”了。',
    shortcutUnavailable: '这个快捷键当前不可用，可能已经被系统或其他应用占用。',
    shortcutsTakenTitle: '有快捷键被其他应用占用',
    shortcutsTaken: '{{keys}} 目前无法使用，可以在设置里换成别的按键。',
    shortcutUnchanged: '快捷键没有变化。',
    shortcutUpdated: '快捷键已更新并立即生效。',
    shortcutNone: '无',
  },
  shortcuts: {
    mainWindowShortcut: { title: '打开主界面', description: '显示并聚焦 Tavrin 主窗口。' },
    quickAddShortcut: {
      title: '快速新增任务',
      description: '直接弹出快记窗，立刻记下一条任务。',
    },
    quickCaptureShortcut: {
      title: 'Brain Dump',
      description: '打开或聚焦 Brain Dump，并把光标放到输入框。',
    },
    focusTimerShortcut: {
      title: '专注时钟',
      description: '打开专注时钟小组件；如果已经展开，再按一次就收起。',
    },
    boardShortcut: { title: 'Board', description: '打开 Board，并把光标放到输入框。' },
    notesShortcut: { title: '桌面便签', description: '打开或收起桌面便签。' },
    calendarShortcut: {
      title: '日历',
      description: '打开或聚焦 Calendar，并查看整月视图和当天详情。',
    },
  },
  appShortcuts: {
    focusBrainDump: { title: 'Brain Dump', description: '把光标放到 Brain Dump 输入框。' },
    toggleSoloMode: {
      title: '切换聚焦模式',
      description: '在 Brain Dump 中开启或退出聚焦模式，仅显示当前任务。',
    },
    focusPasteBoard: { title: 'Board', description: '把光标放到 Board 输入框。' },
    searchPasteBoard: { title: '搜索 Board', description: '在 Board 中打开搜索。' },
    toggleFocusTimer: { title: '专注时钟', description: '切换 Focus Timer 当前状态。' },
    prevBoardTab: {
      title: '上一个 Board 标签',
      description: '切换到上一个 Board 标签页。',
    },
    nextBoardTab: {
      title: '下一个 Board 标签',
      description: '切换到下一个 Board 标签页。',
    },
  },
  tray: {
    widgetsAlwaysOnTop: '小组件默认置顶',
    settings: '设置…',
    checkForUpdates: '检查更新…',
    closeAllWidgets: '关闭全部小组件',
    openWidgets: '已打开的小组件',
    quit: '退出',
  },
  updates: {
    checking: '正在检查更新…',
    unavailableTitle: '你已经是最新版本',
    unavailableMessage: '当前安装的是 {{version}}。',
    availableTitle: '发现新版本',
    availableMessage: 'Tavrin {{version}} 正在后台下载，下载完成后会提醒你安装。',
    downloadedTitle: '更新已准备好',
    downloadedMessage: 'Tavrin {{version}} 已下载完成。现在安装会自动重启应用。',
    downloadedButtons: ['稍后', '立即安装'],
    notSupportedTitle: '当前构建不支持自动更新',
    notSupportedMessage: '自动更新仅在打包后的正式桌面版本中可用。',
    errorTitle: '检查更新失败',
    errorMessage: '这次没有成功检查更新，请稍后再试。',
  },
  widgets: {
    focus: 'Tavrin · 专注时钟',
    brainDump: 'Tavrin · Brain Dump',
    calendar: 'Tavrin · 日历',
    board: 'Tavrin · Board',
    notes: 'Tavrin · 桌面便签',
  },
};

/** The texts that the shell itself shows. The pages have their own dictionaries. */
export const DESKTOP_UI_STRINGS = { en, 'zh-CN': zhCN };
