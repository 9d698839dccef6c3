/** What a scenario needs of a browser. Each browser does it over its own protocol. */
export type Wire = {
  /** Opens a new window and returns its name. */
  open: (address: string) => Promise<string>;
  /** Runs code in the window's page and returns its result, a text. */
  run: (window: string, code: string) => Promise<string>;
  /** Performs actions of mouse and keyboard, written as in the WebDriver standard. */
  act: (window: string, devices: Device[]) => Promise<void>;
  /** Returns a PNG as base64. */
  takePicture: (window: string) => Promise<string>;
  close: (window: string) => Promise<void>;
  quit: () => Promise<void>;
};

export type Device =
  | { type: 'key'; id: string; actions: { type: 'keyDown' | 'keyUp'; value: string }[] }
  | { type: 'pointer'; id: string; actions: PointerAction[] };

export type PointerAction =
  { type: 'pointerMove'; x: number; y: number } | { type: 'pointerDown' | 'pointerUp'; button: 0 };
