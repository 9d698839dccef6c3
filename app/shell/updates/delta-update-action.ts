/*
 * Leads from a request for updates to a restart. A call that the user didn't start only cleans up
 * old repairs. A requested one cleans up, finds the repair that can be undone, checks for an
 * update, asks the user, and then installs or undoes. Two shared promises let overlapping calls
 * join work in progress instead of starting it twice. Quitting comes only after the client has
 * accepted the handoff, so a failure before that leaves the application open with an error box.
 */
import type { Rollback } from './delta-history';
import type { createDeltaUpdater, DeltaUpdate } from './desktop-delta-updater';
import type { ShowMessageBox } from './message-box';

type DeltaUpdateActionDeps = {
  client: ReturnType<typeof createDeltaUpdater>;
  dialog: ShowMessageBox;
  quit: () => void;
  /**
   * Asked at the start of each run, so a change of language shows at the next one.
   */
  locale?: () => string;
  /**
   * Gets 0 when an installation starts, and -1 when there is no progress to show any more.
   */
  progress?: (fraction: number) => void;
};

/**
 * `success: false` without an `error` means that the check failed but the dialog was still shown.
 * With one, something else broke off the run.
 */
type DeltaUpdateResult = { success: boolean; skipped?: true; error?: string };

/** What happens when the user looks for updates. Only one such action runs at a time. */
export function createDeltaUpdateAction({
  client,
  dialog,
  quit,
  locale = () => 'zh',
  progress,
}: DeltaUpdateActionDeps) {
  let running: Promise<DeltaUpdateResult> | null = null;
  let cleaning: Promise<void> | null = null;

  async function checkForUpdates({ userInitiated = false } = {}): Promise<DeltaUpdateResult> {
    if (!userInitiated) {
      await cleanHistory();
      return { success: true, skipped: true };
    }
    // Cleared after a failure too. Otherwise later requests would get the old result instead of a
    // new run.
    running ??= run().finally(() => {
      running = null;
    });
    return running;
  }

  function cleanHistory(): Promise<void> {
    // A failed cleanup ends as a warning, so it never keeps an update from going ahead.
    cleaning ??= client
      .pruneHistory()
      .catch(({ message }: Error) => console.warn('Desktop update cleanup failed', { message }))
      .finally(() => {
        cleaning = null;
      });
    return cleaning;
  }

  async function run(): Promise<DeltaUpdateResult> {
    // `zh-CN` and everything else that starts with `zh` gets Chinese, and all other locales get
    // English.
    const texts = locale().startsWith('zh') ? ZH : EN;
    try {
      // Waits also for a cleanup that an earlier call began, so that no old files are being
      // removed while this run looks for a rollback or prepares an update.
      await cleanHistory();
      const rollback = await client.previous();
      let update: DeltaUpdate | null = null;
      let hasFailed = false;
      try {
        update = await client.check();
      } catch (error) {
        // Without the network, the last repair can still be undone. It may be what keeps the check from working.
        hasFailed = true;
        console.warn('Desktop update check failed', { message: (error as Error).message });
      }
      const choice = await ask(texts, { update, hasFailed, rollback });
      if (choice === 'undo' && rollback) await undo(texts, rollback);
      if (choice === 'update' && update) await install(update);
      // Choosing Later or Done is a success as well; only a failed check makes this false.
      return { success: !hasFailed };
    } catch (error) {
      const { title, failed: message, failedDetail: detail } = texts;
      await dialog({ type: 'error', title, message, detail });
      return { success: false, error: (error as Error).message };
    } finally {
      // If preparing fails, this is what takes the progress away.
      progress?.(-1);
    }
  }

  async function ask(
    texts: Texts,
    found: { update: DeltaUpdate | null; hasFailed: boolean; rollback: Rollback | null },
  ): Promise<'update' | 'undo' | null> {
    const { update, hasFailed, rollback } = found;
    const buttons = update ? [texts.update, texts.later] : [texts.done];
    // The undo button, if there is one, comes last: at 2 after Update and Later, or at 1 after
    // Done. The button before it is the one for cancelling, so dismissing the box never undoes or
    // installs anything.
    const undoButton = buttons.length;
    if (rollback) buttons.push(texts.undo);
    const { response } = await dialog({
      type: 'info',
      title: texts.title,
      ...describe(texts, update, hasFailed),
      buttons,
      defaultId: 0,
      cancelId: undoButton - 1,
    });
    if (response === undoButton) return 'undo';
    // Without an update, 0 is the Done button and must not count as consent.
    return update && response === 0 ? 'update' : null;
  }

  async function undo(texts: Texts, rollback: Rollback) {
    // Cancel is both the default and the answer to dismissal, so undoing takes a deliberate press
    // of the second button.
    const { response } = await dialog({
      type: 'info',
      message: texts.confirmUndo,
      detail: texts.confirmUndoDetail,
      buttons: texts.confirmUndoButtons,
      defaultId: 0,
      cancelId: 0,
    });
    if (response !== 1) return;
    // If the handoff fails, `quit` isn't reached and `run` shows the error.
    await client.handoff(rollback, { rollback: true });
    quit();
  }

  async function install(update: DeltaUpdate) {
    progress?.(0);
    const prepared = await client.prepare(update);
    progress?.(-1);
    await client.handoff(prepared);
    quit();
  }

  return checkForUpdates;
}

