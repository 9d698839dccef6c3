/*
 * Draws a table with a kind of button in each row and a state in each column. Each row is a
 * function that takes the properties of one state and returns the button with them, and the render
 * calls it once for each entry of `SHOWN`. The `data-show` values take effect through the
 * selectors that `freezeStates` adds to the style sheets, so that has to run on the page too.
 */
import { EllipsisIcon, PlusIcon, RepeatIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '../Button';
import { Card } from '../Card';
import { CardHeader } from '../CardHeader';
import { Chip } from '../Chip';
import { ModuleHeaderButton } from '../ModuleHeaderButton';
import { ScrollArea } from '../ScrollArea';
import type { Samples } from './samples';

/**
 * What a state adds to a button: a marker for the styles, or the real `disabled` property, which
 * needs no imitation.
 */
type Show = { 'data-show'?: string; disabled?: boolean };
/**
 * One entry for each of the five grid columns, in the order of the headings in `texts.states`. The
 * grid fills up cell by cell, so an entry more or less here would shift all the rows after it.
 */
const SHOWN: Show[] = [
  {},
  { 'data-show': 'hover' },
  { 'data-show': 'focus-visible' },
  { 'data-show': 'active' },
  { disabled: true },
];

/** All buttons with their states side by side. */
export function PressCard({ texts }: { texts: Samples }) {
  // `show` is spread last, so that a state wins over a property of the same name set before it.
  const rows: ((show: Show) => ReactNode)[] = [
    (show) => <Button {...show}>{texts.start}</Button>,
    (show) => (
      <Button look="plain" {...show}>
        {texts.later}
      </Button>
    ),
    (show) => (
      <Button look="danger" {...show}>
        {texts.remove}
      </Button>
    ),
    (show) => (
      <Chip
        className="bg-yellow-100 text-yellow-900 dark:bg-yellow-900/30 dark:text-yellow-200"
        {...show}
      >
        {texts.add}
      </Chip>
    ),
    (show) => (
      <Chip
        aria-label={texts.add}
        className="border border-line-strong border-dashed bg-transparent text-muted"
        {...show}
      >
        <PlusIcon />
      </Chip>
    ),
    (show) => (
      <ModuleHeaderButton title={texts.more} {...show}>
        <EllipsisIcon />
      </ModuleHeaderButton>
    ),
    (show) => (
      <ModuleHeaderButton title={texts.more} tone="danger" {...show}>
        <EllipsisIcon />
      </ModuleHeaderButton>
    ),
    (show) => (
      <span className="inline-flex rounded-note bg-emerald-800 p-1">
        <ModuleHeaderButton title={texts.more} tone="overlay" {...show}>
          <RepeatIcon />
        </ModuleHeaderButton>
      </span>
    ),
  ];
  // `flatMap` puts the cells of all rows into one flat list, as the grid has no row elements: 8
  // rows with 5 states give 40 cells. A key joins both indices, such as "2 3" for the third row
  // and fourth state.
  return (
    <Card>
      <CardHeader title={texts.press} />
      <ScrollArea className="-mx-5 overflow-x-auto px-5 pb-2">
        <div className="grid min-w-max grid-cols-5 items-center justify-items-center gap-x-2 gap-y-4">
          {texts.states.map((state) => (
            <span key={state} className="text-hint text-muted">
              {state}
            </span>
          ))}
          {rows.flatMap((row, index) =>
            // biome-ignore lint/suspicious/noArrayIndexKey: the table never changes.
            SHOWN.map((show, state) => <span key={`${index} ${state}`}>{row(show)}</span>),
          )}
        </div>
      </ScrollArea>
    </Card>
  );
}
