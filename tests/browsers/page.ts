import { setTimeout as wait } from 'node:timers/promises';
import { isDeepStrictEqual } from 'node:util';
import type { Screen } from './screen';
import type { Device, Wire } from './wire';

/** A busy machine takes long to draw a page without a graphics chip. */
const PATIENCE_MS = 30_000;

/** The characters that stand for these keys in the WebDriver standard. */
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

/** Uses one browser window as a person does: with a mouse, a keyboard and eyes. */
export function openPage(wire: Wire, screen: Screen, window: string) {
  return {
    read,
    find,
    press,
    drag,
    /** Turns the wheel of a real mouse over the middle of what is found. */
    async turnWheel(direction: 'up' | 'down', selector: string) {
      const [left, top] = await findWindow();
      const { x, y } = getMiddle(await find(selector));
      const button = direction === 'up' ? 4 : 5;
      await screen.moveMouse(
        `mousemove ${left + x} ${top + y} sleep 0.05 click --repeat 3 ${button}`,
      );
    },
    async waitUntilStill() {
      await until(async () => {
        const start = await read(() => scrollY);
        await wait(500);
        return (await read(() => scrollY)) === start ? '' : 'the page still scrolls';
      });
    },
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
      // What is written before a field has the focus is lost.
      await until(async () => {
        const isReady = await read(() => document.activeElement !== document.body);
        return isReady ? '' : 'no field has the focus';
      });
      await strike([...text].flatMap((key) => [down(key), up(key)]));
    },
    /** Clicks in the middle of the element, or `behind` pixels to the right of its end. */
    async click(selector: string, name?: string, behind?: number) {
      const box = await find(selector, name, true);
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

  /** Runs the function in the page. It is sent as text, so it can use only its arguments. */
  async function read<Args extends unknown[], Result>(
    ask: (...args: Args) => Result,
    ...args: Args
  ): Promise<Result> {
    const call = `(${ask})(...${JSON.stringify(args)})`;
    return JSON.parse(await wire.run(window, `JSON.stringify(${call} ?? null)`));
  }

  /** Waits for a visible element with this name or text, and returns its place. */
  async function find(selector: string, name = '', scrolls = false): Promise<Box> {
    let box: Box | undefined;
    await until(async () => {
      const before = box;
      box = await read(findBox, selector, name, scrolls);
      // A click would miss an element that still moves.
      return box && isDeepStrictEqual(box, before) ? '' : `there is no ${selector} ${name}`;
    });
    return box as Box;
  }

  /** Presses one key, or several together, as in `Control+Home`. */
  async function press(keys: string) {
    const values = keys.split('+').map((key) => KEYS[key] ?? key);
    await strike([...values.map(down), ...values.toReversed().map(up)]);
  }

  /**
   * Drags with the real mouse, because WebDriver's events cannot start a browser's own drag. The
   * mouse reaches only the topmost window, which is the one that was opened last.
   */
  async function drag(findStart: () => Promise<Box>, findEnd: () => Promise<Box>) {
    const [left, top] = await findWindow();
    await read(() => {
      const { body } = document;
      body.ondragover = ({ clientX, clientY }) => {
        body.dataset.dragged = `${clientX} ${clientY}`;
      };
      body.ondragend = () => {
        body.dataset.dragged = 'broken off';
      };
    });
    const goTo = async (box: Box, before = 0, press = '') => {
      const { x, y } = getMiddle(box);
      await screen.moveMouse(`mousemove ${left + x - before} ${top + y} sleep 0.05${press}`);
      return `${x} ${y}`;
    };
    const pickUp = async () => {
      // Buttons that show under the mouse may move the element, so its place is read twice.
      await goTo(await findStart());
      await goTo(await findStart(), 0, ' mousedown 1');
    };
    await pickUp();
    // Browsers start a drag with a delay, so the mouse keeps moving until the page reports it.
    await until(async () => {
      await goTo(await findEnd(), 9);
      const end = await goTo(await findEnd());
      const place = await read(() => document.body.dataset.dragged);
      if (place === 'broken off') {
        // WebKit ends a drag that has just begun while the machine is busy. A person tries again.
        await screen.moveMouse('mouseup 1');
        await read(() => delete document.body.dataset.dragged);
        await pickUp();
      }
      // While the code for drags still loads, the page itself drags, and not the browser.
      const isOwn = await read(() => !!document.querySelector('[data-touch-drag-preview]'));
      return isOwn || place === end ? '' : `the drag has come to ${place} instead of ${end}`;
    }).finally(() => screen.moveMouse('mouseup 1'));
  }

  /** Where the page begins on the screen. */
  function findWindow() {
    return read(() => [screenX, screenY + outerHeight - innerHeight] as const);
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

/** Repeats the check until it finds no fault. After half a minute, throws the last fault. */
export async function until(findFault: () => Promise<string>) {
  const end = Date.now() + PATIENCE_MS;
  for (;;) {
    const fault = await findFault();
    if (!fault) return;
    if (Date.now() > end) throw new Error(fault);
    await wait(50);
  }
}

function findBox(selector: string, name: string, scrolls: boolean): Box | undefined {
  for (const element of document.querySelectorAll(selector)) {
    const { x, y, width, height } = element.getBoundingClientRect();
    const text = element.getAttribute('aria-label') ?? element.textContent ?? '';
    if (!width || !height || !text.includes(name)) continue;
    // Where it is by then is asked for again.
    if (scrolls) element.scrollIntoView({ block: 'nearest' });
    return { x, y, width, height };
  }
}
