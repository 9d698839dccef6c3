/*
 * Keeps the state of the played system in one closure that `runtime` and `hand` share. What the
 * shell does through `runtime`, such as setting a menu or asking a dialog, is recorded there, and
 * `hand` reads it or acts on it as a user would. Displays and appearance go the other way: `hand`
 * stores the new value, then an event tells the shell's listeners. An answer to a dialog has to be
 * queued before the dialog is asked.
 */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { createEvents } from '../createEvents';
import type {
  DesktopRuntime,
  Display,
  LoginItem,
  MenuItem,
  Point,
  ShellImage,
  ShellNotification,
  Size,
} from '../desktopRuntime';
import { isAccelerator } from './isAccelerator';

/** `notch` is the size that the native helper reports. */
export type PlayedDisplay = Display & { notch?: Size };
type ShownNotification = {
  title: string;
  body: string;
  urgency?: string;
  actions: string[];
  click: () => void;
  choose: (action: number) => void;
};
type ShownDialog = {
  message: string;
  detail?: string;
  buttons?: string[];
  filters?: unknown[];
};

type PlayedSystemOptions = {
  displays: readonly PlayedDisplay[];
  isDark: boolean;
  /** The file with the key that encrypts secrets. */
  keyFile: string;
  onQuit: () => void;
};

/**
 * Plays everything around the windows that a browser doesn't have: tray, menus, shortcuts, dialogs.
 * The shell uses `runtime` as on any platform, the terminal shows what happens, and tests use
 * `hand` to read and press things.
 */
export function createPlayedSystem({ displays, isDark, keyFile, onQuit }: PlayedSystemOptions) {
  const events = createEvents<{ displays: []; appearance: []; tray: [] }>();
  let pointer: Point = { x: 0, y: 0 };
  const shortcuts = new Map<string, () => void>();
  // Holds accelerators in lower case for which `register` answers false, as if another application
  // had them.
  const refused = new Set<string>();
  let trayMenu: MenuItem[] = [];
  let applicationMenu: MenuItem[] = [];
  let loginItem: LoginItem = { openAtLogin: false, openAsHidden: false };
  let copied = '';
  const notifications: ShownNotification[] = [];
  const dialogs: ShownDialog[] = [];
  // One queue for both kinds of dialog, oldest answer first. Each dialog takes one entry even if
  // its type doesn't fit, and then counts as cancelled: a string queued before `ask` gives
  // `cancelButton`.
  const answers: (number | string | null)[] = [];
  const openedAddresses: string[] = [];

  const runtime = {
    displays: {
      list: () => [...displays],
      pointer: () => pointer,
      onChange: (listener) => events.on('displays', listener),
    },
    appearance: {
      isDark: () => isDark,
      onChange: (listener) => events.on('appearance', listener),
    },
    shortcuts: {
      register(accelerator, run) {
        if (!isAccelerator(accelerator)) throw new TypeError(`No shortcut: ${accelerator}`);
        // Lower case makes `Ctrl+K` and `ctrl+k` the same shortcut. `press` and `refuse` have to
        // form their keys in the same way.
        const key = accelerator.toLowerCase();
        if (refused.has(key) || shortcuts.has(key)) return false;
        shortcuts.set(key, run);
        return true;
      },
      unregisterAll: () => shortcuts.clear(),
    },
    menus: {
      setApplicationMenu(items) {
        applicationMenu = items;
      },
      createTray: () => ({
        setMenu(items) {
          trayMenu = items;
        },
        openMenu() {},
        onClick: (listener) => events.on('tray', listener),
      }),
    },
    images: {
      // The argument says whether the image is empty, hence the negation. Only the file's
      // existence is checked, not its content.
      fromFile: (path) => createImage(!existsSync(path)),
      fromDataUrl: (address) => createImage(!address.startsWith('data:image/')),
    },
    notifications: {
      isSupported: () => true,
      show(notification) {
        const { title, body, actions = [] } = notification;
        console.log('[Notification]', title, body, actions.join(' · '));
        notifications.push(showNotification(notification));
      },
    },
    dialogs: {
      async ask({ message, detail, buttons, cancelButton = 0 }) {
        console.log('[Dialog]', message, detail ?? '', buttons?.join(' · ') ?? '');
        dialogs.push({ message, detail, buttons });
        const answer = answers.shift();
        return typeof answer === 'number' ? answer : cancelButton;
      },
      async chooseSavePath({ defaultPath, filters }) {
        console.log('[Dialog] Where to save', defaultPath);
        dialogs.push({ message: defaultPath, filters });
        const answer = answers.shift();
        return typeof answer === 'string' ? answer : null;
      },
    },
    clipboard: {
      writeText(text) {
        copied = text;
      },
    },
    secretStorage: createSecretStorage(keyFile),
    openExternal(address) {
      console.log('[Link]', address);
      openedAddresses.push(address);
    },
    readFileIcon: async () => null,
  } satisfies Partial<DesktopRuntime>;

  const hand = {
    async press(accelerator: string): Promise<boolean> {
      const run = shortcuts.get(accelerator.toLowerCase());
      // Waits for the handler in case it returns a promise, so that a test sees its effects once
      // `press` has settled.
      await run?.();
      return run !== undefined;
    },
    refuse: (accelerator: string) => void refused.add(accelerator.toLowerCase()),
    trayMenu: () => trayMenu,
    applicationMenu: () => applicationMenu,
    // `choose` throws at once when a label is missing. Being async turns that into a rejected
    // promise.
    chooseInTray: async (...labels: string[]) => choose(trayMenu, labels, onQuit),
    chooseInMenu: async (...labels: string[]) => choose(applicationMenu, labels, onQuit),
    notifications: () => notifications,
    answerDialog: (answer: number | string | null) => void answers.push(answer),
    dialogs: () => dialogs,
    clipboard: () => copied,
    openedAddresses: () => openedAddresses,
    movePointer(point: Point) {
      pointer = point;
    },
    setDisplays(next: readonly PlayedDisplay[]) {
      // Has to come before the event, since listeners read the new displays through `list`, which
      // looks at this same variable.
      displays = next;
      events.emit('displays');
    },
    setDark(dark: boolean) {
      isDark = dark;
      events.emit('appearance');
    },
    loginItem: () => loginItem,
  };

  const setLoginItem = (item: LoginItem) => {
    loginItem = item;
  };

  return { runtime, hand, setLoginItem };
}

