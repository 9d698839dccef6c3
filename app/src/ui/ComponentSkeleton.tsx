/** A grey placeholder for a module that is still loading. */
export function ComponentSkeleton() {
  return (
    <div
      aria-hidden="true"
      data-loading
      className="flex size-full flex-col gap-4 rounded-card border border-line bg-surface p-6 shadow-sm motion-safe:animate-pulse"
    >
      <div className="h-6 w-1/3 rounded-full bg-line" />
      <div className="min-h-0 flex-1 rounded-xl bg-line" />
    </div>
  );
}
