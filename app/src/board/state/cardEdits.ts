import {
  BOARD_ORIGINAL_NOTE,
  type BoardItem,
  type BoardThought,
  type ThoughtImage,
} from '../../records/card/boardItem';
import { normalizeBulletText } from '../../records/card/bulletText';
import { isStoragePath } from '../../records/card/isStoragePath';
import { trimText } from '../../records/card/trimText';
import { mergeTexts } from '../../records/mergeTexts';
import { replaceShortLink } from '../../references/link-metadata/resolveShortVideoLink';

/** The fields of the form in which a card is edited. */
export type CardForm = {
  text: string;
  title: string;
  note: string;
  thoughts: readonly BoardThought[];
  sourceUrl: string;
};

/** A card in editing: the form as it was opened, and the form with what the user has typed since. */
export type CardDraft = {
  item: BoardItem;
  opened: CardForm;
  form: CardForm;
  /** The form as it was last stored while it stayed open. */
  stored?: CardForm;
  /** The form as it was when the caret came to its text, for Escape. Without it, that is `opened`. */
  first?: CardForm;
};

export function openCardForm(item: BoardItem): CardForm {
  const { type, content, metadata, filename, note = '', thoughts = [], sourceUrl } = item;
  const isAddress = isStoragePath(content) || /^https?:/i.test(content);
  return {
    text: content,
    title: metadata?.title || filename || '',
    note,
    thoughts: thoughts.filter((thought) => typeof thought.content === 'string'),
    sourceUrl: sourceUrl || (type === 'image' && isAddress ? content : ''),
  };
}

/** The texts in a form, which tell whether two forms differ for the user. */
export const readTexts = (form: CardForm) =>
  JSON.stringify(form, ['text', 'title', 'note', 'sourceUrl', 'thoughts', 'id', 'content']);

/** The form without the texts that the user has emptied, for which new ones may come from another window. */
export function withoutEmptied(opened: CardForm, form: CardForm): CardForm {
  const fill = (text: string, former: string) => (text.trim() ? text : former);
  const filled = {
    text: fill(form.text, opened.text),
    title: fill(form.title, opened.title),
    note: fill(form.note, opened.note),
    sourceUrl: fill(form.sourceUrl, opened.sourceUrl),
    thoughts: form.thoughts.map((thought) => ({
      ...thought,
      content: fill(thought.content, findThought(opened.thoughts, thought)?.content ?? ''),
    })),
  };
  return readTexts(filled) === readTexts(form) ? form : filled;
}

/** What the user has typed, together with all that has changed in the card since the form was opened. */
export function mergeCardForm(item: BoardItem, opened: CardForm, form: CardForm): CardForm {
  const { type, metadata, filenameModified } = item;
  const stored = openCardForm(item);
  const merge = (read: (form: CardForm) => string) =>
    mergeTexts(read(opened), read(stored), read(form));
  // A title that nobody has written, such as that of a page, gives way to the user's own.
  const isWritten = type === 'image' ? filenameModified : metadata?.titleEdited;
  return {
    // The look-up of a short link may have replaced it since the form was opened.
    text: merge(({ text }) => replaceShortLink(text, metadata)),
    title: isWritten || form.title === opened.title ? merge(({ title }) => title) : form.title,
    note: merge(({ note }) => note),
    sourceUrl: form.sourceUrl === opened.sourceUrl ? stored.sourceUrl : form.sourceUrl,
    thoughts: stored.thoughts.map((thought) => {
      const read = ({ thoughts }: CardForm) => findThought(thoughts, thought)?.content;
      const former = read(opened) ?? '';
      return { ...thought, content: mergeTexts(former, thought.content, read(form) ?? former) };
    }),
  };
}

/**
 * Applies what the user changed in the form to the card as it is stored now. All other fields keep
 * what another window may have changed, and a text that was changed on both sides is merged.
 */
