import { afterEach, beforeEach, vi } from 'vitest';
import { NOW } from '../moment';

// Only the date stands still: timers, frames and the browser's own work go on.
beforeEach(() => void vi.useFakeTimers({ now: NOW, toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());
