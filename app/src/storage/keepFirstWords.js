// Runs inline at the head of the pages. Somebody who opens the task list's page or a widget by its shortcut, or
// reloads a page in mid-sentence, types on at once, while the module still loads. A field takes these words until
// `returnToField` gives them to the module's own one.
(() => {
  /** Where the caret was before the reload, until it is back there. */
  const readNote = () => {
    try {
      return JSON.parse(sessionStorage.getItem('nefo-caret') ?? 'null');
    } catch {
      return null;
    }
  };
  const DRAFT = 'nefo-brain-dump-input-draft';
  /** @param {string | null} text */
  const storeDraft = (text) =>
    text ? sessionStorage.setItem(DRAFT, text) : sessionStorage.removeItem(DRAFT);
  const note = readNote();
  if (note?.words) storeDraft(note.draft);
  const opensWithCaret = /^\/brain-dump$|[?&]type=(notes|brainDump|board)\b/;
  if (!note && !opensWithCaret.test(location.pathname + location.search)) return;
  const field = document.createElement('textarea');
  field.id = 'first-words';
  field.tabIndex = -1;
  field.ariaLabel = note?.label;
  field.ariaHidden = note ? null : 'true';
  field.value = note?.words ?? '';
  field.className = 'card fixed bottom-4 left-4 z-(--layer-menu)';
  field.style.cssText = 'position: fixed; opacity: 0; pointer-events: none';
  for (const type of ['compositionstart', 'compositionend']) {
    const isComposing = type === 'compositionstart';
    field.addEventListener(type, () => Object.assign(field, { isComposing }));
  }
  // The page has no body yet.
  document.documentElement.append(field);
  field.focus();

  // The page may be reloaded again before the caret is back. If it is closed, or has no field for the words, another one
  // offers them as a new thought.
  addEventListener('pagehide', () => {
    const note = readNote();
    const words = field.value;
    if (!field.isConnected) return;
    const draft = sessionStorage.getItem(DRAFT);
    if (note) sessionStorage.setItem('nefo-caret', JSON.stringify({ ...note, words, draft }));
    if (words) storeDraft(draft ? `${draft} ${words}` : words);
  });
  // A widget that was opened in another way leaves the focus, and with it the keys, to the page.
  const leave = () => field.value || readNote() || field.remove();
  addEventListener('load', () => setTimeout(leave, 5000));
})();
