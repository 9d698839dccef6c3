import { type BoardItem, getItemThoughts } from '../../records/card/boardItem';
import { getItemPartition } from '../../records/card/itemPartition';
import { readLinkFacts } from '../../records/card/linkFacts';
import type { VideoLink } from '../../records/card/linkMetadata';
import { perObject } from '../../records/perObject';
import { MARKDOWN_LINK } from '../../records/reference/referenceText';
import { parseStoredDate } from '../../utils/dateUtils';

export const readBoardViewEntry = perObject((item: BoardItem) => new BoardViewEntry(item));

/**
 * What the view needs to know of a card. Reading its links and texts takes by far the longest, so
 * that waits until a filter or a search asks for them. A class lets all cards share its getters:
 * creating getters for each card would take as long by itself.
 */
export class BoardViewEntry {
  readonly item: BoardItem;
  readonly tabKey: string | undefined;
  readonly sortTime: number;

  constructor(item: BoardItem) {
    this.item = item;
    this.tabKey = getItemPartition(item);
    this.sortTime = getItemSortTime(item);
  }

  get videoInfo(): VideoLink | null {
    return this.isText ? readLinkFacts(this.item).video : null;
  }

  get isMusic(): boolean {
    return this.isText && readLinkFacts(this.item).music !== null;
  }

  get isText(): boolean {
    return this.item.type === 'text';
  }

  /** Whether the text is an address and nothing else. */
  get isLink(): boolean {
    return this.isText && isLink(this.item.content.trim());
  }

  get hasChecklist(): boolean {
    return readTexts(this.item).hasChecklist;
  }

  /** The texts that the search looks through, in lower case. */
  get texts(): readonly string[] {
    return readTexts(this.item).texts;
  }
}

const readTexts = perObject((item: BoardItem) => {
  const { type, content, filename, metadata } = item;
  const thoughts = getItemThoughts(item).map((thought) => thought.content);
  // The content of an image may be a data URL of millions of characters, which contains no words.
  const [text, name] = type === 'text' ? [content, metadata?.title] : ['', filename];
  return {
    hasChecklist: [text, ...thoughts].some(hasTaskListMarkdown),
    texts: [text, String(name ?? ''), ...thoughts].flatMap((words) => {
      const written = words.toLowerCase();
      return [written, ...hideMarks(written)];
    }),
  };
});

/** The text as the card shows it, if Markdown hides signs between its words. */
const hideMarks = (written: string) =>
  /[*_~`[]/.test(written) ? [written.replace(MARKDOWN_LINK, '$1').replace(/[*_~`]/g, '')] : [];

/** When the card was created. If that is missing, its id is taken, which is a time in older cards. */
export function getItemSortTime({ createdAt, id }: BoardItem): number {
  return parseStoredDate(createdAt)?.getTime() ?? (Number(id) || 0);
}

/** Whether a text contains a list with boxes to tick off. Examples of code do not count. */
export function hasTaskListMarkdown(text = ''): boolean {
  if (!/\[[ xX]\]/.test(text)) return false;
  return /^[ \t]*(?:>[ \t]*)*(?:[-+*]|\d+[.)])[ \t]+\[[ xX]\](?:[ \t]|$)/m.test(
    text.replace(/(```|~~~)[\s\S]*?\1/g, ''),
  );
}

/**
 * Whether a text is an address. Not every text that a browser can read as one counts, since that
 * includes texts such as "TODO:call".
 */
function isLink(text: string): boolean {
  return /^(?:mailto|tel):|:\/\//i.test(text) && !/\s/.test(text);
}
