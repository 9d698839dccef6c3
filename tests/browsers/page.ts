import { setTimeout as wait } from 'node:timers/promises';
import { isDeepStrictEqual } from 'node:util';
import type { Screen } from './screen';
import type { Device, Wire } from './wire';

const PATIENCE_MS = 10_000;

/** The standard's names of keys that write nothing. */
const KEYS: Record<string, string> = {
  Backspace: '\uE003',
  Enter: '\uE007',
  Shift: '\uE008',
  Control: '\uE009',
  Escape: '\uE00C',
  End: '\uE010',
  Home: '\uE011',
  ArrowLeft: '\uE012',
  ArrowUp: '\uE013',
  ArrowRight: '\uE014',
  ArrowDown: '\uE015',
};

type Box = { x: number; y: number; width: number; height: number };
export type Page = ReturnType<typeof openPage>;

/** One window, used as a person does: with a mouse, a keyboard and eyes. */
export function openPage(wire: Wire, screen: Screen, window: string) {
  return {
    read,
    find,
    press,
    drag,
    async expect<Args extends unknown[], Result>(
      expected: Result,
      ask: (...args: Args) => Result,
      ...args: Args
    ) {
      await until(async () => {
        const found = await read(ask, ...args);
        const fault = `expected ${JSON.stringify(expected)}, found ${JSON.stringify(found)}`;
        return isDeepStrictEqual(found, expected) ? '' : fault;
      });
    },
    async write(text: string) {
      // Nobody writes before there is a caret.
      await until(async () => {
        const isReady = await read(() => document.activeElement !== document.body);
        return isReady ? '' : 'no field has the focus';
      });
      await strike([...text].flatMap((key) => [down(key), up(key)]));
    },
    /** Clicks in the middle of what is found, or so far behind its end. */
    async click(selector: string, name?: string, behind?: number) {
      const box = await find(selector, name);
      const { x, y } = getMiddle(box);
      await act({
        type: 'pointer',
        id: 'mouse',
        actions: [
          { type: 'pointerMove', x: behind ? Math.round(box.x + box.width) + behind : x, y },
          { type: 'pointerDown', button: 0 },
          { type: 'pointerUp', button: 0 },
        ],
      });
    },
    takePicture: () => wire.takePicture(window),
    close: () => wire.close(window),
  };

  /** Calls the function in the page, which knows nothing of what stands around it here. */
  async function read<Args extends unknown[], Result>(
    ask: (...args: Args) => Result,
    ...args: Args
  ): Promise<Result> {
    const call = `(${ask})(...${JSON.stringify(args)})`;
    return JSON.parse(await wire.run(window, `JSON.stringify(${call} ?? null)`));
  }

  /** Waits for an element that can be seen and has that name or text, and answers its place. */
  async function find(selector: string, name = ''): Promise<Box> {
    let box: Box | undefined;
    await until(async () => {
      const before = box;
      box = await read(findBox, selector, name);
      // Whatever still moves would not be there for the mouse.
      return box && isDeepStrictEqual(box, before) ? '' : `there is no ${selector} ${name}`;
    });
    return box as Box;
  }

  /** A key, or several that are held together, as in `Control+Home`. */
  async function press(keys: string) {
    const values = keys.split('+').map((key) => KEYS[key] ?? key);
    await strike([...values.map(down), ...values.toReversed().map(up)]);
  }

  /**
   * Drivers send their pointer into the page, and only a real mouse begins a browser's own drag. The
   * window must be the one that was opened last, which lies above the others.
   */
  async function drag(findStart: () => Promise<Box>, findEnd: () => Promise<Box>) {
    const [left, top] = await read(() => {
      const { body } = document;
      body.ondragover = ({ clientX, clientY }) => {
        body.dataset.dragged = `${clientX} ${clientY}`;
      };
      return [screenX, screenY + outerHeight - innerHeight] as const;
    });
    const goTo = async (box: Box, before = 0, press = '') => {
      const { x, y } = getMiddle(box);
      await screen.moveMouse(`mousemove ${left + x - before} ${top + y} sleep 0.05${press}`);
      return `${x} ${y}`;
    };
    // What shows under the mouse may push the others aside.
    await goTo(await findStart());
    await goTo(await findStart(), 0, ' mousedown 1');
    // Browsers take a moment to pick something up. A hand waits for it, and is never quite still.
    await until(async () => {
      await goTo(await findEnd(), 9);
      const end = await goTo(await findEnd());
      const place = await read(() => document.body.dataset.dragged);
      return place === end ? '' : `the drag has come to ${place} instead of ${end}`;
    }).finally(() => screen.moveMouse('mouseup 1'));
  }

  async function strike(actions: ReturnType<typeof down | typeof up>[]) {
    await act({ type: 'key', id: 'keys', actions });
  }

  async function act(...devices: Device[]) {
    await wire.act(window, devices);
  }
}

const down = (value: string) => ({ type: 'keyDown', value }) as const;
const up = (value: string) => ({ type: 'keyUp', value }) as const;

const getMiddle = ({ x, y, width, height }: Box) => ({
  x: Math.round(x + width / 2),
  y: Math.round(y + height / 2),
});

/** Asks until there is no fault any more. */
export async function until(findFault: () => Promise<string>) {
  const end = Date.now() + PATIENCE_MS;
  for (;;) {
    const fault = await findFault();
    if (!fault) return;
    if (Date.now() > end) throw new Error(fault);
    await wait(50);
  }
}

function findBox(selector: string, name: string): Box | undefined {
  for (const element of document.querySelectorAll(selector)) {
    const { x, y, width, height } = element.getBoundingClientRect();
    const text = element.getAttribute('aria-label') ?? element.textContent ?? '';
    if (width && height && text.includes(name)) return { x, y, width, height };
  }
}
