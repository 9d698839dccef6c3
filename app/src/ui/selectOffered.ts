import type { FocusEvent } from 'react';

/**
 * Selects the name that a field offers, so that typing replaces it. A name that the user has typed stays as it is:
 * the field gets the focus again whenever the user comes back to the window.
 */
export const selectOffered =
  (name: string) =>
  ({ target }: FocusEvent<HTMLInputElement>) => {
    if (target.value === name) target.select();
  };
