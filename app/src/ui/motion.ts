export type Motion = { duration: number; easing: string };

/** The duration and curve of a movement, from the theme's styles. 0 if the user wants less motion. */
export function motion(name: 'enter' | 'leave' | 'expand' | 'collapse'): Motion {
  const theme = getComputedStyle(document.documentElement);
  const time = theme.getPropertyValue(`--motion-${name}`);
  return {
    // The build may shorten `240ms` to `.24s`.
    duration: Number.parseFloat(time) * (time.endsWith('ms') ? 1 : 1000),
    easing: theme.getPropertyValue(`--ease-${name}`),
  };
}

/** Whether large surfaces appear at once: if the user wants that, and on phones, where they stutter. */
export function prefersReducedEffects(): boolean {
  return matchMedia('(prefers-reduced-motion: reduce), (hover: none) and (pointer: coarse)')
    .matches;
}
