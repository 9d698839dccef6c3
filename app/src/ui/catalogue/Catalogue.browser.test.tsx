/*
 * Renders the whole catalogue and lets axe-core examine it, so a control that is added to one of
 * its cards is checked without a new test.
 */
import axe from 'axe-core';
import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { Catalogue } from './Catalogue';
import { freezeStates } from './freezeStates';

test('every control has a name and readable colours in every state, theme and language', async () => {
  freezeStates();
  const { container } = await render(<Catalogue />);
  const { violations } = await axe.run(container);
  // Reduced to rule, element and reason, so that a failure prints what to look for.
  expect(
    violations.map(({ id, nodes }) => [
      id,
      nodes.map(({ html, failureSummary }) => [html, failureSummary]),
    ]),
  ).toEqual([]);
});
