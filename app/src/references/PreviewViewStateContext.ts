import { createContext } from 'react';

/** What a preview remembers of a card's page, so that going back to it shows it as it was left. */
export type PreviewViewState = { scrollTop?: number; expanded?: boolean };

/** Null outside of previews. Whoever shows the page writes to the object itself. */
export const PreviewViewStateContext = createContext<PreviewViewState | null>(null);
