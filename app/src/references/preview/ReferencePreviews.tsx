import type { ComponentType } from 'react';
import { afterFirstScreen } from '../../services/afterFirstScreen';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import type { PlaySound } from '../../services/useSound';
import { type Preview, usePreviewStack } from './usePreviewStack';

/** What shows a card, and what shows a task. */
export type PreviewScreens = Record<
  Preview['kind'],
  ComponentType<{ id: string; playSound: PlaySound }>
>;

const PreviewPanel = lazyWithRetry(() => import('./PreviewPanel'), 'reference-preview', null);
afterFirstScreen.then(PreviewPanel.preload);

/** Shows what a link leads to over the page, which stays as it is. */
export function ReferencePreviews({ screens }: { screens: PreviewScreens }) {
  const stack = usePreviewStack();
  return stack.previews.length > 0 && <PreviewPanel {...stack} screens={screens} />;
}
