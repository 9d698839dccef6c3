import { lookAt, press, type Step } from './boardSteps';
import { keepApart, type User, write } from './user';

export const TASK_STEPS: Record<string, Step> = {
  'write a task': (user) => compose(user, 'Capture a thought'),
  'write a step': (user) => compose(user, 'Break it down...'),
  'write into the calendar': (user) => compose(user, 'New event...'),
  async 'open a task'(user) {
    const closed = user.page.getByRole('button', { name: 'Delete', exact: true });
    const tasks = (await lookAt(user)).getByRole('listitem').filter({ has: closed });
    const task = user.pick(await tasks.all());
    if (!task) return false;
    await task.getByRole('button').first().press('Enter');
  },
  async 'edit a task'(user) {
    const edit = (await lookAt(user)).getByRole('button', { name: 'Edit task', exact: true });
    if (!(await edit.count())) return false;
    await edit.first().press('Enter');
    await user.page.getByRole('textbox', { name: 'Edit task' }).press('Control+End');
    user.field = 'task';
    await write(user);
    if (user.pick([true, false])) return;
    await keepApart(user);
    await user.page.keyboard.press('Enter');
  },
};

/** Writes something new, and sends it or leaves it there. */
async function compose(user: User, field: string | RegExp) {
  if (!(await press(user, 'textbox', field))) return false;
  await user.page.keyboard.press('Control+End');
  await write(user);
  if (user.pick([true, true, false])) await user.page.keyboard.press('Enter');
}
