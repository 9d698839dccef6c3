// Runs inline at the head of the widgets' page. Somebody who opens a widget by its shortcut types at
// once, while the module still loads. A field takes these words, and gives them to the module's own
// field as soon as that has the focus.
(() => {
  if (!/[?&]type=(notes|brainDump|board)\b/.test(location.search)) return;
  const field = document.createElement('textarea');
  field.tabIndex = -1;
  field.ariaHidden = 'true';
  field.style.cssText = 'position: fixed; opacity: 0; pointer-events: none';
  // The page has no body yet.
  document.documentElement.append(field);
  field.focus();

  document.addEventListener('focusin', function handOn({ target }) {
    const isField = target instanceof Element && target.matches('textarea, [contenteditable=true]');
    if (!isField || target === field) return;
    document.removeEventListener('focusin', handOn);
    // By then, the module has also placed the caret.
    queueMicrotask(() => {
      if (field.value) document.execCommand('insertText', false, field.value);
      field.remove();
    });
  });
  // A widget that was opened in another way leaves the focus, and with it the keys, to the page.
  const leave = () => field.value || field.remove();
  addEventListener('load', () => setTimeout(leave, 5000));
})();
