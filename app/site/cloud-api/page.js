/**
 * Makes the finished page easier to use: tables get a frame of their own, and code blocks a button
 * that copies them. The words are chosen once, from the `lang` that the document has when this
 * runs.
 */
const words =
  document.documentElement.lang === 'zh-CN'
    ? ['复制', '复制代码', '已复制', '复制失败，请手动复制']
    : ['Copy', 'Copy code', 'Copied', 'Copying failed. Copy it by hand.'];

for (const table of document.querySelectorAll('table')) {
  const frame = document.createElement('div');
  frame.className = 'table-scroll';
  frame.tabIndex = 0;
  // The frame must take the table's place first, as the table moves into it afterwards.
  table.replaceWith(frame);
  frame.append(table);
}

for (const code of document.querySelectorAll('pre > code')) {
  const button = document.createElement('button');
  const [label = '', name = '', done = '', failed = ''] = words;
  button.type = 'button';
  button.textContent = label;
  button.setAttribute('aria-label', name);
  button.onclick = async () => {
    button.textContent = (await copy(code)) ? done : failed;
    setTimeout(() => {
      button.textContent = label;
    }, 2000);
  };
  // The button stands inside `pre` but outside `code`, so its label is not copied along.
  code.before(button);
}

/** A page that was opened from a file may have no clipboard, so the browser copies a selection. */
async function copy(/** @type {Element} */ code) {
  try {
    if (navigator.clipboard) {
      await navigator.clipboard.writeText(code.textContent ?? '');
      return true;
    }
    const selection = getSelection();
    selection?.selectAllChildren(code);
    const isCopied = document.execCommand('copy');
    selection?.removeAllRanges();
    return isCopied;
  } catch {
    return false;
  }
}
