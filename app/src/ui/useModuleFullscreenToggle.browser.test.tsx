/*
 * Checks in a real browser how a module moves between its card and the whole window. The test page
 * keeps one state, the module that fills the window, and builds both views with the same function.
 * The card stays mounted while the large view comes and goes. The toggle from the hook changes
 * that state, and the tests then read focus, caret, scroll lock and animations from the page.
 */
import { CalendarIcon } from 'lucide-react';
import { type ReactNode, useRef, useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { useSessionDraft } from '../hooks/useSessionDraft';
import { ModuleTitleToggle } from './ModuleTitleToggle';
import { SegmentedControl } from './SegmentedControl';
import { useModuleFullscreenToggle } from './useModuleFullscreenToggle';

function NewTask() {
  const [text, setText, , attach] = useSessionDraft('nefo-calendar-input-draft');
  return (
    <input
      ref={attach}
      aria-label="New task"
      value={text}
      onChange={({ target }) => setText(target.value)}
    />
  );
}

function Dashboard() {
  const [maximized, maximize] = useState<string | null>(null);
  const card = useRef<HTMLDivElement>(null);
  const full = useRef<HTMLDivElement>(null);
  const toggle = useModuleFullscreenToggle(maximized, maximize, card, full);
  // The label also names the title button, so a test can tell the two views apart. `next` is the
  // state that this button asks for.
  const calendar = (label: string, next: string | null): ReactNode => (
    <>
      <ModuleTitleToggle icon={CalendarIcon} onToggle={() => toggle(next)}>
        {label}
      </ModuleTitleToggle>
      <SegmentedControl
        label={label}
        value="month"
        onChange={() => {}}
        options={[
          { value: 'month', label: 'Month' },
          { value: 'week', label: 'Week' },
        ]}
      />
      <NewTask />
    </>
  );
  // An inert card can't take the focus, so the hook's synchronous render with null must come
  // before its focus call.
  return (
    <>
      <div ref={card} inert={maximized !== null} className="h-40 w-60">
        {calendar('Maximize', 'calendar')}
      </div>
      <div ref={full} className="fixed inset-0 empty:hidden">
        {maximized && calendar('Restore', null)}
      </div>
    </>
  );
}

const button = (name: string) => page.getByRole('button', { name });

test('a module grows into the window and back, and its title keeps the focus', async () => {
  // So slow that the test sees the middle of the movement even on a busy machine.
  const theme = document.documentElement.style;
  theme.setProperty('--motion-expand', '60s');
  theme.setProperty('--motion-collapse', '60s');
  const { container } = await render(<Dashboard />);
  const [card, full] = container.children as unknown as [HTMLElement, HTMLElement];
  await button('Maximize').click();
  expect(full.getAnimations()).toHaveLength(1);
  full.getAnimations()[0]?.finish();
  await expect.element(button('Restore')).toHaveFocus();
  await expect.element(document.body).toHaveStyle({ overflow: 'hidden' });

  await button('Restore').click();
  const copy = document.querySelector('body > [aria-hidden]') as HTMLElement;
  await expect.element(button('Maximize')).toHaveFocus();
  // The copy is still on the page here, so this would fail if it took the checked state from the
  // card.
  expect(card.querySelector<HTMLInputElement>('[value=month]')?.checked).toBe(true);
  await expect.element(document.body).not.toHaveStyle({ overflow: 'hidden' });
  copy.getAnimations()[0]?.finish();
  await expect.poll(() => copy.isConnected).toBe(false);
  theme.cssText = '';
});

test('whoever writes in a module goes on at the same place in its large view, and back', async () => {
  await render(<Dashboard />);
  await page.getByRole('textbox').click();
  // Three steps left from the end put the caret at 4, before "tea". "green " moves it to 10, where
  // "Chinese " must follow.
  await userEvent.keyboard('Buy tea{ArrowLeft>3/}');
  await button('Maximize').click();
  await userEvent.keyboard('green ');
  await button('Restore').click();
  await userEvent.keyboard('Chinese ');
  await expect.element(page.getByRole('textbox')).toHaveValue('Buy green Chinese tea');
});
