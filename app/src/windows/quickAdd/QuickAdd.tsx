/*
 * Renders the quick-add window: a text field, and below it a grid of rows that the hook derives
 * from the text. Typing, a search chip and the clear button all change the text through the hook's
 * `type`, which puts the selection back on the first row. Focus stays in the field while an index
 * marks the active row, so the window's key listener acts on that row rather than on a focused
 * element. The shell window follows the measured height of the content.
 */
import { SearchIcon, XIcon } from 'lucide-react';
import { useDeferredValue, useLayoutEffect, useRef } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import { useKeyDown } from '../../hooks/useKeyDown';
import { Chip } from '../../ui/Chip';
import { closeWindow } from './firstKeys';
import { QuickAddResult } from './QuickAddResult';
import { useQuickAdd } from './useQuickAdd';
import { useQuickAddTheme } from './useQuickAddTheme';

/**
 * The window for adding a task from any application. It also finds earlier tasks. Its texts are Chinese,
 * whatever language the user has chosen.
 */
export function QuickAdd() {
  useQuickAddTheme();
  const quickAdd = useQuickAdd();
  const { text, type, rows, activeIndex, recentSearches } = quickAdd;
  const field = useRef<HTMLInputElement>(null);
  const list = useRef<HTMLTableSectionElement>(null);

  // Focused before the first frame, as the user may already be typing.
  useLayoutEffect(() => field.current?.focus(), []);

  // Wraps at both ends. With 5 rows, a step of -1 from index 0 gives (0 - 1 + 5) % 5 = 4; without
  // the added length the remainder would be negative.
  function moveSelection(step: number) {
    if (!rows.length) return;
    const next = (activeIndex + step + rows.length) % rows.length;
    quickAdd.setActiveIndex(next);
    // The table body holds one element per row in the order of `rows`, so the index finds it. The
    // drawn list is deferred and may be shorter for a moment, which the `?.` allows for.
    list.current?.children[next]?.scrollIntoView({ block: 'nearest' });
  }

  // Tells whether the key was used here, so that the browser's own action is stopped only then.
  // The order of the cases matters: in a blank field the first ArrowDown opens the history, and
  // only the next one moves the selection. Enter on a button is left to the browser, which presses
  // that button.
  function pressKey({ key, repeat, target }: KeyboardEvent): boolean {
    const active = rows[activeIndex];
    if (key === 'Escape') closeWindow();
    else if (key === 'ArrowUp') moveSelection(-1);
    else if (key === 'ArrowDown' && !text.trim() && !quickAdd.isHistoryVisible)
      quickAdd.showHistory();
    else if (key === 'ArrowDown') moveSelection(1);
    else if (key !== 'Enter' || target instanceof HTMLButtonElement) return false;
    else if (active && !repeat) quickAdd.submitItem(active);
    // A held Enter, or Enter without a row, gets here too. Nothing is submitted, but the key
    // counts as used.
    return true;
  }
  useKeyDown((event) => {
    if (pressKey(event)) event.preventDefault();
  });

  // The clear button lies outside the area that keeps the focus in the field, so the focus is put
  // back here.
  function search(query: string) {
    type(query);
    field.current?.focus();
  }

  const results = rows.length > 0 && (
    // Keeps the focus in the field, whatever is pressed here.
    <div
      onMouseDownCapture={(event) => event.preventDefault()}
      className="custom-scrollbar max-h-65 overflow-y-auto border-line border-t px-3 py-3 [-webkit-app-region:no-drag]"
    >
      {recentSearches.length > 0 && (
        <div className="sticky -top-3 -mt-3 flex gap-1.5 overflow-hidden bg-surface py-2">
          {recentSearches.map(({ query, count }) => {
            // A press on the chip whose query is already in the field clears the search instead of
            // repeating it.
            const isCurrent = query === text.trim();
            return (
              <Chip
                key={query}
                aria-pressed={isCurrent}
                onClick={() => search(isCurrent ? '' : query)}
                className="min-h-7 min-w-0 max-w-32 gap-1.5 px-2.5 py-0 text-hint aria-pressed:bg-accent-soft aria-pressed:text-accent-ink"
              >
                <span className="truncate">{query}</span>
                <span className="tabular-nums">{count}</span>
              </Chip>
            );
          })}
        </div>
      )}
      {/* biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: the rows hold checkboxes, which a `listbox` may not have. */}
      <table role="grid" id="results" aria-label="结果" className="block">
        <tbody ref={list} className="block">
          {rows.map((row, index) => (
            <QuickAddResult
              key={'id' in row ? `${row.source} ${row.id}` : 'new'}
              id={`result-${index}`}
              row={row}
              isActive={index === activeIndex}
              // `onMouseEnter` would also fire for rows that appear below a resting pointer.
              onMouseMove={() => quickAdd.setActiveIndex(index)}
              onClick={() => quickAdd.submitItem(row)}
              onComplete={quickAdd.completeItem}
            />
          ))}
        </tbody>
      </table>
    </div>
  );
  // A letter shows in the next frame, and what it finds after that.
  const shownResults = useDeferredValue(results);

  return (
    <main
      ref={syncWindowHeight}
      className="overflow-hidden rounded-inner border border-line-strong bg-surface text-ink [-webkit-app-region:drag]"
    >
      <h1 className="sr-only">快速新增任务</h1>
      <div className="flex h-20 items-center gap-3 ps-6 pe-4">
        <SearchIcon className="size-5 shrink-0 text-muted" />
        <input
          ref={field}
          id="task-input"
          role="combobox"
          aria-expanded={rows.length > 0}
          aria-haspopup="grid"
          aria-controls="results"
          aria-activedescendant={rows.length ? `result-${activeIndex}` : undefined}
          aria-label="捕捉一个想法"
          autoComplete="off"
          placeholder={quickAdd.placeholder}
          value={text}
          onChange={({ target }) => type(target.value)}
          className="h-full min-w-0 flex-1 text-xl outline-none [-webkit-app-region:no-drag] placeholder:text-muted"
        />
        <button
          type="button"
          aria-label="清空搜索"
          onClick={() => (text.trim() ? search('') : closeWindow())}
          className="press grid size-9 shrink-0 place-items-center rounded-full text-muted [-webkit-app-region:no-drag] hover:bg-sunken hover:text-ink"
        >
          <XIcon className="size-4" />
        </button>
      </div>
      {shownResults}
    </main>
  );
}

/** Makes the window as high as its content. */
function syncWindowHeight(content: HTMLElement) {
  // The observer also reports once after `observe`, so the first height is sent without a change
  // in size.
  const observer = new ResizeObserver(() => {
    // Rounded up, as a window of 211 pixels would cut off content that is 211.2 high.
    const height = Math.ceil(content.getBoundingClientRect().height);
    void getDesktopBridge()?.quickAddSetHeight?.({ height });
  });
  observer.observe(content);
  // React runs this when the element goes away. The ref function lives outside the component and
  // so stays the same, which keeps React from replacing the observer at each render.
  return () => observer.disconnect();
}
