import { followContents } from './followContents';

followContents('-50% 0px -50% 0px', { isSmooth: true });

const MOST_TASKS = 6;
const tasks = document.getElementById('sample-tasks');

document.querySelector<HTMLFormElement>('#sample-form')?.addEventListener('submit', (event) => {
  event.preventDefault();
  const form = event.currentTarget as HTMLFormElement;
  const text = String(new FormData(form).get('task')).trim();
  if (!text || !tasks) return;
  tasks.append(Object.assign(document.createElement('li'), { textContent: text }));
  if (tasks.childElementCount > MOST_TASKS) tasks.firstElementChild?.remove();
  form.reset();
});
