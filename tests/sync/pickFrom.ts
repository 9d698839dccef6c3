export type PickOne = <Option>(options: readonly Option[]) => Option | undefined;

/** Picks at random, but always the same for the same seed. */
export function pickFrom(seed: number): PickOne {
  let state = (seed % 2_147_483_646) + 1;
  return (options) => {
    state = (state * 48_271) % 2_147_483_647;
    return options[state % options.length];
  };
}
