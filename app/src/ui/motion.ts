export type Motion = { duration: number; easing: string };

/** A movement as the theme describes it; who asks for no motion gets a time of 0. */
export function motion(name: 'enter' | 'leave' | 'expand' | 'collapse'): Motion {
  const theme = getComputedStyle(document.documentElement);
  const time = theme.getPropertyValue(`--motion-${name}`);
  return {
    // The build may shorten 240ms to .24s.
    duration: Number.parseFloat(time) * (time.endsWith('ms') ? 1 : 1000),
    easing: theme.getPropertyValue(`--ease-${name}`),
  };
}

/** Whether whole surfaces appear at once: on request, and on phones, where they would stutter. */
export function prefersReducedEffects(): boolean {
  return matchMedia('(prefers-reduced-motion: reduce), (hover: none) and (pointer: coarse)')
    .matches;
}