export function applyCardForm(
  item: BoardItem,
  opened: CardForm,
  form: CardForm,
  now: string,
): BoardItem {
  const isChanged = (field: Exclude<keyof CardForm, 'thoughts'>) => form[field] !== opened[field];
  const kept = keepWrittenThoughts(item, opened, form);
  const merged = mergeCardForm(kept, opened, form);
  const edited: BoardItem = { ...item, updatedAt: now };
  const thoughts = applyThoughts(kept, merged, now);
  if (item.thoughts || thoughts.length) edited.thoughts = thoughts;
  if (isChanged('note')) {
    setText(edited, 'note', merged.note);
    edited.noteUpdatedAt = now;
  }
  if (item.type === 'image') {
    if (isChanged('title') && form.title) {
      edited.filename = merged.title;
      edited.filenameModified = true;
    }
    if (isChanged('sourceUrl')) setText(edited, 'sourceUrl', merged.sourceUrl);
    return edited;
  }
  if (isChanged('text')) edited.content = normalizeBulletText(merged.text);
  if (isChanged('title') && item.metadata) {
    edited.metadata = { ...item.metadata, title: merged.title, titleEdited: true };
  }
  return edited;
}

/**
 * Writes one thought of a card. Without an id, a new thought is added. A thought that another
 * window deleted comes back if the user typed a text, else the result is null.
 */
export function applyThought(
  item: BoardItem,
  thoughtId: string | null,
  written: string,
  images: readonly ThoughtImage[] | undefined,
  { now, newId }: { now: string; newId: string },
): BoardItem | null {
  const content = trimText(written);
  const { thoughts = [], note, noteCreatedAt = item.createdAt } = item;
  if (thoughtId === BOARD_ORIGINAL_NOTE) {
    if (!note && !content) return null;
    return { ...item, note: content, noteCreatedAt, noteUpdatedAt: now, updatedAt: now };
  }
  const place = thoughts.findIndex(({ id }) => id === thoughtId);
  const thought = thoughts[place];
  if (!thought) {
    if (thoughtId !== null && !content) return null;
    const id = thoughtId ?? newId;
    const added: BoardThought = { id, content, createdAt: now, updatedAt: now };
    if (images?.length) added.images = [...images];
    return { ...item, thoughts: [...thoughts, added], updatedAt: now };
  }
  const isEmpty = !content && !(images ?? thought.images)?.length;
  const changed = isEmpty
    ? thoughts.toSpliced(place, 1)
    : thoughts.with(place, { ...thought, content, updatedAt: now });
  return { ...item, thoughts: changed, updatedAt: now };
}

/**
 * Puts thoughts back into the card that another window deleted while the user changed them in the
 * form.
 */
export function keepWrittenThoughts(item: BoardItem, opened: CardForm, form: CardForm): BoardItem {
  const { thoughts = [] } = item;
  const returning = opened.thoughts.filter((thought) => {
    const written = findThought(form.thoughts, thought)?.content ?? thought.content;
    return written !== thought.content && !findThought(thoughts, thought);
  });
  return returning.length ? { ...item, thoughts: [...thoughts, ...returning] } : item;
}

function applyThoughts(
  { thoughts = [], createdAt }: BoardItem,
  form: CardForm,
  now: string,
): BoardThought[] {
  return thoughts.flatMap((thought) => {
    const written = findThought(form.thoughts, thought)?.content;
    if (written === undefined || written === thought.content) return thought;
    const content = trimText(written);
    if (!content && !thought.images?.length) return [];
    if (content === thought.content) return thought;
    return { ...thought, content, createdAt: thought.createdAt ?? createdAt, updatedAt: now };
  });
}

const findThought = (list: readonly BoardThought[], { id }: BoardThought) =>
  list.find((thought) => thought.id === id);

function setText(item: BoardItem, field: 'note' | 'sourceUrl', written: string) {
  const text = trimText(written);
  if (text) item[field] = text;
  else delete item[field];
}
