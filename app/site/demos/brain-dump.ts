import { parseOr, readText, writeText } from '../../src/storage/storedText';
import { followContents } from './followContents';

followContents('-50% 0px -50% 0px', { isSmooth: true });

const MOST_TASKS = 6;
const DRAFT = 'nefo-brain-dump-input-draft';
/** Closed pages leave unsent texts under such keys, and the next empty field of the real task list takes them over. */
const LEFT = 'nefo-closed-page-sample';

const tasks = document.getElementById('sample-tasks');
const form = document.querySelector<HTMLFormElement>('#sample-form');

const readLeft = () => parseOr<Record<string, string>>(readText(LEFT), {})[DRAFT];

function showTask(text: string) {
  tasks?.append(Object.assign(document.createElement('li'), { textContent: text }));
  if (Number(tasks?.childElementCount) > MOST_TASKS) tasks?.firstElementChild?.remove();
}

function addTask() {
  const text = form && String(new FormData(form).get('task')).trim();
  if (!text) return;
  const left = readLeft();
  writeText(LEFT, JSON.stringify({ [DRAFT]: left ? `${left}\n${text}` : text }));
  showTask(text);
  form.reset();
}

readLeft()?.split('\n').forEach(showTask);
form?.addEventListener('submit', (event) => {
  event.preventDefault();
  addTask();
});
// Whoever opens the real list in mid-sentence finds that there, too.
window.addEventListener('pagehide', addTask);
