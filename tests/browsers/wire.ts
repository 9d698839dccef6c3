/** What both browsers offer a driver, each over a protocol of its own. */
export type Wire = {
  /** Opens a window of its own and answers its name. */
  open: (address: string) => Promise<string>;
  /** Runs code in the window's page and answers the text that it gives. */
  run: (window: string, code: string) => Promise<string>;
  /** Presses mouse and keys as the standard for drivers writes it down. */
  act: (window: string, devices: Device[]) => Promise<void>;
  /** A PNG as base64. */
  takePicture: (window: string) => Promise<string>;
  close: (window: string) => Promise<void>;
  quit: () => Promise<void>;
};

export type Device =
  | { type: 'key'; id: string; actions: { type: 'keyDown' | 'keyUp'; value: string }[] }
  | { type: 'pointer'; id: string; actions: PointerAction[] };

export type PointerAction =
  { type: 'pointerMove'; x: number; y: number } | { type: 'pointerDown' | 'pointerUp'; button: 0 };
