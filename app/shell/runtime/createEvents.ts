/*
 * Keeps a set of listeners per event, which `on` fills and `emit` calls in the order they were
 * added.
 */
import type { Stop } from './desktopRuntime';

export function createEvents<Events extends Record<string, unknown[]>>() {
  const listeners = new Map<keyof Events, Set<(...payload: never) => void>>();

  function on<Event extends keyof Events>(
    event: Event,
    listener: (...payload: Events[Event]) => void,
  ): Stop {
    // A set holds the same function once, so after adding it twice, either returned function
    // removes it altogether.
    const others = listeners.get(event) ?? new Set();
    listeners.set(event, others.add(listener));
    return () => void others.delete(listener);
  }

  function emit<Event extends keyof Events>(event: Event, ...payload: Events[Event]) {
    // A listener may remove itself or others while it runs.
    for (const listener of [...(listeners.get(event) ?? [])]) listener(...(payload as never));
  }

  return { on, emit };
}
