/*
 * Builds a fixed, shrunken copy of a row, or a label if there is no row, and puts it on the page.
 * While it exists, text selection is locked and the row can be hidden. The caller passes each
 * position of the finger to `move`, which keeps the copy within its widget or the window. `remove`
 * must follow in the end, as it gives back the selection and the row.
 */
import { copyElement } from './copyElement';
import { lockTouchDragSelection } from './lockTouchDragSelection';

const SCALE = 0.82;
const GAP = 4;
/** The finger holds a high row at most this far from its top, so that it doesn't hide the target below. */
const LOWEST_GRIP = 48;

/** A small copy of a dragged row that follows the finger. */
export function createTouchDragPreview(
  element: HTMLElement | null,
  text = '',
  { hideSource = true } = {},
) {
  const preview = element ? copyElement(element) : createLabel(text);
  const shell = element?.closest('.widget-shell');
  preview.dataset.touchDragPreview = 'true';
  // With the top left corner as both position and origin of the scale, `translate` takes plain
  // window coordinates.
  Object.assign(preview.style, {
    position: 'fixed',
    inset: '0 auto auto 0',
    zIndex: 'var(--layer-drag)',
    margin: '0',
    opacity: '1',
    transform: 'none',
    rotate: 'none',
    scale: `${SCALE}`,
    transformOrigin: '0 0',
    transition: 'none',
    animation: 'none',
    boxShadow: '0 8px 24px rgb(0 0 0 / 18%)',
  });
  if (shell) {
    const { width, height } = shell.getBoundingClientRect();
    // These limits apply before the scale, hence the division: a widget 200 px wide allows 192 /
    // 0.82 ≈ 234 px, which shows as 192.
    Object.assign(preview.style, {
      maxWidth: `${Math.max(0, width - 2 * GAP) / SCALE}px`,
      maxHeight: `${Math.max(0, height - 2 * GAP) / SCALE}px`,
      overflow: 'hidden',
    });
  }
  document.body.append(preview);
  // `offsetWidth` is 0 before the copy is on the page, and it ignores the scale.
  const width = preview.offsetWidth * SCALE;
  const height = preview.offsetHeight * SCALE;

  const unlock = lockTouchDragSelection();
  const show = element && hideSource ? hide(element) : undefined;
  // Makes `remove` harmless when called twice, as the count of locks is shared with other copies.
  let isShown = true;

  return {
    move(x: number, y: number) {
      const { left, top, right, bottom } = shell?.getBoundingClientRect() ?? {
        left: 0,
        top: 0,
        right: window.innerWidth,
        // At the lower edge of the page, the copy may leave the window with the finger.
        bottom: Number.POSITIVE_INFINITY,
      };
      const toLeft = Math.min(x - width / 2, right - width - GAP);
      // A copy 32.8 px high is held in its middle, 16.4 px from the top, but one of 164 px at 48.
      const toTop = Math.min(y - Math.min(height / 2, LOWEST_GRIP), bottom - height - GAP);
      // The upper left limit is applied last, so it wins if the copy is larger than the space.
      preview.style.translate = `${Math.max(left + GAP, toLeft)}px ${Math.max(top + GAP, toTop)}px`;
    },
    remove() {
      if (!isShown) return;
      isShown = false;
      preview.remove();
      unlock();
      show?.();
    },
  };
}

function createLabel(text: string): HTMLElement {
  const label = document.createElement('div');
  label.className = 'ph-no-capture w-60 rounded-note bg-raised px-4 py-3 text-body text-ink';
  label.textContent = text;
  label.inert = true;
  label.ariaHidden = 'true';
  return label;
}

/**
 * Hiding by `visibility` keeps the row's place in the layout, and its former inline value comes
 * back later.
 */
function hide({ style }: HTMLElement): () => void {
  const { visibility } = style;
  style.visibility = 'hidden';
  return () => {
    style.visibility = visibility;
  };
}
