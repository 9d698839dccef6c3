/*
 * Builds a page's events on `createEvents`: a runtime emits them, and the shell listens through
 * `subscriptions`. Navigation is a question with one answer, so it stays outside the events.
 */
import { createEvents } from './createEvents';
import type { ShellPage } from './desktopRuntime';

type PageEvents = {
  leave: [];
  load: [];
  failure: [];
  crash: [];
  openWindow: [address: string];
};

/** The events that a page sends to the shell. Both runtimes use them. */
export function createPageEvents() {
  const { on, emit } = createEvents<PageEvents>();
  let mayNavigate = (_address: string) => true;

  const subscriptions = {
    onOpenWindow: (listener) => on('openWindow', listener),
    onNavigate: (listener) => {
      mayNavigate = listener;
    },
    onLeave: (listener) => on('leave', listener),
    onLoad: (listener) => on('load', listener),
    onLoadFailure: (listener) => on('failure', listener),
    onCrash: (listener) => on('crash', listener),
  } satisfies Partial<ShellPage>;

  // The wrapper reads the variable at each call, so a listener set later still counts.
  return { on, emit, mayNavigate: (address: string) => mayNavigate(address), subscriptions };
}
