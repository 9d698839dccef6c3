import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { installInputModalityTracking } from '../../hooks/installInputModalityTracking';
import type { Task, TaskListKey } from '../../records/task/task';
import { readText, writeText } from '../../storage/storedText';
import { useTaskList } from '../useTaskList';
import BrainDump from './BrainDump';
import type { BrainDumpProps } from './brainDumpProps';
import { OpenTask } from './rows/TaskRow';

const playSound = Object.assign(() => undefined, { stopAll() {} });

/** The task list as every page hosts it: over the stored lists. */
function Host(props: Partial<BrainDumpProps>) {
  const [tasks, setTasks] = useTaskList('nefo-tasks');
  const [archivedTasks, setArchivedTasks] = useTaskList('nefo-archived-tasks');
  const [cancelledTasks, setCancelledTasks] = useTaskList('nefo-cancelled-tasks');
  return (
    <div className="h-150">
      <BrainDump
        {...{ tasks, setTasks, archivedTasks, setArchivedTasks, cancelledTasks, setCancelledTasks }}
        playSound={playSound}
        {...props}
      />
    </div>
  );
}

const store = (tasks: Partial<Task>[], key: TaskListKey = 'nefo-tasks') =>
  writeText(
    key,
    JSON.stringify(tasks.map((task, id) => ({ id: id + 1, text: `Task ${id + 1}`, ...task }))),
  );
const stored = (key: TaskListKey = 'nefo-tasks'): Task[] => JSON.parse(readText(key) ?? '[]');
const composer = () => page.getByRole('textbox', { name: 'Capture a thought' });
const note = (name: string) => page.getByRole('button', { name, exact: true });

beforeEach(async () => {
  history.replaceState(null, '', '/');
  await OpenTask.preload();
  return installInputModalityTracking();
});

test('a head full of thoughts becomes notes, and one of them is worked out with the keyboard alone', async () => {
  await render(<Host />);
  await composer().fill('给房东打电话 @明天\nPlan the trip\n  - Tickets');
  await userEvent.keyboard('{Enter}');
  await expect.element(note('Plan the trip')).toBeInTheDocument();
  expect(stored().map(({ text, dueDate, partition }) => [text, dueDate, partition])).toEqual([
    ['给房东打电话', '2026-09-19', 'all'],
    ['Plan the trip', null, 'all'],
  ]);
  await expect.element(composer()).toHaveFocus();

  (note('给房东打电话').element() as HTMLElement).focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(note('Edit task')).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await userEvent.keyboard('{Home}Bald ');
  await userEvent.keyboard('{Enter}');
  await expect.element(note('Edit task')).toHaveFocus();
  expect(stored()[0]).toMatchObject({ text: 'Bald 给房东打电话', dueDate: '2026-09-19' });

  const step = page.getByRole('textbox', { name: 'Break it down...' });
  await step.fill('Find the number @today');
  await userEvent.keyboard('{Enter}');
  await expect.element(step).toHaveTextContent('');
  expect(stored()[0]?.subtasks).toMatchObject([{ text: 'Find the number', dueDate: '2026-09-18' }]);

  await userEvent.keyboard('{Escape}');
  await expect.element(note('Bald 给房东打电话')).toBeInTheDocument();
});
