/** Whether keys pressed in this element are text and not shortcuts. */
export function isTextEntryTarget(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest(TEXT_ENTRY) !== null;
}

const OTHER_INPUTS =
  'checkbox, radio, button, submit, reset, range, color, file, image, hidden'.replace(
    /\w+/g,
    '[type=$&]',
  );
const TEXT_ENTRY = `[contenteditable]:not([contenteditable=false]), textarea, select, input:not(${OTHER_INPUTS})`;
