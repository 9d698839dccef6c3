import {
  type KeyboardEvent,
  type PointerEvent,
  type TouchEvent,
  useEffect,
  useRef,
  useState,
} from 'react';
import { usePressToDrag } from '../../hooks/drag/usePressToDrag';
import {
  chooseEnd,
  type DurationDraft,
  formatClock,
  moveChoice,
  parseDurationEditor,
  type RunChoice,
} from './durationEditor';
import { isRunning } from './timerRun';
import type { FocusTimer } from './useFocusTimer';

const HOLD = { delay: 300, slop: 8 };
const PIXELS_PER_MINUTE = 8;

/** Chooses the next run: the user types it in the editor, or holds the time and drags. */
export function useDurationEditor(timer: FocusTimer) {
  const { state, remaining } = timer;
  const [draft, setDraft] = useState<DurationDraft | null>(null);
  const [dragged, setDragged] = useState<RunChoice | null>(null);
  const opened = useRef<DurationDraft>(null);
  const display = useRef<HTMLButtonElement>(null);
  const returnsFocus = useRef(false);
  const press = usePressToDrag();

  const target = state.untilTarget ?? state.session?.deadline ?? null;
  const minutesLeft = Math.max(1, Math.round(remaining / 60));
  const typed = (now: number) => draft && parseDurationEditor(draft, remaining, now);
  const isOpen = draft !== null;
  // Another window has started the run, which can't be changed any more.
  if (isOpen && isRunning(state)) setDraft(null);

  const type = ({ minutes, target }: RunChoice) =>
    setDraft((draft) => {
      if (!draft) return null;
      const end = target === null ? draft.end : formatClock(target);
      return { ...draft, minutes: String(minutes), end };
    });
  const close = () => {
    press.cancel();
    setDraft(null);
  };

  const commit = () => {
    const choice = typed(Date.now());
    if (choice) timer.selectDuration(choice.minutes, choice.target);
    close();
  };

  useEffect(() => {
    if (isOpen || !returnsFocus.current) return;
    returnsFocus.current = false;
    display.current?.focus();
  }, [isOpen]);

  function startDrag() {
    const shown = target ? chooseEnd(target, Date.now()) : { minutes: minutesLeft, target };
    const from = isOpen ? typed(Date.now()) : shown;
    if (!from || isRunning(state)) return null;
    let choice = from;
    let origin: { x: number; y: number } | undefined;
    let axis: 'x' | 'y' | undefined;
    return {
      move(x: number, y: number) {
        origin ??= { x, y };
        const way = { x: x - origin.x, y: origin.y - y };
        const [right, up] = [Math.abs(way.x), Math.abs(way.y)];
        if (!axis && Math.max(right, up) >= 4) axis = right >= up ? 'x' : 'y';
        const steps = Math.round((axis ? way[axis] : 0) / PIXELS_PER_MINUTE);
        choice = steps ? moveChoice(from, steps, Date.now()) : from;
        setDragged(choice);
        type(choice);
      },
      drop() {
        setDragged(null);
        // In the open editor, a dragged length is only filled in, and can still be changed by typing.
        if (isOpen && choice.target === null) return;
        timer.selectDuration(choice.minutes, choice.target);
        timer.changeSettings({ showClock: true });
        close();
      },
      cancel: () => setDragged(null),
    };
  }

  return {
    draft,
    setDraft,
    type,
    display,
    /** The next run as chosen so far. Null while the typed end is not a valid time. */
    choice: isOpen ? typed(timer.now) : dragged,
    dragged: isOpen ? null : dragged,

    open() {
      opened.current = {
        type: target === null ? 'duration' : 'until',
        minutes: String(minutesLeft),
        end: formatClock(target ?? Date.now() + remaining * 1000),
      };
      setDraft(opened.current);
    },
    close,
    /** Closes the editor when the focus leaves. Without a change, a paused run is kept. */
    leave: () => (draft === opened.current ? close() : commit()),
    answerKey(event: KeyboardEvent) {
      if (event.key !== 'Enter' && event.key !== 'Escape') return;
      event.preventDefault();
      returnsFocus.current = true;
      if (event.key === 'Enter') commit();
      else close();
    },
    start() {
      const choice = typed(Date.now());
      if (choice) timer.startChosen(choice.minutes, choice.target);
      close();
    },

    /** Properties for each element that can be held and dragged. */
    drag: {
      onPointerDown(event: PointerEvent) {
        if (event.pointerType === 'touch' || event.button !== 0) return;
        press.pull(event, { ...HOLD, start: startDrag });
      },
      onTouchStart(event: TouchEvent) {
        if (event.touches.length === 1) press.hold(event, { ...HOLD, start: startDrag });
        else press.cancel();
      },
    },
  };
}

export type DurationEditor = ReturnType<typeof useDurationEditor>;
