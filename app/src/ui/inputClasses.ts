/** The classes of fields and editors. `ph-no-capture` keeps their texts out of the statistics. */
export const INPUT_CLASS =
  'ph-no-capture h-11 w-full rounded-control border border-line bg-sunken px-4 text-body text-ink transition placeholder:text-muted enabled:hover:border-line-strong disabled:cursor-not-allowed disabled:opacity-50 aria-invalid:border-danger coarse:text-base';

export const UNDERLINE_INPUT_CLASS =
  'ph-no-capture w-full min-w-0 border-line-strong border-b bg-transparent py-1 text-ink outline-hidden transition placeholder:text-muted focus:border-accent focus:shadow-[0_1px_var(--accent)] coarse:min-h-11 coarse:text-base';

export const EDITOR_PANEL_CLASS =
  'rounded-inner border border-line bg-surface p-3 text-ink shadow-card';
