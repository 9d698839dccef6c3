import { type BoardItem, getItemThoughts } from '../../records/card/boardItem';
import { getItemPartition } from '../../records/card/itemPartition';
import { readLinkFacts } from '../../records/card/linkFacts';
import type { VideoLink } from '../../records/card/linkMetadata';
import { perObject } from '../../records/perObject';
import { parseStoredDate } from '../../utils/dateUtils';

export const readBoardViewEntry = perObject((item: BoardItem) => new BoardViewEntry(item));

/**
 * What the view needs to know of a card. Its links and texts take by far the longest to read, and
 * wait until a filter or a search asks for them; with getters of its own, each card's record would
 * take as long by itself.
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

  /** The text is an address and nothing else. */
  get isLink(): boolean {
    return this.isText && isLink(this.item.content.trim());
  }

  get hasChecklist(): boolean {
    return readTexts(this.item).hasChecklist;
  }

  /** What the search looks through, in lower case. */
  get texts(): readonly string[] {
    return readTexts(this.item).texts;
  }
}

const readTexts = perObject((item: BoardItem) => {
  const { type, content, filename, metadata } = item;
  const thoughts = getItemThoughts(item).map((thought) => thought.content);
  // An image's content may be millions of characters, and holds no word.
  const [text, name] = type === 'text' ? [content, metadata?.title] : ['', filename];
  return {
    hasChecklist: [text, ...thoughts].some(hasTaskListMarkdown),
    texts: [text, String(name ?? ''), ...thoughts].map((words) => words.toLowerCase()),
  };
});

/** Older ids are times, too. */
export function getItemSortTime({ createdAt, id }: BoardItem): number {
  return parseStoredDate(createdAt)?.getTime() ?? (Number(id) || 0);
}

/** Whether a list with boxes to tick off would be shown; not in an example of code. */
export function hasTaskListMarkdown(text = ''): boolean {
  if (!/\[[ xX]\]/.test(text)) return false;
  return /^[ \t]*(?:>[ \t]*)*(?:[-+*]|\d+[.)])[ \t]+\[[ xX]\](?:[ \t]|$)/m.test(
    text.replace(/(```|~~~)[\s\S]*?\1/g, ''),
  );
}

/** Not all that a browser could read as an address: that would be every text such as "TODO:call". */
function isLink(text: string): boolean {
  return /^(?:mailto|tel):|:\/\//i.test(text) && !/\s/.test(text);
}
