export type CalendarDay = {
  date: Date;
  day: number;
  isInMonth: boolean;
  /** Set for a day outside of the view that a swipe is about to show. */
  isBeside?: boolean;
};

/** Whole weeks from Monday that hold the month of the date. */
export function getMonthGrid(month: Date): CalendarDay[] {
  const first = new Date(month.getFullYear(), month.getMonth(), 1);
  const before = (first.getDay() + 6) % 7;
  const daysInMonth = new Date(month.getFullYear(), month.getMonth() + 1, 0).getDate();
  const length = Math.ceil((before + daysInMonth) / 7) * 7;
  return getDaysFrom(new Date(first.getFullYear(), first.getMonth(), 1 - before), length).map(
    (cell) => ({ ...cell, isInMonth: cell.date.getMonth() === first.getMonth() }),
  );
}

export function getDaysFrom(start: Date, count: number): CalendarDay[] {
  return Array.from({ length: count }, (_, index) => {
    const date = new Date(start.getFullYear(), start.getMonth(), start.getDate() + index);
    return { date, day: date.getDate(), isInMonth: true };
  });
}

export function getMonday(date: Date): Date {
  const sinceMonday = (date.getDay() + 6) % 7;
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() - sinceMonday);
}
