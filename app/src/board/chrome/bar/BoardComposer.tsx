/*
 * Renders the board's input bar, where text is typed or pasted to become cards, and the note that
 * replaces it in the archive. The text itself is kept by the board and comes in as `input`, so
 * typing, a failed paste and sending all go through the callbacks in the props. A form submit goes
 * to `addItem`, while a pasted link goes straight to `addItemFromText`.
 */
import { ArrowUpIcon } from 'lucide-react';
import type { ClipboardEvent, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ReferenceTextEditor } from '../../../references/editor/ReferenceTextEditor';
import { ComposerInput, composerFormClass } from '../../../ui/ComposerInput';
import { extractUrl } from '../../../utils/urlUtils';
import { ImageInputButton } from '../../capture/ImageInputButton';
import type { BoardState } from '../../useBoard';

type BoardComposerProps = BoardState['commandBarProps'] & { className: string };

export function BoardComposer({
  input,
  setInput,
  draftInputRef,
  addItem,
  addItemFromText,
  onAddImage,
  isTouchDevice,
  className,
}: BoardComposerProps) {
  const { t } = useTranslation();
  // Whitespace alone counts as empty, for the button, for sending and for pasting.
  const isBlank = !input.trim();

  /** A pasted link becomes a card at once, without Enter, if the composer is empty. */
  const paste = (event: ClipboardEvent<HTMLInputElement | HTMLTextAreaElement>) => {
    const text = event.clipboardData.getData('text/plain').trim();
    // The link has to be the whole pasted text. A link with a word before it is pasted as usual,
    // to be edited first.
    if (!text || !isBlank || extractUrl(text) !== text) return;
    event.preventDefault();
    // The browser's own paste is already cancelled here, so a link that was not added has to be
    // put into the field by hand. It replaces at most whitespace.
    if (!addItemFromText(text)) setInput(text);
  };

  return (
    <ComposerInput
      multiline
      editor={ReferenceTextEditor}
      inputRef={draftInputRef}
      value={input}
      onChange={({ target }) => setInput(target.value)}
      onSubmit={(event) => {
        if (!isBlank) addItem(event);
      }}
      placeholder={t(
        isTouchDevice
          ? 'pasteBoard.inputPlaceholderShort'
          : 'pasteBoard.inputPlaceholderWithShortcut',
      )}
      inputProps={{
        'data-board-mention': 'boardInput',
        onPaste: paste,
      }}
      inputClassName={`max-h-50! ${className}`}
      beforeButton={
        <ImageInputButton label={t('pasteBoard.actions.addImage')} onAddImage={onAddImage} />
      }
      button={<ArrowUpIcon className="size-4" />}
      buttonProps={{ title: t('common.send') }}
      buttonDisabled={isBlank}
    />
  );
}

/**
 * Covers the composer in the archive, where no cards can be added, with a note. The composer keeps its
 * height below.
 */
export function ArchivedComposerOverlay({
  archived,
  children,
}: {
  /**
   * While true, the children stay mounted but can't be seen, focused or read out.
   */
  archived: boolean;
  children: ReactNode;
}) {
  const { t } = useTranslation();
  return (
    <div className="grid grid-cols-[minmax(0,1fr)] *:col-start-1 *:row-start-1">
      <div inert={archived} aria-hidden={archived} className={archived ? 'invisible' : ''}>
        {children}
      </div>
      {archived && (
        <div role="status" className={`items-center! text-muted text-note ${composerFormClass}`}>
          {t('pasteBoard.archiveUsageHint')}
        </div>
      )}
    </div>
  );
}
