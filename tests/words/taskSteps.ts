/*
 * Two tables map the name of an action to the function that carries it out for a simulated user in
 * the browser. Targets are mostly drawn with `user.pick` from what the page shows at that moment,
 * and many steps answer false when theirs is absent. Writing goes through `compose` for new text
 * or `edit` for existing text, and both hand the typing to `write`. Steps that need an open task
 * first call `openAnyTask`, which borrows 'open a task' from the other table.
 */
import type { Locator } from 'playwright';
import { lookAt, press, type Step } from './boardSteps';
import { drag, keepApart, startChange, touch, type User, write } from './user';

/** These work in the task list and in the calendar. */
export const TASK_WRITING_STEPS: Record<string, Step> = {
  'write a task': (user) => compose(user, 'Capture a thought'),
  async 'write a step'(user) {
    await openAnyTask(user);
    return compose(user, 'Break it down...');
  },
  'write into the calendar': (user) => compose(user, 'New event...'),
  'edit a task': (user) => edit(user, 'Edit task'),
  'edit a step': (user) => edit(user, /^Edit task: /),
};

export const TASK_STEPS: Record<string, Step> = {
  async 'open a task'(user) {
    const task = user.pick(await listTasks(user));
    if (!task) return false;
    await task.getByRole('button').first().press('Enter');
    // `openAnyTask` relies on this wait, as its callers look for the buttons of an open task right
    // afterwards.
    await user.page.getByRole('button', { name: 'Edit task', exact: true }).first().waitFor();
  },
  async 'tick a task'(user) {
    const box = user.pick(await (await lookAt(user)).getByRole('checkbox').all());
    if (!box) return false;
    await touch(user, box);
  },
  async 'delete a task'(user) {
    const task = user.pick(await listTasks(user));
    if (!task) return false;
    await task.hover();
    await touch(user, task.getByRole('button', { name: 'Delete', exact: true }));
  },
  'clear completed tasks': (user) => press(user, 'button', 'Clear Completed'),
  async 'drag a task'(user) {
    const places = (await lookAt(user)).getByRole('listitem').or(user.page.getByLabel(DROP_ZONES));
    const [task, place] = [user.pick(await listTasks(user)), user.pick(await places.all())];
    if (!task || !place) return false;
    // Both texts are read before the drag, which may move or redraw the two items.
    user.step += ` (${await task.textContent()} to ${await place.textContent()})`;
    await drag(user, task, place);
  },
  async 'drag a step'(user) {
    const steps = (await lookAt(user)).getByRole('listitem').getByRole('listitem');
    const [step, place] = [user.pick(await steps.all()), user.pick(await listTasks(user))];
    if (!step || !place) return false;
    await drag(user, step, place);
  },
  'choose a zone': (user) => press(user, 'button', /^(Zone \d|All Items),/),
  'focus on one task': (user) => press(user, 'button', /^(Focus on the current|Exit Solo)/),
  async 'take a task back'(user) {
    if (!(await press(user, 'button', 'View Archive'))) return false;
    const archive = user.page.getByRole('region', { name: 'Archived' });
    await archive.getByRole('button', { name: 'Cancelled' }).click();
    const tasks = archive.getByRole('button', { name: 'More' });
    // `count` answers at once, so an archive without cancelled tasks costs no timeout and is still
    // closed below.
    if (await tasks.count()) {
      await tasks.first().click();
      await user.page.getByText('Restore to Active').click();
    }
    await archive.getByRole('button', { name: 'Close' }).click();
  },
  async 'choose a day'(user) {
    // Matches days up to the 19th: ' 7, 2025' and ' 17, 2025' fit, but in ' 27, 2025' the 2 stands
    // where a 1 or the last digit must be.
    const day = user.pick(await user.page.getByRole('button', { name: / 1?\d, 20\d\d$/ }).all());
    if (!day) return false;
    await touch(user, day);
  },
  async 'choose days to see'(user) {
    if (!(await press(user, 'button', /^(Month|Week|\d days?)$/))) return false;
    const panel = user.page.getByRole('dialog', { name: 'Calendar view' });
    await user.pick(await panel.getByRole('button').all())?.click();
    await user.page.keyboard.press('Escape');
  },
};

/** A zone of the task list, or a day of the calendar. */
const DROP_ZONES = /^Zone \d,| 1?\d, 20\d\d$/;

/** Those that are not open, without their steps. */
async function listTasks(user: User): Promise<Locator[]> {
  const has = user.page.getByRole('button', { name: 'Delete', exact: true });
  // Without `exact`, the name also matches 'Edit task: ...', so list items that hold either button
  // drop out.
  const hasNot = user.page.getByRole('button', { name: 'Edit task' });
  return (await lookAt(user)).getByRole('listitem').filter({ has, hasNot }).all();
}

async function openAnyTask(user: User) {
  const isOpen = await (await lookAt(user)).getByRole('button', { name: 'Edit task' }).count();
  if (!isOpen) await TASK_STEPS['open a task']?.(user);
}

async function edit(user: User, name: string | RegExp) {
  await openAnyTask(user);
  // `exact` keeps the string 'Edit task' from matching the buttons of steps. Playwright ignores it
  // for a regular expression.
  const button = (await lookAt(user)).getByRole('button', { name, exact: true });
  if (!(await button.count())) return false;
  await user.pick(await button.all())?.press('Enter');
  await user.page.getByRole('textbox', { name: 'Edit task' }).press('Control+End');
  // Must come before `keepApart`, which returns at once if no field is noted.
  startChange(user, 'task');
  await write(user);
  if (user.pick([true, false])) return;
  // If a window stored this field 400 ms ago, this waits the remaining 600 ms before Enter.
  await keepApart(user);
  await user.page.keyboard.press('Enter');
}

/** Writes something new, and sends it or leaves it there. */
async function compose(user: User, field: string | RegExp) {
  if (!(await press(user, 'textbox', field))) return false;
  await user.page.keyboard.press('Control+End');
  await write(user);
  if (user.pick([true, true, false])) await user.page.keyboard.press('Enter');
}
