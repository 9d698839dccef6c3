import { clamp } from '../../src/utils/clamp';
import type { Phone, PhoneColor, PhoneRow } from '../phone';
import { COLORS } from './widget';

declare const UITableRow: Phone['UITableRow'];

type Button = { title: string; onTap: () => void; color?: PhoneColor; weight?: number };

type Row = {
  before?: Button;
  title?: string;
  subtitle?: string;
  color?: PhoneColor;
  after?: readonly Button[];
  onSelect?: () => void;
  height?: number;
  isHeader?: boolean;
  isChild?: boolean;
};

/** A row of a table, which stays open when the row is tapped. */
export function createRow({
  before,
  title,
  subtitle,
  color = COLORS.text,
  after = [],
  onSelect,
  height = 48,
  isHeader = false,
  isChild = false,
}: Row): PhoneRow {
  const row = new UITableRow();
  row.height = height;
  row.isHeader = isHeader;
  row.dismissOnSelect = false;
  if (isChild) row.backgroundColor = COLORS.child;
  if (onSelect) row.onSelect = onSelect;
  if (before) addButton(row, before);
  if (title !== undefined) {
    const cell = row.addText(title, subtitle);
    cell.widthWeight = 80;
    cell.titleColor = color;
    cell.subtitleColor = COLORS.muted;
  }
  for (const button of after) addButton(row, button);
  return row;
}

function addButton(row: PhoneRow, { title, onTap, color = COLORS.accent, weight = 14 }: Button) {
  const cell = row.addButton(title);
  cell.widthWeight = weight;
  cell.titleColor = color;
  cell.onTap = onTap;
}

/** Once the list is read again, messages are outdated, except for changes still to be confirmed. */
export function forgetRefusals(feedback: Map<string, string>) {
  for (const [key, text] of feedback) if (!text.includes('待确认')) feedback.delete(key);
}

/** The height of a row for a text of this length, since rows do not grow by themselves. */
export function fitHeight(
  text: string,
  line: number,
  more: number,
  [least, most]: [number, number],
) {
  return clamp(line * Math.ceil(text.length / 20) + more, least, most);
}
