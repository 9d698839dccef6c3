import { lazyWithRetry } from '../../services/lazyWithRetry';
import type { MarkdownProps } from './Markdown';

/** The renderer is large: until it is there, a text is shown as it was written. */
export const MarkdownText = lazyWithRetry(
  () => import('./Markdown'),
  'markdown',
  ({ children }: MarkdownProps) => (
    <div className="whitespace-pre-wrap wrap-anywhere">{children}</div>
  ),
);