function describe(texts: Texts, update: DeltaUpdate | null, hasFailed: boolean) {
  // Goes first because `update` is null after a failed check too, and the user would otherwise
  // read that the application is up to date.
  if (hasFailed) return { message: texts.unknown, detail: texts.unknownDetail };
  if (!update) return { message: texts.current, detail: '' };
  // Counts in decimal megabytes: 1,250,000 bytes become 1.3.
  const size = (update.manifest.compressed.size / 1_000_000).toFixed(1);
  return { message: texts.available, detail: texts.availableDetail(size) };
}

/**
 * The order of `confirmUndoButtons` matters, since `undo` takes index 0 as cancelling and 1 as
 * agreeing.
 */
const EN = {
  title: 'Desktop update',
  available: 'A repair is available',
  availableDetail: (size: string) => `Download ${size} MB and restart.`,
  unknown: 'Could not check for updates',
  unknownDetail: 'The app is unchanged. Retry later; no full installer will be downloaded.',
  current: 'You have the latest repair',
  update: 'Update and restart',
  later: 'Later',
  done: 'Done',
  undo: 'Undo last repair',
  confirmUndo: 'Undo the last repair and restart?',
  confirmUndoDetail: 'Only application files will be restored. Local data is kept.',
  confirmUndoButtons: ['Cancel', 'Undo and restart'],
  failed: 'Update did not finish',
  failedDetail:
    'Your app is unchanged. Check again to retry or resume; no full installer will be downloaded.',
};
/**
 * Taken from the English texts, so the compiler reports a text that is missing from the Chinese
 * ones.
 */
type Texts = typeof EN;

const ZH: Texts = {
  title: '桌面更新',
  available: '有可用修复',
  availableDetail: (size) => `下载 ${size} MB，完成后重新打开应用。`,
  unknown: '暂时无法检查更新',
  unknownDetail: '原程序保持不变。稍后可重试；不会自动下载完整安装包。',
  current: '已是最新修复',
  update: '更新并重启',
  later: '稍后',
  done: '完成',
  undo: '撤回上次修复',
  confirmUndo: '撤回上次修复并重启？',
  confirmUndoDetail: '只恢复程序文件，本地数据保留。',
  confirmUndoButtons: ['取消', '撤回并重启'],
  failed: '更新未完成',
  failedDetail: '原程序保持不变。再次检查更新可重试或续传；不会下载完整安装包。',
};
