/**
 * Keeps the Tab key inside a panel. After its last control the focus would move to the browser's own
 * buttons.
 */
export function keepTabInside(
  event: Pick<KeyboardEvent, 'key' | 'shiftKey' | 'preventDefault'>,
  panel: Element,
) {
  if (event.key !== 'Tab') return;
  const controls = [...panel.querySelectorAll<HTMLElement>(CONTROLS)].filter(
    (control) =>
      !control.closest('[inert]') && control.checkVisibility({ checkVisibilityCSS: true }),
  );
  const [end, start] = event.shiftKey ? [0, -1] : [-1, 0];
  if (document.activeElement !== controls.at(end)) return;
  event.preventDefault();
  controls.at(start)?.focus();
}

const CONTROLS = [
  ':is(button, input, textarea, select):enabled',
  'a[href]',
  '[contenteditable]:not([contenteditable=false])',
  '[tabindex="0"]',
]
  .map((control) => `${control}:not([tabindex="-1"])`)
  .join();
