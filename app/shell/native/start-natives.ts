/*
 * Connects the shell to its native helpers, giving each its source file and the shell's log. The
 * haptics come back at once and get ready in the background, whereas the island window is a
 * promise for the function that places windows, or for null.
 */
import { join } from 'node:path';
import type { Shell } from '../main/shell';
import { createMacHaptics } from './mac-haptics';
import { createMacIslandWindow } from './mac-island-window';

type Deps = Pick<Shell, 'runtime' | 'logDesktop'>;

/** Starts the haptics helper without waiting for it: until it runs, the trackpad doesn't tick. */
export function startHaptics(shell: Deps) {
  const haptics = createMacHaptics(getOptions(shell, 'haptic-feedback.swift'));
  // The promise can be dropped, since prepare catches and logs a failed start itself.
  void haptics.prepare();
  return haptics;
}

export const loadIslandWindow = (shell: Deps) =>
  createMacIslandWindow(getOptions(shell, 'island-window.m'));

/**
 * The helpers expect one flat object, so application and folders are merged; for a name in both,
 * the folders would win.
 */
const getOptions = ({ runtime, logDesktop }: Deps, source: string) => ({
  app: { ...runtime.application, ...runtime.folders },
  sourcePath: join(runtime.folders.application, 'shell', 'native', source),
  logger: logDesktop,
});
