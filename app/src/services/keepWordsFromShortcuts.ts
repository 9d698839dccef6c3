import { isTextEntryTarget } from './isTextEntryTarget';

/** After a pause of this length, the user has seen that the field is gone. */
const PAUSE_MS = 5000;

/**
 * A field can disappear while the user types, when an assistant, another window or another device
 * removes its record. The next keys would then trigger shortcuts, for example "f" the timer.
 */
export function keepWordsFromShortcuts() {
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
      if (!isWriting || target !== document.body || !isText(event)) return;
      event.preventDefault();
      event.stopImmediatePropagation();
    },
    true,
  );
}

const isText = ({ key, ctrlKey, metaKey }: KeyboardEvent) =>
  !ctrlKey && !metaKey && (key.length === 1 || key === 'Enter');
