import axe from 'axe-core';
import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { Catalogue } from './Catalogue';
import { freezeStates } from './freezeStates';

test('every control can be read and named, in every state, both themes and both languages', async () => {
  freezeStates();
  const { container } = await render(<Catalogue />);
  const { violations } = await axe.run(container);
  expect(
    violations.map(({ id, nodes }) => [
      id,
      nodes.map(({ html, failureSummary }) => [html, failureSummary]),
    ]),
  ).toEqual([]);
});
