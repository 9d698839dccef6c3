import type { ComponentType } from 'react';
import { afterFirstScreen } from '../../services/afterFirstScreen';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import type { PlaySound } from '../../services/useSound';
import { type Preview, usePreviewStack } from './usePreviewStack';

/** The components that show a card and a task. */
export type PreviewScreens = Record<
  Preview['kind'],
  ComponentType<{ id: string; playSound: PlaySound }>
>;

const PreviewPanel = lazyWithRetry(() => import('./PreviewPanel'), 'reference-preview', null);
afterFirstScreen().then(PreviewPanel.preload);

/** Shows the cards and tasks that links open, above the page. */
export function ReferencePreviews({ screens }: { screens: PreviewScreens }) {
  const stack = usePreviewStack();
  return stack.previews.length > 0 && <PreviewPanel {...stack} screens={screens} />;
}
