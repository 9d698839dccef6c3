/*
 * Opens the dock's surfaces in a real browser with a prepared state, then checks where things are
 * drawn and which actions are reported. The expected positions are screen coordinates minus the
 * origin of the window in question.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import type { EdgeDockSettlement } from '../bridge/edgeDock';
import { openSurface } from './testSurface';

/**
 * The drop starts in the release window and ends in the rail window, so each has a viewport of its
 * own.
 */
const SETTLEMENT: EdgeDockSettlement = {
  id: 3,
  surface: 'rail',
  from: { x: 700, y: 300, width: 48, height: 48 },
  to: { x: 1376, y: 244, width: 64, height: 64 },
  target: { x: 1376, y: 244, width: 64, height: 437 },
  viewport: { x: 1300, y: 200, width: 140, height: 500 },
  sourceSurface: 'release',
  sourceViewport: { x: 650, y: 280, width: 116, height: 437 },
};

const findBox = (selector: string) => {
  const { x, y, width, height } = (
    document.querySelector(selector) as Element
  ).getBoundingClientRect();
  return { x, y, width, height };
};

test('each window draws its part of the drop animation at the right place, and reports that', async () => {
  await page.viewport(200, 520);
  const rail = await openSurface('rail', { dragSettlement: SETTLEMENT });
  // Polled, because the report is sent only after two animation frames.
  await expect.poll(rail.getActions).toContainEqual({ action: 'settlement-ready', id: 3 });
  // The stage lies at 1376 - 1300 = 76 and 244 - 200 = 44, with the size of the target.
  expect(findBox('.edge-native-stage')).toEqual({ x: 76, y: 44, width: 64, height: 437 });
  expect(document.querySelector('.edge-drag-ghost')).toBeNull();

  const release = await openSurface('release', { dragSettlement: SETTLEMENT });
  await expect.poll(release.getActions).toContainEqual({ action: 'release-ready', id: 3 });
  // Here the source viewport counts: 700 - 650 = 50 and 300 - 280 = 20.
  expect(findBox('.edge-drag-ghost')).toEqual({ x: 50, y: 20, width: 48, height: 48 });
});

test('only the window with the rail shows the logo under the pointer', async () => {
  const start = { dragging: true, dragBall: { x: 30, y: 40 } };
  await openSurface('panel', start);
  await openSurface('rail', start);
  await expect.poll(() => document.querySelectorAll('.edge-drag-ball')).toHaveLength(1);
});