/**
 * Follows the labels down through the submenus, one level per call. With `['View', 'Zoom']`, it
 * finds `View` here, then calls itself with its submenu and `['Zoom']`. Items without a label are
 * found by their role. A missing or disabled item throws on every level.
 */
function choose(items: MenuItem[], labels: string[], onQuit: () => void) {
  const [label = '', ...below] = labels;
  const item = items.find((item) => (item.label ?? item.role) === label);
  if (!item || item.enabled === false) {
    const offered = items.map((item) => item.label ?? item.role ?? item.type);
    throw new Error(`The menu offers no "${label}", but: ${offered.join(', ')}`);
  }
  if (below.length) {
    choose(item.submenu ?? [], below, onQuit);
    return;
  }
  // The tick changes in the shell's own item, and before `choose` runs, so an unticked box hands
  // `true` to its handler.
  if (item.type === 'checkbox') item.checked = !item.checked;
  if (item.role === 'quit') onQuit();
  item.choose?.(Boolean(item.checked));
}

function showNotification(notification: ShellNotification): ShownNotification {
  const { title, body, urgency, actions = [], onClick, onAction } = notification;
  return {
    title,
    body,
    urgency,
    actions,
    click: () => onClick?.(),
    choose: (action) => onAction?.(action),
  };
}

function createImage(isEmpty: boolean): ShellImage {
  // Resizing and templating answer the same object, so emptiness carries through any chain of
  // calls.
  const image: ShellImage = { isEmpty, resize: () => image, asTemplate: () => image };
  return image;
}

/** Plays the system's store for secrets: encrypts them by a key that only this user can read. */
function createSecretStorage(keyFile: string): DesktopRuntime['secretStorage'] {
  const IV_LENGTH = 12;
  const TAG_LENGTH = 16;
  const getKey = () => {
    // The key is made on first use and then read from the file each time, so secrets outlive the
    // process. Without the same file, earlier secrets can't be decrypted.
    if (!existsSync(keyFile)) {
      mkdirSync(dirname(keyFile), { recursive: true });
      writeFileSync(keyFile, randomBytes(32), { mode: 0o600 });
    }
    return readFileSync(keyFile);
  };
  return {
    isAvailable: () => true,
    encrypt(text) {
      // GCM needs a fresh value for each encryption under the same key. The same text therefore
      // gives different bytes each time.
      const iv = randomBytes(IV_LENGTH);
      const cipher = createCipheriv('aes-256-gcm', getKey(), iv);
      const content = Buffer.concat([cipher.update(text), cipher.final()]);
      // `decrypt` cuts the bytes at these same places: 12 for the IV, 16 for the tag, then the
      // content. A text of 5 bytes thus becomes 33.
      return Buffer.concat([iv, cipher.getAuthTag(), content]);
    },
    decrypt(bytes) {
      const decipher = createDecipheriv('aes-256-gcm', getKey(), bytes.subarray(0, IV_LENGTH));
      // The tag has to be set before `final`, which throws if the content was changed or the key
      // is another one.
      decipher.setAuthTag(bytes.subarray(IV_LENGTH, IV_LENGTH + TAG_LENGTH));
      const content = bytes.subarray(IV_LENGTH + TAG_LENGTH);
      return Buffer.concat([decipher.update(content), decipher.final()]).toString();
    },
  };
}
