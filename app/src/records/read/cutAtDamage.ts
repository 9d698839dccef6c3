import { isJson } from '../../utils/isJson';

/**
 * Splits the text of a damaged list into a valid list with all complete records before the damage, and
 * the rest. The list is null if there are none, or if the text is not a list.
 */
export function cutAtDamage(text: string): [list: string | null, rest: string] {
  let start = 1;
  if (text[0] === '[') {
    for (const end of findEntryEnds(text)) {
      if (!isJson(text.slice(start, end))) break;
      start = end + 1;
    }
  }
  return start > 1 ? [`${text.slice(0, start - 1)}]`, text.slice(start)] : [null, text];
}

/**
 * Yields the positions at which entries seem to end, judging by quotes and brackets. Behind the damage
 * these may be wrong.
 */
function* findEntryEnds(text: string) {
  let depth = 0;
  let isQuoted = false;
  for (let place = 0; place < text.length; place++) {
    const sign = text[place];
    if (sign === '\\') place++;
    else if (sign === '"') isQuoted = !isQuoted;
    else if (isQuoted) continue;
    else if (sign === '[' || sign === '{') depth++;
    else if (sign === ']' || sign === '}') depth--;
    const isEnd = sign === ',' ? depth === 1 : sign === ']' && depth === 0;
    if (isEnd) yield place;
  }
  yield text.length;
}
