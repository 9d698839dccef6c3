import { useTranslation } from 'react-i18next';
import { BOARD_ORIGINAL_NOTE, type BoardThought } from '../../records/card/boardItem';
import { isStoragePath } from '../../records/card/isStoragePath';
import { readLinkFacts } from '../../records/card/linkFacts';
import { TextField } from '../../ui/TextField';
import type { BoardCardProps } from '../cardProps';
import { CardTextField } from './CardTextField';
import { LazyImage } from './LazyImage';

type CardEditFormProps = {
  card: BoardCardProps;
  isWide: boolean;
  /** Where the caret stands at first; null for the end of the text. */
  caretOffset: number | null;
};

/** The text fields that replace the content of a card while it is edited. */
export function CardEditForm({ card, isWide, caretOffset }: CardEditFormProps) {
  const { t } = useTranslation();
  const { item } = card;
  const title = (name: string, isFirst = false) => (
    <CardTextField
      autoFocus={isFirst}
      value={card.editTitle}
      // A title has a single line, also when several lines are pasted into it.
      onChange={(event) => card.setEditTitle(event.target.value.replace(/[\r\n]+/g, ' '))}
      enterKeyHint="done"
      aria-label={name}
      placeholder={name}
      className="mb-2 font-semibold text-body"
    />
  );

  if (item.type === 'text') {
    // Details of a link stay with the card, also after the link was deleted.
    const hasTitle = item.metadata && (readLinkFacts(item).showsLink || item.metadata.titleEdited);
    return (
      <>
        {hasTitle && title(t('pasteBoard.item.linkTitle'))}
        <CardTextField
          autoFocus
          initialCaretOffset={caretOffset}
          value={card.editText}
          onChange={(event) => card.setEditText(event.target.value)}
          aria-label={t('pasteBoard.permalink.detail')}
          data-board-mention="boardText"
          data-board-exclude={String(item.id)}
          className={`leading-relaxed ${isWide ? 'text-[16px]' : 'text-[14px]'}`}
        />
      </>
    );
  }

  const isStored = isStoragePath(item.content);
  const hasSource =
    item.sourceUrl || isStored || /^https?:/i.test(item.content) || card.editSourceUrl;
  return (
    <>
      <LazyImage
        {...(isStored ? { storagePath: item.content } : { src: item.content })}
        alt={item.filename}
        className="mb-3 max-h-60 overflow-hidden rounded-note"
      />
      {title(t('pasteBoard.item.title'), true)}
      {hasSource && (
        <TextField
          label={t('pasteBoard.item.sourceLink')}
          value={card.editSourceUrl}
          onChange={(event) => card.setEditSourceUrl(event.target.value)}
        />
      )}
    </>
  );
}

type ThoughtFieldProps = { card: BoardCardProps; thought: BoardThought; place: number };

/** The text field of a thought while its whole card is edited. */
export function CardThoughtField({ card, thought, place }: ThoughtFieldProps) {
  const { t } = useTranslation();
  const isNote = thought.id === BOARD_ORIGINAL_NOTE;
  const edited = card.editThoughts.find(({ id }) => id === thought.id) ?? thought;
  const change = (content: string) => {
    if (isNote) return card.setEditNote(content);
    card.setEditThoughts((thoughts) =>
      thoughts.map((other) => (other.id === thought.id ? { ...other, content } : other)),
    );
  };
  return (
    <CardTextField
      value={isNote ? card.editNote : edited.content}
      onChange={(event) => change(event.target.value)}
      aria-label={`${t('pasteBoard.thoughts.edit')} ${place + 1}`}
      data-board-mention="boardThought"
      data-thought-id={thought.id}
      className="min-h-0! text-note"
      data-board-exclude={String(card.item.id)}
    />
  );
}
