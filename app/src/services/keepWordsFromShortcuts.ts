import { isTextEntryTarget } from './isTextEntryTarget';

/** After a pause of this length, the user has seen that the field is gone. */
const PAUSE_MS = 5000;

/** A space that follows a letter within this time stands between two words. */
const SPACE_MS = 1000;

/**
 * A field can disappear while the user types, when an assistant, another window or another device
 * removes its record. The next keys would then trigger shortcuts, for example "f" the timer.
 *
 * After Enter has closed a field, shortcuts work at once. But if the user goes on typing, a space
 * must not press the button that has the focus: it often opens the field again, with its text
 * selected, and the next word would replace what was just saved.
 */
export function keepWordsFromShortcuts() {
  let isWriting = false;
  let typedAt = 0;
  let letterAt = Number.NEGATIVE_INFINITY;

  const leave = ({ target }: Event) => {
    // Whoever makes a module larger in mid-sentence goes on writing, although the field may not be open in
    // the other view.
    if ((target as Element).closest(TITLE)) return;
    isWriting = false;
    letterAt = Number.NEGATIVE_INFINITY;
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
      const isBetweenWords = key === ' ' && timeStamp - letterAt < SPACE_MS;
      const isLetter = isText(event) && /^\S$/.test(key);
      letterAt = isLetter || isBetweenWords ? timeStamp : Number.NEGATIVE_INFINITY;

      const hasLostField =
        isWriting && (target as Element).matches(`body, ${TITLE}`) && isText(event);
      if (isInField || !(hasLostField || isBetweenWords)) return;
      event.preventDefault();
      event.stopImmediatePropagation();
    },
    true,
  );
}

const TITLE = '.module-title-toggle';

const isText = ({ key, ctrlKey, metaKey }: KeyboardEvent) =>
  !ctrlKey && !metaKey && (key.length === 1 || key === 'Enter');
