/*
 * Holds the text, the stored history and the tasks added since the window opened, and derives the
 * rows from them at each render. A submitted text leaves the field at once; `follow` then waits
 * for the answer and either adds a session item or puts the text back. Whatever was typed or sent
 * before this hook mounted goes the same way. The history is read at mounting, after a task is
 * added or completed, and repeatedly while a shown row is waiting.
 */
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import type { QuickAddHistory } from '../../bridge/requests';
import { idEquals } from '../../utils/taskIdentity';
import { endFirstKeys, keepText, type Sending, sendTask } from './firstKeys';
import { buildItems, type HistoryItem, type QuickAddRow } from './quickAddRows';

const PLACEHOLDER = '捕捉一个想法 (Enter)';
const ADDED = {
  active: '添加成功！继续捕捉下一个想法...',
  waiting: '暂时存不下，稍后自动添加',
};
const FEEDBACK_MS = 1500;
/** For this time a row shows what was done here. Then it shows what is stored. */
const REFRESH_AFTER_MS = { adding: 200, completing: 500 };
const REFRESH_WAITING_MS = 2000;

const NOTHING: QuickAddHistory = { items: [], recentSearches: [] };

/** The state of the window: one text, which becomes a task or finds earlier ones. */
export function useQuickAdd() {
  const [text, setText] = useState('');
  const [history, setHistory] = useState(NOTHING);
  const [sessionItems, setSessionItems] = useState<readonly HistoryItem[]>([]);
  const [isHistoryVisible, setHistoryVisible] = useState(false);
  const [selected, setActiveIndex] = useState(0);
  const [feedback, setFeedback] = useState<{ text: string } | null>(null);
  const sending = useRef(0);

  const rows = buildItems(text, { historyItems: history.items, sessionItems, isHistoryVisible });
  // The rows can become fewer while `selected` stays. With `selected` at 4 and 3 rows left, the
  // first row is active.
  const activeIndex = selected < rows.length ? selected : 0;

  const refresh = useEffectEvent(() => void refreshHistory());
  const isWaiting = rows.some(({ source }) => source === 'waiting');
  useEffect(() => {
    refresh();
    if (!isWaiting) return;
    const timer = setInterval(() => refresh(), REFRESH_WAITING_MS);
    return () => clearInterval(timer);
  }, [isWaiting]);

  const followFirst = useEffectEvent((first: Sending) => void follow(first));
  // A layout effect, so that the early text is in the field before the first paint. It also ends
  // the early key listener, which would otherwise send a task on Enter as well.
  useLayoutEffect(() => {
    const first = endFirstKeys();
    setText(first.text);
    first.sent.forEach(followFirst);
  }, []);

  useEffect(() => keepText(text), [text]);

  // Each message is a new object, so showing the same text twice still restarts the time.
  useEffect(() => {
    if (!feedback) return;
    const timer = setTimeout(() => setFeedback(null), FEEDBACK_MS);
    return () => clearTimeout(timer);
  }, [feedback]);

  function type(next: string) {
    setText(next);
    setActiveIndex(0);
    setHistoryVisible(false);
  }

  function submitItem(row: QuickAddRow) {
    const added = row.text.trim();
    // The field is empty because its text is being sent. A second press of Enter must not send a row.
    if (!added || (sending.current && !text.trim())) return;
    // Cleared at once, so that the user can go on typing while the main window still loads.
    type('');
    // `text` is still what the field held before it was cleared. If `Buy tea` was picked after
    // typing `tea` and sending fails, `tea` comes back.
    void follow(sendTask(added), text);
  }

  async function follow({ id, text, answer }: Sending, typed = text) {
    // A count and not a flag, as several tasks can be on their way at once.
    sending.current += 1;
    const told = await answer;
    sending.current -= 1;
    // Without a bridge the answer is undefined, and after a rejected call it is null. Both count
    // as failures.
    if (!told?.success) {
      // With a blank behind it, for what is typed next.
      setText((next) => `${typed.trimEnd()} ${next}`);
      return;
    }
    const source = told.isWaiting ? 'waiting' : 'active';
    const updatedAt = new Date().toISOString();
    setSessionItems((items) => [{ id, text, subtasks: [], source, updatedAt }, ...items]);
    setTimeout(() => {
      void refreshHistory();
      setFeedback({ text: ADDED[source] });
    }, REFRESH_AFTER_MS.adding);
  }

  async function completeItem({ id }: HistoryItem) {
    const answer = await getDesktopBridge()?.quickAddComplete?.({ taskId: id });
    if (!answer?.success) return;
    // A task may be in the session list, the history or both, so both are changed and the row
    // looks the same whichever one it is drawn from.
    const complete = <Item extends HistoryItem>(items: readonly Item[]) =>
      items.map((item) =>
        idEquals(item.id, id) ? { ...item, source: 'completed' as const } : item,
      );
    setSessionItems(complete);
    setHistory((known) => ({ ...known, items: complete(known.items) }));
    setFeedback({ text: '已标记完成！' });
    setTimeout(refreshHistory, REFRESH_AFTER_MS.completing);
  }

  async function refreshHistory() {
    const answer = await getDesktopBridge()?.quickAddHistory?.();
    // A failed read keeps the history that is already shown.
    if (answer?.success) setHistory(answer);
  }

  return {
    text,
    type,
    placeholder: feedback?.text ?? PLACEHOLDER,
    recentSearches: text.trim() ? history.recentSearches : [],
    rows,
    activeIndex,
    setActiveIndex,
    isHistoryVisible,
    showHistory: () => setHistoryVisible(true),
    submitItem,
    completeItem,
  };
}
