/*
 * Reads the thread back from the finished markup and checks its geometry in each of the five
 * listed poses.
 */
import { expect, test } from 'vitest';
import { NUBBLET_BODY } from './nubbletPicture';

test('the thread is in one piece, and stays within the picture while it sways', () => {
  const segments = [
    ...NUBBLET_BODY.matchAll(/url\(#thread-1-\d+\)[^>]*><animate[^>]* values="(.*?)"/g),
  ];
  // Each segment gives five shapes of four points: start, two control points and end. So
  // `points[0]` must equal the `points[3]` of the segment before.
  const moments = segments.map(([, shapes = '']) => shapes.split(';').map(readPoints));
  expect(moments).toHaveLength(64);

  for (const moment of [0, 1, 2, 3, 4]) {
    const thread = moments.map((shapes) => shapes[moment] ?? []);
    expect(thread.slice(1).map((points) => points[0])).toEqual(
      thread.slice(0, -1).map((points) => points[3]),
    );
    for (const [x = 0, y = 0] of thread.flat()) {
      // The view box runs from 30 to 270 across and 45 to 265 down, so its centre is 150, 155. The
      // 4 leaves room for half the stroke, at most 3.6.
      expect(Math.abs(x - 150)).toBeLessThan(120 - 4);
      expect(Math.abs(y - 155)).toBeLessThan(110 - 4);
    }
  }
});

function readPoints(shape: string): number[][] {
  return shape.match(/[\d.]+ [\d.]+/g)?.map((point) => point.split(' ').map(Number)) ?? [];
}
