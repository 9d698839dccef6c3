/**
 * Removes the blanks around a text. If its first line is indented, as in a piece of a list or a program,
 * all lines are moved to the left together.
 */
export function trimText(text: string): string {
  const lines = text.replace(/^\s*\n/, '');
  const [indent] = lines.match(/^[ \t]*/) ?? [''];
  // Chinese paragraphs begin with two wide blanks, which stay.
  return lines.replaceAll(`\n${indent}`, '\n').replace(/^[ \t]+|\s+$/g, '');
}
