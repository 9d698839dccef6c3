import type { Task } from './task';

/** A stored list may hold anything, and what is no task would break every screen that shows it. */
export function asTaskList(stored: unknown): readonly Task[] {
  if (!Array.isArray(stored)) return [];
  return stored.every(Boolean) ? stored : stored.filter(Boolean);
}
