/*
 * Renders a closed note in a real browser, once per theme, and lets axe measure the contrast of
 * its texts.
 */
import axe from 'axe-core';
import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { ClosedTask } from './ClosedTask';
import type { RowActions } from './rowActions';

test.each(['light', 'dark'])(
  'a note without a colour and its date can be read on a %s card',
  async (theme) => {
    document.documentElement.classList.toggle('dark', theme === 'dark');
    const { container } = await render(
      <div className="bg-surface p-4">
        <ClosedTask
          task={{ id: 1, text: 'Buy milk', dueDate: '2026-09-19' }}
          actions={{} as RowActions}
        />
      </div>,
    );
    const { violations, passes } = await axe.run(container, { runOnly: ['color-contrast'] });
    expect(violations).toEqual([]);
    // Texts that axe cannot judge are no violations either, so this makes sure that both the text
    // and the date were measured.
    expect(passes[0]?.nodes).toHaveLength(2);
  },
);
