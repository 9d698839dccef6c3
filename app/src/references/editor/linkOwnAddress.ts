import {
  getBoardItemAppUrl,
  getTaskAppUrl,
  isOtherLocalAddress,
  parseReferenceUrl,
  type ReferenceTarget,
} from '../../records/reference/referenceLinks';
import { createMarkdownLink } from '../../records/reference/referenceText';

export type GetTitle = (
  target: ReferenceTarget,
  fallback: string,
) => { title: string; detail?: string };

/** The copied or dragged text without its formatting. */
export function toPlainText(data: DataTransfer | null): string {
  return data?.getData('text/plain').replace(/\r\n?/g, '\n') ?? '';
}

/** Turns the address of a card or task into a Markdown link with its title. Null for any other text. */
export function linkOwnAddress(text: string, getTitle: GetTitle): string | null {
  const address = text.trim();
  const target = /\s/.test(address) ? null : parseReferenceUrl(address);
  if (!target) return null;
  const { kind, sourceId } = target;
  const { title } = getTitle(target, address);
  if (title === address && isOtherLocalAddress(address)) return null;
  const url = kind === 'task' ? getTaskAppUrl(sourceId) : getBoardItemAppUrl(sourceId);
  // These characters at the edges would be lost, or leave blanks in the label.
  const label = title.replace(/^[[\]\s]+/, '').replace(/(?<![[\]\s\\])[[\]\s\\]+$/, '');
  return createMarkdownLink(label || address, url);
}
