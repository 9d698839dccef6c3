import { isJson } from '../../utils/isJson';

/**
 * Cuts the text of a list that is no JSON: what holds every complete record before the damage, or null
 * where there is none, and all the rest. Of anything but a list, all is the rest.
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

/** As far as quotes and brackets tell. Behind the damage they may be wrong. */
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
