/*
 * Draws the home-screen widget for the task list: a header, up to five tasks and a footer. The
 * caller passes a page of tasks, or null, with flags for a stale page and a finished setup, and
 * these choose between task rows, a hint to set up, a connection hint and an empty-list message.
 * The widget's size decides how much each task shows. Nothing is loaded or saved here; the
 * finished widget goes back to the caller.
 */
import { run, type ScriptableSettings } from '../core/run';
import { addLine, addMessage, addWidgetBrandIcon, COLORS, WIDGET_REFRESH_MS } from '../core/widget';
import type { Phone, PhoneStack } from '../phone';
import { labelTime, readDueDay } from './dueDate';
import { getSubtasks, isDone, type Task, type TaskPage } from './task';

declare const ListWidget: Phone['ListWidget'];
declare const URLScheme: Phone['URLScheme'];

type TaskWidget = { stale: boolean; configured: boolean; family?: string | null };

const TAGS: Record<ScriptableSettings['mode'], string> = {
  local: '本地',
  reminders: '提醒事项',
  cloud: 'TAVRIN',
};

export function buildWidget(data: TaskPage | null, { stale, configured, family }: TaskWidget) {
  const { mode = 'cloud' } = run.settings ?? {};
  const isLarge = family === 'large' || family === 'extraLarge';
  const isSmall = family === 'small';
  const widget = new ListWidget();
  widget.url = URLScheme.forRunningScript();
  widget.backgroundColor = COLORS.paper;
  // Modes other than cloud ask for a refresh four times as often. The date is only the earliest
  // moment, as the system picks the actual one.
  const refreshMs = mode === 'cloud' ? WIDGET_REFRESH_MS : WIDGET_REFRESH_MS / 4;
  widget.refreshAfterDate = new Date(Date.now() + refreshMs);

  const header = widget.addStack();
  addWidgetBrandIcon(header);
  addLine(header, 'BrainDump', { size: 13, weight: 'semiboldSystemFont' });
  header.addSpacer();
  if (!isSmall) addLine(header, TAGS[mode], { size: 10, color: COLORS.muted });

  // Without a setup or a page this becomes an empty list, so the loop adds no rows and a message
  // below says why.
  const tasks = (configured && data?.tasks.slice(0, isLarge ? 5 : 3)) || [];
  for (const task of tasks) addTask(task);
  if (!configured) addMessage(widget, '连接你的 BrainDump', '轻点选择使用方式');
  else if (!data) addMessage(widget, '暂时无法连接', '轻点检查连接');
  else if (!tasks.length) addMessage(widget, '暂时没有待办', '轻点记下新想法');

  widget.addSpacer();
  const footer = widget.addStack();
  addLine(footer, `TAVRIN${configured && data ? countTasks(data, tasks.length) : ''}`, SMALL);
  footer.addSpacer();
  if (stale) addLine(footer, '离线缓存', { size: 10, color: COLORS.warning });
  else if (data?.fetchedAt) addLine(footer, labelTime(new Date(data.fetchedAt)), SMALL);
  return widget;

  function addTask(task: Task) {
    const due = readDueDay(task.dueDate);
    const dueColor = due?.isOverdue ? COLORS.warning : COLORS.muted;
    widget.addSpacer(5);
    const row = widget.addStack();
    addLine(row, '○', { size: 13, color: COLORS.accent });
    row.addSpacer(5);
    addLine(row, task.text || '未命名事项', { size: 13 });
    row.addSpacer();
    // A small widget has no detail lines, so a coloured dot stands for overdue or today, and other
    // dates are not shown.
    if (isSmall) {
      if (due?.isOverdue) addLine(row, '•', { size: 13, color: COLORS.warning });
      else if (due?.isToday) addLine(row, '•', { size: 13, color: COLORS.accent });
      return;
    }
    const subtasks = getSubtasks(task);
    // Without sub-tasks this is 0, which the filter below drops. With two of five done and a task
    // due today, the line reads "今天 · 2/5".
    const progress = subtasks.length && `${subtasks.filter(isDone).length}/${subtasks.length}`;
    addDetail(widget, [due?.label, progress].filter(Boolean).join(' · '), dueColor);
    const next = isLarge && subtasks.find((subtask) => !isDone(subtask));
    if (next) addDetail(widget, `↳ ${next.text}`, COLORS.muted);
  }
}

const SMALL = { size: 10, color: COLORS.muted };

/** Adds a line below the task's text, indented by the width of the ring before that text. */
function addDetail(widget: PhoneStack, text: string, color: object) {
  if (!text) return;
  const row = widget.addStack();
  row.addSpacer(18);
  addLine(row, text, { size: 11, color });
}

function countTasks({ tasks, total = tasks.length }: TaskPage, shown: number): string {
  // The total can exceed the loaded page. With a total of 12 and 3 shown, the footer says 9 more;
  // with 3 of 3 shown, it gives the plain total of 3.
  const more = total - shown;
  return more > 0 ? ` · 还有 ${more} 件` : ` · ${total} 件待办`;
}
