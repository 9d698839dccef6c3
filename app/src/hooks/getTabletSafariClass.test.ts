/*
 * Checks which devices get the class, each case differing from the iPad in what should rule it
 * out.
 */
import { expect, test } from 'vitest';
import { getTabletSafariClass } from './getTabletSafariClass';

const SAFARI = 'Mozilla/5.0 (Macintosh) AppleWebKit/605.1.15 Version/18.5 Safari/605.1.15';
/**
 * Half a screen is only 507 wide, below the limit of 600, so the platform and touch points must
 * decide.
 */
const ipad = {
  userAgent: SAFARI,
  platform: 'MacIntel',
  maxTouchPoints: 5,
  innerWidth: 507,
  innerHeight: 1024,
};
const phone = { ...ipad, platform: 'iPhone', innerWidth: 932, innerHeight: 430 };

test.each([
  ['an iPad with a split screen', ipad, 'is-tablet-safari-reduced-effects'],
  ['a Mac', { ...ipad, maxTouchPoints: 0 }, ''],
  ['an iPhone in landscape', phone, ''],
  ['another browser on an iPad', { ...ipad, userAgent: `${SAFARI} CriOS/138.0` }, ''],
])('%s', (_, device, className) => {
  expect(getTabletSafariClass(device)).toBe(className);
});
