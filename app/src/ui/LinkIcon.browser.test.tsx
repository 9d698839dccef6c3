/*
 * Compares the icon of each link with that of a second link, so no case names an icon.
 */
import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { LinkIcon } from './LinkIcon';

test.each([
  ['MAILTO:mila@example.org', 'mailto:a'],
  ['', 'https://example.org'],
  ['no link at all', 'http://example.org'],
  ['obsidian://open', 'x-callback-url://run'],
  ['constructor:x', 'x-callback-url://run'],
])('%o has the icon of %s', async (url, same) => {
  // Covers capitals, missing schemes and unknown ones. `constructor` would find an inherited
  // property in a plain object.
  const { container } = await render([
    <LinkIcon key="a" url={url} />,
    <LinkIcon key="b" url={same} />,
  ]);
  const [icon, expected] = container.children;
  expect(icon?.outerHTML).toBe(expected?.outerHTML);
});
