import { isTextEntryTarget } from './isTextEntryTarget';

/** Whoever pauses for longer has seen that the field is gone. */
const PAUSE_MS = 2000;

/**
 * A field may go away while somebody writes in it, since an assistant, another window or another
 * device has put its record away. The rest of the words would press shortcuts: "f" starts the timer.
 */
export function keepWordsFromShortcuts(page: Document = document) {
  let isWriting = false;
  let typedAt = 0;

  const leave = () => {
    isWriting = false;
  };
  window.addEventListener('pointerdown', leave, true);
  window.addEventListener(
    'keydown',
    (event) => {
      const { key, target, timeStamp } = event;
      const isInField = isTextEntryTarget(target);
      const isPause = timeStamp - typedAt > PAUSE_MS;
      const isLeft = key === 'Tab' || key === 'Escape' || (isInField && key === 'Enter');
      isWriting = !isLeft && (isInField || (isWriting && !isPause));
      typedAt = timeStamp;
      if (!isWriting || target !== page.body || !isText(event)) return;
      event.preventDefault();
      event.stopImmediatePropagation();
    },
    true,
  );
}

const isText = ({ key, ctrlKey, metaKey }: KeyboardEvent) =>
  !ctrlKey && !metaKey && (key.length === 1 || key === 'Enter');
