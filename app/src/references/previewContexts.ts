import { createContext } from 'react';

/** The state of a card's page in a preview, which is restored when the user goes back to it. */
export type PreviewViewState = { scrollTop?: number; expanded?: boolean };

/** Null outside of previews. The component that shows the card changes the object itself. */
export const PreviewViewStateContext = createContext<PreviewViewState | null>(null);

/**
 * Tells a preview that something that was opened in it goes on, for example a floating player. Until
 * that ends, the closed preview stays on the page, invisibly. Null outside of previews.
 */
export const PreviewKeepAliveContext = createContext<
  ((key: string, isActive: boolean) => void) | null
>(null);

/** Shows the preview again after it was closed or replaced by another one. Null outside of previews. */
export const PreviewReopenContext = createContext<(() => void) | null>(null);

/**
 * The element in the panel's head in which the content of a preview can show something. Null outside of
 * previews.
 */
export const PreviewHeadContext = createContext<Element | null>(null);
