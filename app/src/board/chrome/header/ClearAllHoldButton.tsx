/*
 * A button that acts after being held, by mouse, touch or key. A press takes it from idle to
 * holding; an early release leads back, and a full hold to busy, then to success or error. Success
 * closes the menu after a moment, while an error stays until the next press. The phase is kept
 * twice, in a ref for the handlers and in state for rendering, and one timer serves both the hold
 * and the success text.
 */
import { CheckIcon, Trash2Icon } from 'lucide-react';
import { type ComponentProps, type SyntheticEvent, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { menuEntryClass } from '../../../ui/PopoverMenu';

/**
 * May return a promise. Just the value true, direct or resolved, counts as success.
 */
type Clear = () => unknown;
type Phase = 'idle' | 'holding' | 'busy' | 'success' | 'error';

type ClearAllHoldButtonProps = Omit<ComponentProps<'button'>, 'children'> & {
  /**
   * Called when the press begins. Returns the function that clears the cards of that moment, or false
   * if nothing can be cleared.
   */
  onHoldStart?: () => Clear | false;
  /**
   * Used when there is no onHoldStart; it then runs at the end of the hold.
   */
  onClear: Clear;
  onMenuClose: () => void;
};

/**
 * The bar that fills during the hold has the same length in its class, duration-1000. Change both
 * together.
 */
const HOLD_MS = 1000;
const SUCCESS_MS = 800;

/** Clears the board only after it was held for a second, so that no accidental press does. */
export function ClearAllHoldButton({
  onHoldStart,
  onClear,
  onMenuClose,
  className = '',
  ...props
}: ClearAllHoldButtonProps) {
  const { t } = useTranslation();
  const [phase, show] = useState<Phase>('idle');
  // Set by the first early release and not taken back, so the hint stays while the button is
  // mounted.
  const [isTooShort, setTooShort] = useState(false);
  // The next event may come before this change is rendered.
  const current = useRef<Phase>('idle');
  // Holds either the hold's timer or the success timer. They never overlap, since the second
  // starts after the first has fired.
  const timer = useRef(0);

  // All phase changes after mounting go through here, which keeps ref and state equal.
  const enter = (next: Phase) => {
    current.current = next;
    show(next);
  };
  // On removal, the ref goes back to idle, which tells a run still waiting to stop, and the
  // pending timer is dropped.
  useEffect(() => {
    current.current = 'idle';
    return () => {
      current.current = 'idle';
      clearTimeout(timer.current);
    };
  }, []);

  const run = async (clear: Clear | false) => {
    enter('busy');
    // Calling clear inside the promise turns a thrown error into a rejection, so both a throw and
    // a failed promise end as false.
    const isDone = await new Promise((resolve) => resolve(clear ? clear() : false)).catch(
      () => false,
    );
    // The button was removed meanwhile.
    if (current.current !== 'busy') return;
    // A clear that returns nothing also ends here.
    if (isDone !== true) return enter('error');
    enter('success');
    timer.current = window.setTimeout(() => {
      enter('idle');
      onMenuClose();
    }, SUCCESS_MS);
  };
  const press = (event: SyntheticEvent) => {
    event.stopPropagation();
    // Ignores a second press while one is held, running or just done. After an error, a new press
    // is a retry.
    if (current.current !== 'idle' && current.current !== 'error') return;
    // Taken now, not after the hold, so cards added meanwhile are not cleared. A false goes
    // through the hold as well and then shows the error.
    const clear = onHoldStart ? onHoldStart() : onClear;
    enter('holding');
    timer.current = window.setTimeout(run, HOLD_MS, clear);
  };
  const release = (event: SyntheticEvent) => {
    event.stopPropagation();
    // Leaving, blur and mouseup may all follow one press; the first ends the hold and the others
    // do nothing. Once the clearing runs, letting go no longer stops it. A release after 900 ms
    // cancels it with 100 ms to go.
    if (current.current !== 'holding') return;
    clearTimeout(timer.current);
    enter('idle');
    setTooShort(true);
  };
  const byKey =
    (act: (event: SyntheticEvent) => void) => (event: React.KeyboardEvent<HTMLButtonElement>) => {
      if (event.key !== 'Enter' && event.key !== ' ') return;
      event.preventDefault();
      // A held key repeats its keydown. After an error, such a repeat would start the next hold by
      // itself.
      if (!event.repeat) act(event);
    };

  const isHeld = phase === 'holding';
  const isCleared = phase === 'success';
  return (
    <>
      <button
        type="button"
        {...props}
        aria-busy={phase === 'busy'}
        onMouseDown={press}
        onMouseUp={release}
        onMouseLeave={release}
        onTouchStart={press}
        onTouchEnd={release}
        onTouchCancel={release}
        onBlur={release}
        onKeyDown={byKey(press)}
        onKeyUp={byKey(release)}
        onClick={(event) => event.stopPropagation()}
        // A finger that rests on the button would open the browser's own menu.
        onContextMenu={(event) => event.preventDefault()}
        className={`relative touch-none select-none overflow-hidden transition ${menuEntryClass(true)} ${isCleared ? 'bg-success-soft! font-semibold text-success-ink!' : ''} ${isHeld ? 'scale-98' : ''} ${className}`}
      >
        <span
          aria-hidden="true"
          className={`absolute inset-0 origin-left ${isCleared ? 'bg-success/15' : 'bg-danger/20'} ${
            isHeld
              ? 'transition-[scale] duration-1000 ease-linear'
              : `transition-[scale] duration-75 ${phase === 'busy' || isCleared ? '' : 'scale-x-0'}`
          }`}
        />
        {isCleared ? (
          <CheckIcon />
        ) : (
          <Trash2Icon className={isHeld ? 'scale-110 motion-safe:animate-pulse' : ''} />
        )}
        <span className="relative">{t(TEXTS[phase])}</span>
      </button>
      {/* After a mere click or Enter, the button would seem to do nothing. */}
      <p role="status" className="px-2.5 text-hint text-muted not-empty:py-1">
        {isTooShort && t('pasteBoard.actions.holdToClear')}
      </p>
    </>
  );
}

/**
 * The button's text for each phase, so a new phase needs an entry here.
 */
const TEXTS = {
  idle: 'pasteBoard.actions.clearAll',
  holding: 'pasteBoard.actions.releaseToClear',
  busy: 'pasteBoard.clearing',
  success: 'pasteBoard.actions.cleared',
  error: 'pasteBoard.clearFailed',
} as const;
