import { getDesktopBridge } from '../../bridge/pageHost';

const listeners = new AbortController();
const sent: Sending[] = [];
let field: HTMLInputElement | null = null;

/** A task that was sent to the main window, and the answer that is to come. */
export type Sending = ReturnType<typeof sendTask>;

/**
 * The page's file holds the field already. This lets it be used while all other code still loads, and
 * so must need hardly any code itself.
 */
export function hearFirstKeys() {
  const told = new URLSearchParams(window.location.search);
  document.documentElement.classList.toggle('dark', told.get('theme') === 'dark');
  const input = document.getElementById('task-input') as HTMLInputElement;
  // What was typed when the window last closed because the user turned to another one.
  input.value = told.get('text') ?? '';
  input.focus();
  field = input;

  const { signal } = listeners;
  input.addEventListener('input', () => keepText(input.value), { signal });
  const hear = ({ key }: KeyboardEvent) => {
    if (key === 'Escape') closeWindow();
    const text = input.value.trim();
    if (key !== 'Enter' || !text) return;
    sent.push(sendTask(text));
    input.value = '';
    keepText('');
  };
  window.addEventListener('keydown', hear, { signal });
}

/** Leaves the keys to the page's other code, and answers what they have done until now. */
export function endFirstKeys() {
  listeners.abort();
  return { text: field?.value ?? '', sent: sent.splice(0) };
}

export function sendTask(text: string) {
  const id = Date.now();
  const answer = getDesktopBridge()?.quickAddSubmit?.({ text, taskId: id });
  return { id, text, answer: answer?.catch(() => null) };
}

/** Lets the window open with this text again if the user turns to another window. */
export function keepText(text: string) {
  void getDesktopBridge()?.quickAddKeepText?.({ text });
}

export function closeWindow() {
  const cancel = getDesktopBridge()?.quickAddCancel;
  if (cancel) void cancel();
  else window.close();
}
