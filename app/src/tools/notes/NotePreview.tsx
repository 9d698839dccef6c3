/*
 * Renders the Markdown of a note with the board's components, but with its own links and pictures.
 * A link that parses as a reference becomes a chip that reports its target to `onOpen`, and other
 * links go through `openExternalLink`. Presses elsewhere bubble to the wrapper, which asks for
 * editing unless text is selected.
 */
import { type MouseEvent, type ReactNode, useContext, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import type { Components } from 'react-markdown';
import { createMarkdownComponents } from '../../board/text/createMarkdownComponents';
import { MarkdownText } from '../../board/text/MarkdownText';
import { getTaskReferenceTitle } from '../../records/reference/getTaskReferenceTitle';
import {
  isOtherLocalAddress,
  parseReferenceUrl,
  type ReferenceTarget,
} from '../../records/reference/referenceLinks';
import { resolveReference } from '../../records/reference/resolveReference';
import { BoardItemsContext } from '../../references/BoardItemsContext';
import { LocalAddressLink } from '../../references/chips/LocalAddressLink';
import { ReferenceChip } from '../../references/chips/ReferenceChip';
import { ReferenceTasksContext } from '../../references/taskContexts';
import { openExternalLink } from '../../services/openExternalLink';

type NotePreviewProps = {
  children: string;
  onOpen: (target: ReferenceTarget) => void;
  onEdit: () => void;
};

/** A note as formatted text. A press on the text switches back to editing. */
export function NotePreview({ children, onOpen, onEdit }: NotePreviewProps) {
  // The memo keeps the component functions the same between renders. A new `a` function would be a
  // new component type to React and would remount each link, so `onOpen` should be stable too.
  const components = useMemo((): Components => {
    const board = createMarkdownComponents({ itemId: '', onShowImagePreview: () => {} });
    return {
      ...board,
      // The reference check comes first, so that only addresses it does not recognise are opened
      // as external links.
      a: ({ href = '', children }) => {
        const target = parseReferenceUrl(href);
        if (target)
          return (
            <NoteReference target={target} href={href} onOpen={onOpen}>
              {children}
            </NoteReference>
          );
        return (
          <a
            href={href}
            onClick={(event) => openExternalLink(event, href)}
            className="wrap-anywhere text-accent-ink underline underline-offset-3"
          >
            {children}
          </a>
        );
      },
      // Without the larger view that pictures on the board open.
      img: ({ src, alt }) => (
        <img
          src={src || undefined}
          alt={alt}
          referrerPolicy="no-referrer"
          className="max-w-full rounded-note"
        />
      ),
    };
  }, [onOpen]);

  // Where the browser returns no selection object, the comparison with `false` still lets the
  // press through to editing.
  const press = ({ target }: MouseEvent) => {
    // Clicks on links and chips bubble up to here as well. `closest` also finds the control when
    // the press hit an icon or text inside it, so opening a link does not start editing too.
    const isControl = (target as Element).closest('a, button, input, textarea, select');
    // A user who selects text wants to copy it, not to edit.
    if (!isControl && getSelection()?.isCollapsed !== false) onEdit();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: a button does the same.
    <div onClick={press} className="ph-no-capture min-h-full cursor-text text-body">
      <MarkdownText components={components}>{children}</MarkdownText>
    </div>
  );
}

type NoteReferenceProps = {
  target: ReferenceTarget;
  href: string;
  onOpen: NotePreviewProps['onOpen'];
  children: ReactNode;
};

/** A link to a card or a task, shown with its current title. */
function NoteReference({ target, href, onOpen, children }: NoteReferenceProps) {
  const { i18n } = useTranslation();
  const tasks = useContext(ReferenceTasksContext);
  const items = useContext(BoardItemsContext);
  const { kind, sourceId } = target;
  const source = resolveReference(target, tasks, items);
  // A local address of another origin may point to something unknown here, so it gets a link of
  // its own kind. An unresolved reference without such an address still becomes a chip.
  if (!source && isOtherLocalAddress(href)) {
    return <LocalAddressLink href={href}>{children}</LocalAddressLink>;
  }
  // `false` for a card, as only tasks have this detail.
  const detail =
    kind === 'task' && getTaskReferenceTitle(tasks, sourceId, '', i18n.language).detail;
  // The current title wins over the text written in the note. That text is the fallback when the
  // source is not found or has no title.
  return (
    <ReferenceChip
      kind={kind}
      title={source?.title || children}
      note={detail}
      iconOnly={false}
      href={href}
      data-note-reference=""
      onClick={(event) => {
        // Keeps the browser from following `href`, since `onOpen` handles the target.
        event.preventDefault();
        onOpen(target);
      }}
    />
  );
}
