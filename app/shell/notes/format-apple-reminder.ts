import type { DesktopNoteEntry, NoteSubtask } from '../../src/bridge/desktopNotes';
import { parseReferenceUrl } from '../../src/records/reference/referenceLinks';
import {
  appOrigin,
  buildBoardPermalink,
  buildTaskPermalink,
} from '../../src/records/reference/tavrin-permalinks';
import { dateOnlyFromDate, parseStoredDate } from '../../src/utils/dateUtils';

const LONGEST_TITLE = 40;

/** A reminder has a plain title and one link. Everything else goes into its notes. */
export function formatAppleReminder({ text, subtasks = [], notes = '', url }: DesktopNoteEntry) {
  // The links found in the texts, each once and in this order.
  const links = new Set<string>();
  const content = readText(text, links);
  const [firstLine = '', ...rest] = content.split(/\r?\n/);
  const title = shortenTitle(firstLine);
  const steps = subtasks.map((subtask) => formatStep(subtask, links));
  const remainder = takeLinks(title === firstLine ? rest.join('\n') : content, links);
  const more = takeLinks(readText(notes, links), links);

  const [firstLink] = links;
  const link = toWebLink(url) ?? firstLink;
  if (link) links.delete(link);
  const parts = [remainder, steps.join('\n'), more, [...links].join('\n')];
  return { title, ...(link && { url: link }), body: parts.filter(Boolean).join('\n\n') };
}

/** Removes the marks of Markdown. A link leaves its label in the text, and its address in `links`. */
function readText(text: string, links: Set<string>): string {
  const plain = text
    .replace(LINK, (_link, label, target) => {
      const link = toWebLink(target);
      if (link) links.add(link);
      return label;
    })
    .replace(LINE_MARK, '');
  return dropEmphasis(plain).trim();
}

// A label may hold brackets, and an address a pair of parentheses.
const LINK = /!?\[((?:[^[\]]|\[[^[\]]*\])*)\]\(\s*((?:[^\s()]|\([^\s()]*\))+)\s*\)/g;
const LINE_MARK = /^ {0,3}(?:#{1,6}|>)[^\S\n]+/gm;

const dropEmphasis = (text: string): string =>
  text.replace(EMPHASIS, (whole, _mark, inner) => (inner ? dropEmphasis(inner) : whole));

/** Also matches whole addresses, so that underscores within them are not taken for emphasis. */
const EMPHASIS = /\b[a-z]+:\/\/[^\s*`]+|(\*\*|__|`)(.+?)\1/gi;

function toWebLink(target = ''): string | null {
  const address = target.trim();
  const reference = /^tavrin:/i.test(address) && parseReferenceUrl(address);
  if (reference) {
    const { kind, sourceId } = reference;
    return kind === 'board' ? buildBoardPermalink(sourceId) : buildTaskPermalink(sourceId);
  }
  const base = address.startsWith('/board/') ? appOrigin() : undefined;
  const url = URL.canParse(address, base) ? new URL(address, base) : null;
  return url && /^https?:$/.test(url.protocol) ? url.href : null;
}

function shortenTitle(line: string): string {
  const characters = [...line];
  if (characters.length <= LONGEST_TITLE) return line;
  const sentence = FIRST_SENTENCE.exec(line)?.[0].trim();
  return sentence ?? `${characters.slice(0, LONGEST_TITLE).join('').trimEnd()}…`;
}

/** A full stop within a number or an address doesn't end a sentence. */
const FIRST_SENTENCE = /^.{0,38}?[^\s。！？.!?](?:[。！？]|[.!?](?!\d))(?=$|[^\p{Script=Latin}])/u;

function formatStep({ text, done, dueDate }: NoteSubtask, links: Set<string>): string {
  const due = parseStoredDate(dueDate);
  const time = due ? `  ${dateOnlyFromDate(due)} ${due.toTimeString().slice(0, 5)}` : '';
  return `  ${done ? '☑' : '☐'} ${readText(text, links)}${time}`;
}

/** Moves lines that hold nothing but a link from the text to `links`. */
function takeLinks(text: string, links: Set<string>): string {
  const lines = text.split(/\r?\n/).filter((line) => {
    const link = /^\s*(?:https?:\/\/|tavrin:\/\/|\/board\/)\S+\s*$/i.test(line) && toWebLink(line);
    if (link) links.add(link);
    return !link;
  });
  return lines.join('\n').trim();
}
