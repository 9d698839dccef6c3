import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import type { SetNativeBounds } from '../../native/mac-island-window';
import { getNativeFile, type NativeApp } from '../../native/native-files';
import type { Displays, Rectangle } from '../desktopRuntime';
import type { PlayedDisplay } from './playedSystem';

/** Plays the haptics helper: writes each tick into a file, and reads the displays from another one. */
const HAPTICS = `#!/bin/sh
[ "$1" = --displays ] && exec cat "$0.displays"
exec cat >> "$0.ticks"
`;

type Surroundings = {
  displays: Displays;
  findWindow: (id: number) => { setBounds: (bounds: Rectangle) => void } | undefined;
};

/** Plays the native helpers for macOS, which take the same input and give the same output. */
export function playNatives(app: NativeApp, { displays, findWindow }: Surroundings) {
  const haptics = getNativeFile(app, 'haptic-feedback');
  const ticks = `${haptics}.ticks`;
  const islandWindow = getNativeFile(app, 'island-window');
  mkdirSync(dirname(haptics), { recursive: true });
  writeFileSync(haptics, HAPTICS, { mode: 0o755 });
  writeFileSync(islandWindow, '');
  const writeDisplays = () =>
    writeFileSync(`${haptics}.displays`, JSON.stringify(displays.list().map(getLayout)));
  writeDisplays();
  displays.onChange(writeDisplays);

  const setBounds: SetNativeBounds = (handle, x, y, width, height) => {
    const window = findWindow(Buffer.from(handle).readUInt32LE());
    if (!window) throw new Error('Window placement requires a live window on the main thread');
    // The native helper can place a window between two points. Everybody else reads its bounds in
    // whole points.
    const frame = { x, y, width, height };
    for (const edge of EDGES) frame[edge] = Math.round(frame[edge]);
    window.setBounds(frame);
    return y;
  };
  return {
    loadModule: () => ({ setBounds }),
    /** How often the trackpad has ticked. */
    ticks: () => (existsSync(ticks) ? readFileSync(ticks, 'utf8').split('\n').length - 1 : 0),
  };
}

const EDGES = ['x', 'y', 'width', 'height'] as const;

const getLayout = ({ id, notch }: PlayedDisplay) => ({
  id,
  notchWidth: notch?.width ?? 200,
  notchHeight: notch?.height ?? 0,
});
