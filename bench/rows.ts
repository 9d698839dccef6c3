/** One measurement. All with the same name form one line of the table. */
export type Row = {
  what: string;
  measured?: number;
  /** The least that any application would need for this. */
  floor?: number;
  goal?: number;
  /** `frames` per second is the only unit of which more is better. */
  unit?: 'ms' | 'kB' | 'frames' | '%' | '';
};

const FIGURES = ['measured', 'floor', 'goal'] as const;

export function printHeader() {
  printLine('', FIGURES);
}

/** Prints the median of each measurement, as other work of the machine may disturb single ones. */
export function printRows(rows: readonly Row[]) {
  for (const what of new Set(rows.map((row) => row.what))) {
    const runs = rows.filter((row) => row.what === what);
    const unit = runs[0]?.unit ?? 'ms';
    const [measured = 0, floor, goal] = FIGURES.map((figure) =>
      median(runs.flatMap((run) => run[figure] ?? [])),
    );
    const cells = [measured, floor, goal].map((value) =>
      value === undefined
        ? ''
        : `${value.toFixed(unit === 'ms' || unit === '%' ? 1 : 0)} ${unit}`.trimEnd(),
    );
    const excess = unit === 'frames' ? (goal ?? 0) - measured : measured - (goal ?? measured);
    printLine(what, [...cells, excess > 0 ? 'missed' : '']);
  }
}

function median(values: readonly number[]): number | undefined {
  return values.toSorted((a, b) => a - b)[values.length >> 1];
}

function printLine(what: string, cells: readonly string[]) {
  const line = cells.reduce((text, cell) => text + cell.padStart(12), what.padEnd(32));
  console.log(line.trimEnd());
}
