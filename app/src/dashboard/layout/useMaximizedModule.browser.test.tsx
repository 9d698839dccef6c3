/*
 * Checks in a real browser that a text being written survives when its module is enlarged and then
 * shrunk again. `Dashboard` renders one module in a card and, through `MaximizedModule`, a second
 * instance of it over the window. The cases cover the title of a task and that of a subtask, in
 * both the brain dump and the calendar.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { StoredBrainDump } from '../../../../tests/page/StoredBrainDump';
import type { ModuleId } from '../../records/layout/layoutItems';
import { OpenTask } from '../../tasks/braindump/rows/TaskRow';
import CalendarModule from '../../tasks/calendar/CalendarModule';
import { useTaskActions } from '../../tasks/useTaskActions';
import { useTaskList } from '../../tasks/useTaskList';
import { MaximizedModule } from './MaximizedModule';
import { useMaximizedModule } from './useMaximizedModule';

type ModuleProps = { isMaximized: boolean; toggleMaximize: () => void };

function Calendar(props: ModuleProps) {
  const [tasks, setTasks] = useTaskList('nefo-tasks');
  const [archivedTasks, setArchivedTasks] = useTaskList('nefo-archived-tasks');
  const [cancelledTasks, setCancelledTasks] = useTaskList('nefo-cancelled-tasks');
  const lists = { tasks, archivedTasks, cancelledTasks };
  const setters = { setTasks, setArchivedTasks, setCancelledTasks };
  const { updateTask } = useTaskActions({ ...lists, ...setters, playSound: () => {} });
  return <CalendarModule {...lists} onUpdateTask={updateTask} {...props} />;
}

/**
 * The keys are also the values of `data-dashboard-card`, by which `useMaximizedModule` finds the
 * card.
 */
const MODULES = { brainDump: StoredBrainDump, calendar: Calendar };

function Dashboard({ id }: { id: keyof typeof MODULES }) {
  const { maximizedId, windowRef, toggleModuleMaximize } = useMaximizedModule();
  const Module = MODULES[id];
  // The id can be ignored, as this page has just one module.
  const renderModule = (_id: ModuleId, isMaximized = false) => (
    <Module isMaximized={isMaximized} toggleMaximize={() => toggleModuleMaximize(id)} />
  );
  return (
    <main>
      <div data-dashboard-card={id}>{renderModule(id)}</div>
      <MaximizedModule {...{ maximizedId, windowRef, renderModule }} />
    </main>
  );
}

/**
 * While the module is enlarged, its title exists twice. The last one belongs to the instance
 * rendered after the card.
 */
const title = () => page.getByRole('heading', { level: 2 }).getByRole('button').last();

test.each<[keyof typeof MODULES, string, string]>([
  ['brainDump', 'Edit task', 'Trip'],
  ['brainDump', 'Edit task: Tickets', 'Tickets'],
  ['calendar', 'Edit task', 'Trip'],
  ['calendar', 'Edit task: Tickets', 'Tickets'],
])(
  'whoever enlarges the %s while writing in "%s" goes on there, and in the card',
  async (id, editor, text) => {
    await OpenTask.preload();
    const subtasks = [
      { id: 3, text: 'Visa' },
      { id: 4, text: 'Tickets' },
    ];
    const tasks = [
      { id: 1, text: 'Tea' },
      { id: 2, text: 'Trip', subtasks },
    ];
    const due = tasks.map((task) => ({ ...task, dueDate: '2026-09-18' }));
    // Stored before rendering, so that the module starts with these tasks.
    localStorage.setItem('nefo-tasks', JSON.stringify(due));
    await render(<Dashboard id={id} />);
    await page.getByText('Trip').last().click();
    const button = page.getByRole('button', { name: editor }).first();
    await expect.element(button).toBeInTheDocument();
    (button.element() as HTMLElement).click();
    // Selecting everything and pressing the right arrow puts the caret at the end, so the next
    // keys append to the text.
    await userEvent.keyboard('{Control>}a{/Control}{ArrowRight}');
    await userEvent.keyboard(' by ');
    await title().click();
    // Typed without clicking into a field first, so it arrives only if the enlarged instance has
    // taken over the focus and the caret.
    await userEvent.keyboard('train');
    // The second click on the title returns to the card, where writing goes on in the same way.
    await title().click();
    expect(document.activeElement).toHaveTextContent(/by train$/);
    await userEvent.keyboard(' soon{Enter}');
    // The quotes make sure that the whole text was stored as one string, for example "Trip by
    // train soon", with no part lost or doubled.
    expect(localStorage.getItem('nefo-tasks')).toContain(`"${text} by train soon"`);
  },
);
