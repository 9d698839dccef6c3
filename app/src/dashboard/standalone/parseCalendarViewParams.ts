/** The calendar's first view as given in the address, for example `?view=days&days=3`. */
export function parseCalendarViewParams(query: string) {
  const params = new URLSearchParams(query);
  const view = VIEWS.find((view) => view === params.get('view'));
  const days = Number(params.get('days'));
  const isCount = view === 'days' && Number.isInteger(days) && days >= 1 && days <= 7;
  return { initialView: view, initialDayCount: isCount ? days : undefined };
}

const VIEWS = ['month', 'week', 'days'] as const;
