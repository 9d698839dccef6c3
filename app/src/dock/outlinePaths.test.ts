/*
 * Compares the exact path strings of the three outline builders at an ordinary size and at 1 × 1.
 */
import { expect, test } from 'vitest';
import {
  islandOpenOutlinePath,
  sideHandleOutlinePath,
  topReceiverOutlinePath,
} from './outlinePaths';

// At 100 × 40 the shoulder is min(6, 20, 25) = 6 and the corner min(12, 34, 44) = 12, which gives
// `V28` and `H18`.
test.each([
  [islandOpenOutlinePath, 100, 40, 'M100 0Q94 0 94 6V28Q94 40 82 40H18Q6 40 6 28V6Q6 0 0 0'],
  [sideHandleOutlinePath, 10, 168, 'M10 1H6Q1 1 1 6V162Q1 167 6 167H10'],
  [topReceiverOutlinePath, 187, 51, 'M186 0V39Q186 50 175 50H12Q1 50 1 39V0'],
  // Before a window has its size, the element is too small for any corner.
  [
    islandOpenOutlinePath,
    1,
    1,
    'M1 0Q0.75 0 0.75 0.25V0.75Q0.75 1 0.5 1H0.5Q0.25 1 0.25 0.75V0.25Q0.25 0 0 0',
  ],
  [sideHandleOutlinePath, 1, 1, 'M1 1H1Q1 1 1 1V0Q1 0 1 0H1'],
  [topReceiverOutlinePath, 1, 1, 'M1 0V1Q1 1 1 1H1Q1 1 1 1V0'],
])('%o draws %d × %d', (buildPath, width, height, path) => {
  expect(buildPath(width, height)).toBe(path);
});
