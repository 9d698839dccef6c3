/*
 * Runs tables of addresses through three functions: what may be opened, what is found in a text,
 * and what looks like a picture.
 */
import { expect, test } from 'vitest';
import { extractUrl, isLikelyImageUrl, sanitizeExternalUrl } from './urlUtils';

// `example.org` gives null because it does not parse without a scheme.
test.each([
  ['HTTPS://Example.org/a b', 'https://example.org/a%20b'],
  ['obsidian://open?vault=x', 'obsidian://open?vault=x'],
  ['javascript:alert(1)', null],
  ['data:text/html,x', null],
  ['file:///etc/passwd', null],
  ['example.org', null],
  ['', null],
])('%j may be opened as %j', (address, opened) => {
  expect(sanitizeExternalUrl(address)).toBe(opened);
});

test.each([
  ['看看https://example.org/a?b=c 和 http://other.example', 'https://example.org/a?b=c'],
  ['1http://example.org', 'http://example.org'],
  ['12:// or http:// alone', null],
])('%j holds %j', (text, address) => {
  expect(extractUrl(text)).toBe(address);
});

// `w=200` counts only together with a known picture host; neither is enough alone.
test.each([
  ['data:image/png;base64,AAAA', true],
  ['https://example.org/photo.JPEG?size=2', true],
  ['https://example.org/photo?fm=webp', true],
  ['https://example.org/photo?w=200', false],
  ['https://images.example.org/photo?w=200', true],
  ['https://images.example.org/photo', false],
  ['https://shop.imgix.net/photo?auto=compress,format', true],
  ['ftp://example.org/photo.png', false],
  ['/uploads/photo.png', true],
  ['/uploads/photo?format=png&x=1', true],
  ['  ', false],
  [null, false],
])('%j is probably a picture: %j', (address, is) => {
  expect(isLikelyImageUrl(address)).toBe(is);
});
