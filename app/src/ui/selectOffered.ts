import type { FocusEvent } from 'react';

/**
 * Selects the name that a field offers, so that typing replaces it. A name that the user has typed stays as it is:
 * the field may get the focus back in the middle of it, as after a press on a button.
 */
export const selectOffered =
  (name: string) =>
  ({ target }: FocusEvent<HTMLInputElement>) => {
    if (target.value === name) target.select();
  };
