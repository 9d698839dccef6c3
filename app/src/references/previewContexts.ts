import { createContext } from 'react';

/** What a preview remembers of a card's page, so that going back to it shows it as it was left. */
export type PreviewViewState = { scrollTop?: number; expanded?: boolean };

/** Null outside of previews. Whoever shows the page writes to the object itself. */
export const PreviewViewStateContext = createContext<PreviewViewState | null>(null);

/**
 * Tells a preview that something which came out of it, as a floating player, goes on without it:
 * until that ends, what the preview shows stays on the page unseen. Null outside of previews.
 */
export const PreviewKeepAliveContext = createContext<
  ((key: string, isActive: boolean) => void) | null
>(null);

/**
 * Shows the preview again, which was closed meanwhile or gave way to another one. Null outside of
 * previews.
 */
export const PreviewReopenContext = createContext<(() => void) | null>(null);

/** Where a preview's screen can say something in the head of the panel. Null outside of previews. */
export const PreviewHeadContext = createContext<Element | null>(null);
