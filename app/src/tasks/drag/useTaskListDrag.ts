import {
  type DragEvent,
  type PointerEvent,
  type RefObject,
  type TouchEvent,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { createTouchDragPreview } from '../../hooks/drag/createTouchDragPreview';
import { createTouchDragSession, TASK_DROP_TARGETS } from '../../hooks/drag/createTouchDragSession';
import { followNativeDrag } from '../../hooks/drag/followNativeDrag';
import { setTaskDragData } from '../../hooks/drag/taskDragData';
import { type Drag, usePressToDrag } from '../../hooks/drag/usePressToDrag';
import { getTaskLabel } from '../../records/reference/getTaskLabel';
import { createSchedulePayload } from '../../records/task/taskDragPayload';
import { scrollListAtEdge } from './scrollListAtEdge';
import {
  AT_REST,
  beginDrag,
  dropGrabbed,
  type Grabbed,
  grabAt,
  passOver,
  type ShownTaskList,
  type TaskListDrag,
} from './taskListDrag';

type TaskListDragOptions = ShownTaskList & {
  isSoloMode: boolean;
  /** In a widget, the mouse drags in the same way as a finger. */
  isWidgetMode?: boolean;
  /** A press that began before this hook was loaded and still lasts. It can still become a drag. */
  heldPress?: RefObject<PointerEvent | TouchEvent | null>;
};

const HOLD = { delay: 240, slop: 14 };
const VIBRATION = 24;
const CONTROLS =
  'button, input, textarea, select, a, [role=button], [role=textbox], [data-no-touch-drag], [contenteditable=true], [contenteditable=plaintext-only]';

/**
 * Handles all drags of the task list. `listProps` belong on the element that scrolls. Rows, sub-tasks and
 * page dots are found by their `data-braindump-…` attributes, so that thousands of them need no handlers.
 * Whatever the mouse may drag is `draggable`, and a drag by finger shows a copy of that element.
 */
export function useTaskListDrag(options: TaskListDragOptions) {
  const latest = useRef(options);
  const drag = useRef(AT_REST);
  const [shown, setShown] = useState(AT_REST);
  const press = usePressToDrag();
  const mayMouseDrag = useRef(true);
  const endMouseDrag = useRef(() => {});

  useEffect(() => {
    latest.current = options;
  });
  useEffect(() => () => endMouseDrag.current(), []);

  const takeOver = useEffectEvent(() => {
    const event = options.heldPress?.current;
    if (event) 'touches' in event ? holdFinger(event) : pullMouse(event);
  });
  useEffect(() => takeOver(), []);

  return {
    ...shown,
    listProps: {
      'data-braindump-list': '',

      onPointerDown(event: PointerEvent) {
        mayMouseDrag.current = event.pointerType !== 'touch' && !isControl(event.target as Element);
        if (options.isWidgetMode) pullMouse(event);
      },

      onTouchStart: holdFinger,

      onDragStart(event: DragEvent) {
        const source = event.target as HTMLElement;
        // A selected text can be dragged too, which is left to the browser.
        if (!source.draggable) return;
        const grabbed = mayMouseDrag.current && grab(source, event.currentTarget);
        if (grabbed) startMouseDrag(event, source, grabbed);
        else event.preventDefault();
      },
    },
  };

  function pullMouse(event: PointerEvent) {
    const target = event.target as Element;
    const list = event.currentTarget;
    if (event.pointerType === 'touch' || event.button !== 0 || !grab(target, list)) return;
    press.pull(event, { start: () => float(target, list), onEnd: rest });
  }

  function holdFinger(event: TouchEvent) {
    const target = event.target as Element;
    const list = event.currentTarget;
    const grabbed = grab(target, list);
    if (!grabbed || event.touches.length > 1) return press.cancel();
    const start = () => {
      navigator.vibrate?.(VIBRATION);
      return float(target, list);
    };
    press.hold(event, { ...HOLD, start, onEnd: rest });
    show({ ...AT_REST, pressedSubtaskId: grabbed.subtask?.id ?? null });
  }

  function show(next: TaskListDrag) {
    const keys = Object.keys(next) as (keyof TaskListDrag)[];
    if (keys.every((key) => next[key] === drag.current[key])) return;
    drag.current = next;
    setShown(next);
  }

  function rest() {
    show(AT_REST);
  }

  function pass(element: Element | null) {
    show(passOver(element, drag.current, latest.current.expandedTask));
  }

  function grab(target: Element, list: Element): Grabbed | null {
    const isEditing = list.querySelector('[data-task-editor-focus]');
    if (isEditing || isControl(target) || !list.contains(target)) return null;
    const grabbed = grabAt(target, latest.current);
    return grabbed?.subtask || !latest.current.isSoloMode ? grabbed : null;
  }

  /** Shows what was grabbed under the finger, or under the mouse in a widget. */
  function float(target: Element, list: Element): Drag | null {
    const grabbed = grab(target, list);
    if (!grabbed) return null;
    // An open task is not `draggable`. A copy of it would be large and slow, so only its text is shown.
    const note = target.closest<HTMLElement>('[draggable=true]');
    const floating = grabbed.subtask
      ? floatSubtask(target)
      : createTouchDragSession(createPayload(grabbed), getTaskLabel(grabbed.task), note);
    let point = { x: 0, y: 0 };
    let frame = 0;
    show(beginDrag(grabbed));

    return {
      move(x, y) {
        point = { x, y };
        floating.move(x, y);
        frame ||= requestAnimationFrame(step);
      },
      drop(x, y) {
        cancelAnimationFrame(frame);
        pass(findUnder(x, y, note));
        if (!floating.drop(x, y)) dropGrabbed(drag.current, latest.current);
      },
      cancel() {
        cancelAnimationFrame(frame);
        floating.cancel();
      },
    };

    /** Runs in every frame, so that the list also scrolls while the finger rests. */
    function step() {
      frame = requestAnimationFrame(step);
      scrollListAtEdge(list, point.x, point.y, grabbed?.subtask !== undefined);
      pass(findUnder(point.x, point.y, note));
    }
  }

  function startMouseDrag(event: DragEvent, source: HTMLElement, grabbed: Grabbed) {
    const item = grabbed.subtask ?? grabbed.task;
    const image = { text: getTaskLabel(item), done: item.done, belowPointer: !grabbed.subtask };
    const { dataTransfer, clientX, clientY } = event;
    const start = { dataTransfer, clientX, clientY, currentTarget: source };
    setTaskDragData(start, createPayload(grabbed), image);
    show(beginDrag(grabbed));

    endMouseDrag.current = followNativeDrag(source, {
      passOver: pass,
      drop(element) {
        if (!element.closest(TASK_DROP_TARGETS)) dropGrabbed(drag.current, latest.current);
      },
      onEnd: rest,
    });
  }
}

function isControl(target: Element): boolean {
  return target.closest(CONTROLS) !== null;
}

/**
 * Returns the element at a point. The dragged row is hidden meanwhile, so that the browser finds
 * only what is around it, but the row keeps its place and can be put back there.
 */
function findUnder(x: number, y: number, row: Element | null): Element | null {
  const under = document.elementFromPoint(x, y);
  if (!row || !under?.contains(row)) return under;
  const { left, top, right, bottom } = row.getBoundingClientRect();
  return x >= left && x <= right && y >= top && y <= bottom ? row : under;
}

/** Shows a dragged sub-task under the finger. Unlike a task, it cannot be dropped outside of the list. */
function floatSubtask(target: Element) {
  const row = target.closest<HTMLElement>('[data-braindump-subtask-id]');
  const { move, remove } = createTouchDragPreview(row);
  const drop = () => {
    remove();
    return false;
  };
  return { move, drop, cancel: remove };
}

function createPayload({ task, subtask }: Grabbed) {
  const { dueDate: originDate } = subtask ?? task;
  return createSchedulePayload({ taskId: task.id, subtaskId: subtask?.id, originDate });
}
