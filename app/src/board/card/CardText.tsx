import { useMemo } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { normalizeBulletText } from '../../records/card/bulletText';
import type { BoardCardProps } from '../cardProps';
import { createMarkdownComponents } from '../text/createMarkdownComponents';
import { MarkdownText } from '../text/MarkdownText';

type CardTextProps = Pick<BoardCardProps, 'item' | 'onShowImagePreview' | 'onToggleTask'> & {
  isWide: boolean;
  /** Shows the text as it was written, not as Markdown. */
  isPlain?: boolean;
};

/** The text that the user wrote. */
export function CardText({
  item,
  isWide,
  isPlain = false,
  onShowImagePreview,
  onToggleTask,
}: CardTextProps) {
  const latest = useStableFunctions({ onShowImagePreview, onToggleTask });
  const components = useMemo(
    () =>
      createMarkdownComponents({
        itemId: item.id,
        useEnhancedTypography: isWide,
        codeTextClass: isWide ? 'text-[14px]' : 'text-[12px]',
        ...latest,
      }),
    [item.id, isWide, latest],
  );
  // As Markdown, a text that consists of "#" alone would be an empty heading.
  const isText = isPlain || /^#+$/.test(item.content.trim());
  return (
    <div
      className={`analytics-card-content ph-no-capture wrap-anywhere leading-relaxed *:first:mt-0 *:last:mb-0 ${isWide ? 'text-[16px]' : 'text-[14px]'} ${isText ? 'whitespace-pre-wrap' : ''}`}
    >
      {isText ? (
        item.content
      ) : (
        <MarkdownText components={components}>{normalizeBulletText(item.content)}</MarkdownText>
      )}
    </div>
  );
}
