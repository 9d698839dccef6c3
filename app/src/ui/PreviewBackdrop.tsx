/*
 * Renders one fixed layer over the whole page that stays in place in both states and fades between
 * clear and dimmed as `active` changes.
 */
import { prefersReducedEffects } from './motion';

type PreviewBackdropProps = {
  active: boolean;
  className?: string;
  enterDuration?: number;
  exitDuration?: number;
};

/** Dims the page behind an overlay. The pointer passes through it. */
export function PreviewBackdrop({
  active,
  className = '',
  enterDuration,
  exitDuration,
}: PreviewBackdropProps) {
  // Reduced effects win over both durations and give `0ms`. A duration that is left out stays
  // undefined, so no inline style is set and the duration from the classes applies.
  const time = prefersReducedEffects() ? 0 : active ? enterDuration : exitDuration;
  return (
    <div
      aria-hidden="true"
      style={{ transitionDuration: time === undefined ? undefined : `${time}ms` }}
      className={`pointer-events-none fixed inset-0 bg-slate-900/15 transition-opacity dark:bg-slate-950/60 ${active ? 'duration-(--motion-enter) ease-enter starting:opacity-0' : 'opacity-0 duration-(--motion-leave) ease-leave'} ${className}`}
    />
  );
}
