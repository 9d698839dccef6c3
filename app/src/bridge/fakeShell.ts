/*
 * Connects the real bridge to answers and subscribers kept in memory. A request is recorded in
 * `calls` and then answered by the function for its channel, while `push` plays the part of the
 * application and sends a message to the page. Payloads, answers and messages are copied, so page
 * and shell never share an object.
 */
import { createDesktopBridge } from './desktopBridge';
import type { Pushes } from './pushes';
import type { Requests, SettingsState } from './requests';

/**
 * A fake desktop application for tests of a page: `vi.stubGlobal('desktopBridge', shell.bridge)`.
 * By default every request succeeds. A test passes the answers that matter to it.
 */
export function createFakeShell(answers: Partial<Requests> = {}) {
  // The test's answers replace the defaults channel by channel. The defaults are created anew for
  // each shell, so changed settings don't leak into another test.
  const shell = { ...createAnswers(), ...answers };
  const calls: [channel: keyof Requests, ...payload: unknown[]][] = [];
  const subscribers = new Set<{ channel: string; handler: (payload: never) => void }>();

  const bridge = createDesktopBridge(
    async (channel, ...payload) => {
      // Recorded before the answer is looked up, so a request without one is listed too. The copy
      // keeps the record as it was sent, and a payload with a function in it makes the request
      // reject.
      calls.push(structuredClone([channel, ...payload]));
      const answer = shell[channel] as ((...payload: unknown[]) => never) | undefined;
      // Since this function is async, the page sees a rejected promise, as it does when an answer
      // throws.
      if (!answer) throw new Error(`Give the fake shell an answer for ${channel}`);
      return structuredClone(answer(...payload));
    },
    (channel, handler) => {
      // A new object for each subscription, so a handler subscribed twice is called twice and each
      // subscription ends by itself.
      const subscriber = { channel, handler };
      subscribers.add(subscriber);
      return () => void subscribers.delete(subscriber);
    },
  );

  function push<Channel extends keyof Pushes>(channel: Channel, payload: Pushes[Channel]) {
    for (const { channel: heard, handler } of subscribers) {
      if (heard === channel) handler(structuredClone(payload) as never);
    }
  }

  return { bridge, calls, push };
}

function createAnswers(): Partial<Requests> {
  // The answers below share this variable, so a change made by one request shows in the next
  // `settings:get-state`.
  let settings: SettingsState = { language: 'en', shortcuts: SHORTCUTS };
  const done = () => ({ success: true }) as const;
  const offline = () => ({ error: 'timeout' });

  return {
    'open-external': () => {},
    'clipboard:write-text': ({ text }) =>
      text ? { success: true } : { success: false, error: 'missing_text' },
    'save-file': ({ filename }) => ({ success: true, filePath: filename }),
    'fetch-url-info': offline,
    'fetch-html-content': offline,
    'get-app-icon': () => null,
    'resolve-bilibili-short-url': () => {
      throw new Error('unresolved_short_url');
    },
    'board-media:progress': () => null,
    'desktop:notify-timer-complete': done,
    'desktop:run-shortcut-action': () => true,
    'desktop:answer-command': () => {},
    'settings:get-state': () => ({ success: true, ...settings }),
    'settings:open': done,
    'settings:update-preferences': ({ language, ...change }) => {
      const preferences = { ...settings.preferences, ...change };
      // Language tags are shortened: 'en-GB' becomes 'en'.
      settings = {
        ...settings,
        preferences,
        language: language?.startsWith('en') ? 'en' : 'zh-CN',
      };
      return { success: true, ...settings };
    },
    'settings:update-shortcut': ({ id, shortcut }) => {
      const change = { accelerator: shortcut, label: shortcut ?? 'None' };
      // Makes new objects, because all shells start from the same `SHORTCUTS`. An unknown id
      // changes nothing.
      const shortcuts = settings.shortcuts.map((old) =>
        old.id === id ? { ...old, ...change } : old,
      );
      settings = { ...settings, shortcuts };
      return { success: true, message: 'Shortcut updated.', state: settings };
    },
    'widget:set-theme': done,
    'widget:set-buttons-visible': done,
  };
}

/**
 * Each shortcut starts with its default, and its label is the accelerator itself.
 */
const SHORTCUTS = [
  ['mainWindowShortcut', 'Open Main Window', 'Alt+A'],
  ['quickAddShortcut', 'Quick Add Task', 'Alt+J'],
  ['quickCaptureShortcut', 'Brain Dump', 'Alt+B'],
  ['focusTimerShortcut', 'Focus Timer', 'Alt+F'],
  ['boardShortcut', 'Board', 'Alt+V'],
  ['calendarShortcut', 'Calendar', 'Alt+C'],
  ['notesShortcut', 'Desktop Notes', 'Alt+N'],
].map(([id = '', title = '', accelerator = '']) => ({
  id,
  title,
  description: '',
  accelerator,
  label: accelerator,
  defaultAccelerator: accelerator,
  defaultLabel: accelerator,
}));
