import { setTimeout as wait } from 'node:timers/promises';
import { isDeepStrictEqual } from 'node:util';
import type { Device, PointerAction, Wire } from './wire';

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
export function openPage(wire: Wire, window: string) {
  return {
    read,
    expect: waitFor,
    find,
    press,
    async write(text: string) {
      await act({ type: 'key', id: 'keys', actions: [...text].flatMap(strike) });
    },
    /** Clicks in the middle of what is found, or so far behind its end. */
    async click(selector: string, name?: string, behind?: number) {
      const { x, y, width, height } = await find(selector, name);
      await move([
        { x: behind === undefined ? x + width / 2 : x + width + behind, y: y + height / 2 },
      ]);
    },
    async drag(from: Box, to: Box) {
      const [start, end] = [from, to].map(({ x, y, width, height }) => ({
        x: x + width / 2,
        y: y + height / 2,
      })) as [Point, Point];
      const near = { x: start.x + 10, y: start.y + 10 };
      await move([start, near, { x: (near.x + end.x) / 2, y: (near.y + end.y) / 2 }, end, end]);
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

  async function waitFor<Args extends unknown[], Result>(
    expected: Result,
    ask: (...args: Args) => Result,
    ...args: Args
  ) {
    const end = Date.now() + PATIENCE_MS;
    for (;;) {
      const found = await read(ask, ...args);
      if (isDeepStrictEqual(found, expected)) return;
      if (Date.now() > end) {
        throw new Error(`expected ${JSON.stringify(expected)}, found ${JSON.stringify(found)}`);
      }
      await wait(50);
    }
  }

  /** Waits for an element that can be seen and has that name or text, and answers its place. */
  async function find(selector: string, name = ''): Promise<Box> {
    const end = Date.now() + PATIENCE_MS;
    let last = '';
    for (;;) {
      const box = await read(findBox, selector, name);
      // Whatever still moves would not be there for the mouse.
      if (box && JSON.stringify(box) === last) return box;
      last = JSON.stringify(box);
      if (Date.now() > end) throw new Error(`there is no ${selector} ${name}`.trim());
      await wait(50);
    }
  }

  /** A key, or several that are held together, as in `Control+Home`. */
  async function press(keys: string) {
    const values = keys.split('+').map((key) => KEYS[key] ?? key);
    await act({
      type: 'key',
      id: 'keys',
      actions: [
        ...values.map((value) => ({ type: 'keyDown', value }) as const),
        ...values.reverse().map((value) => ({ type: 'keyUp', value }) as const),
      ],
    });
  }

  /** Presses the mouse at the first point and lets it go at the last. */
  async function move([start, ...way]: Point[]) {
    const go = (point?: Point): PointerAction => ({
      type: 'pointerMove',
      x: Math.round(point?.x ?? 0),
      y: Math.round(point?.y ?? 0),
      duration: way.length ? 100 : 0,
    });
    await act({
      type: 'pointer',
      id: 'mouse',
      actions: [
        go(start),
        { type: 'pointerDown', button: 0 },
        ...way.map(go),
        { type: 'pointerUp', button: 0 },
      ],
    });
  }

  async function act(...devices: Device[]) {
    await wire.act(window, devices);
  }
}

type Point = { x: number; y: number };

const strike = (value: string) =>
  [
    { type: 'keyDown', value },
    { type: 'keyUp', value },
  ] as const;

function findBox(selector: string, name: string): Box | undefined {
  for (const element of document.querySelectorAll(selector)) {
    const { x, y, width, height } = element.getBoundingClientRect();
    const text = element.getAttribute('aria-label') ?? element.textContent ?? '';
    if (width && height && text.includes(name)) return { x, y, width, height };
  }
}
