/*
 * Checks how widget types, bounds and whole descriptors are read from input that may be incomplete
 * or of the wrong kind.
 */
import { expect, test } from 'vitest';
import {
  createWidgetDescriptor,
  DEFAULT_WIDGET_BOUNDS,
  parseWidgetTypeFromPayload,
  sanitizeBounds,
} from './widget-config';

const NOW = '2026-03-28T00:00:00.000Z';

// Plain objects inherit a property named 'constructor', so a careless lookup by name would accept
// it as a type.
test.each([
  [{ type: 'focus' }, 'focus'],
  [{ type: 'Focus' }, null],
  [{ type: 'constructor' }, null],
  [null, null],
])('%j asks for the widget %j', (payload, type) => {
  expect(parseWidgetTypeFromPayload(payload)).toBe(type);
});

test.each([
  [
    { x: 10.2, y: 20.5, width: 10_000, height: 10 },
    { x: 10, y: 21, width: 2000, height: 160 },
  ],
  [
    { x: -10.5, width: '500', height: Number.NaN },
    { x: -10, y: 7, width: 240, height: 300 },
  ],
  [null, { y: 7, width: 240, height: 300 }],
])('bounds of %j become %j', (bounds, sound) => {
  // The fallback is checked like the bounds themselves: its x is no number and is left out, and
  // its width of 100 is raised to 240. Halves round up, so 20.5 gives 21 and -10.5 gives -10.
  expect(sanitizeBounds(bounds, { x: 'left', y: 7, width: 100, height: 300 })).toEqual(sound);
});

test('a descriptor is complete, whatever a file or a page left out', () => {
  const times = { createdAt: NOW, updatedAt: NOW, lastActiveAt: NOW };
  expect(createWidgetDescriptor({ id: 'a', type: 'board', extra: 1 } as object, NOW)).toEqual({
    id: 'a',
    type: 'board',
    bounds: DEFAULT_WIDGET_BOUNDS.board,
    pinned: true,
    visible: true,
    fullScreen: false,
    ...times,
  });

  const updatedAt = '2026-03-29T00:00:00.000Z';
  // Null is not the same as missing: it unpins the widget, while a missing `pinned` means true.
  const changed = { id: 'a', type: 'notes', pinned: null, visible: 0, fullScreen: 1, updatedAt };
  expect(createWidgetDescriptor(changed, NOW)).toMatchObject({
    pinned: false,
    visible: false,
    fullScreen: true,
    createdAt: NOW,
    lastActiveAt: updatedAt,
  });

  // Both fields are invalid here; the id is tested first.
  expect(() => createWidgetDescriptor({ id: '', type: 'clock' }, NOW)).toThrow('invalid_widget_id');
  expect(() => createWidgetDescriptor({ id: 'a', type: 'clock' }, NOW)).toThrow(
    'invalid_widget_type',
  );
});
