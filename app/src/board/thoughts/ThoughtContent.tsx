/*
 * Shows a stored thought: its text as Markdown, its pictures below and, if it can be edited, a
 * button over the whole that lets the pointer through. That button and a double click on the text
 * both end in `onEdit`, and a picture passes on its own double click. Ticking a box goes another
 * way: one line of the raw text is changed, and the whole new text is given to `onChange`.
 */
import { type MouseEvent, useMemo } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { BoardItem, BoardThought } from '../../records/card/boardItem';
import { normalizeBulletText } from '../../records/card/bulletText';
import type { ImageItem } from '../cardProps';
import { createThoughtImageItem } from '../gallery/galleryImages';
import { createMarkdownComponents } from '../text/createMarkdownComponents';
import { MarkdownText } from '../text/MarkdownText';
import { ThoughtPicture } from './ThoughtPicture';

type ThoughtContentProps = {
  item: BoardItem;
  thought: BoardThought;
  /** The name of the button that edits the thought, such as "Edit 2". */
  label: string;
  /** Without it the thought can only be read. */
  onEdit?: (event: MouseEvent) => void;
  onChange?: (text: string) => void;
  onShowImagePreview: (image: ImageItem) => void;
};

export function ThoughtContent({
  item,
  thought,
  label,
  onEdit,
  onChange,
  onShowImagePreview,
}: ThoughtContentProps) {
  const { content } = thought;
  const latest = useStableFunctions({
    onShowImagePreview,
    // `checked` is the state before the press, so it is turned round here: `false` writes `[x]`.
    tick: (_item: unknown, _text: string, checked: boolean, line: number) =>
      onChange?.(tickLine(content, line, !checked)),
  });
  // Only whether there is an `onChange` matters to the components, so a new function from the
  // parent is no reason to rebuild them.
  const canChange = Boolean(onChange);
  const components = useMemo(
    () =>
      createMarkdownComponents({
        itemId: item.id,
        onShowImagePreview: latest.onShowImagePreview,
        onToggleTask: canChange ? latest.tick : undefined,
      }),
    [item.id, latest, canChange],
  );
  // Markdown takes `##` alone for a heading without words, which would leave nothing to see.
  const isOnlyMarks = /^#+$/.test(content.trim());

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the button inside does the same for the keyboard.
    <div
      data-thought-id={thought.id}
      className="ph-no-capture relative touch-manipulation rounded-control text-note"
      // Keeps the second press of a double click from selecting a word.
      onMouseDown={(event) => {
        if (onEdit && event.detail > 1) event.preventDefault();
      }}
      onDoubleClick={(event) => {
        // A double click on a picture has already called `onEdit` and would do so twice.
        if (!(event.target as Element).closest('a, button, input, img')) onEdit?.(event);
      }}
    >
      <div className="*:first:mt-0 *:last:mb-0">
        {isOnlyMarks ? (
          content
        ) : (
          <MarkdownText components={components}>{normalizeBulletText(content)}</MarkdownText>
        )}
        {thought.images?.map((image, place) => (
          <ThoughtPicture
            key={image.id ?? place}
            image={image}
            label={`${label} · ${image.name ?? ''}`}
            onEdit={onEdit}
            onShow={() => onShowImagePreview(createThoughtImageItem(item, thought, image, place))}
          />
        ))}
      </div>
      {onEdit && (
        <button
          type="button"
          aria-label={label}
          onClick={onEdit}
          data-row-start
          className="pointer-events-none absolute -inset-x-1 inset-y-0 rounded-control outline-offset-0"
        />
      )}
    </div>
  );
}

/** Changes the box in this line only, since other lines may contain the same words. */
function tickLine(text: string, line: number, checked: boolean): string {
  const lines = text.replace(/\r\n?/g, '\n').split('\n');
  // Without the `g` flag, brackets further on in the same line stay as they are.
  lines[line - 1] = lines[line - 1]?.replace(/\[[ xX]\]/, checked ? '[x]' : '[ ]') ?? '';
  return lines.join('\n');
}
