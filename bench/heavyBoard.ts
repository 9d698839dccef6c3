/*
 * Turns a place on the board into the content of one card, without storing anything. The place,
 * modulo the length of a list, picks a maker, which builds the card from addresses that contain
 * the place and from texts that the caller draws. The result holds just the fields that depend on
 * the kind, so `heavyUser` spreads it over a default type and then adds dates, thoughts and tabs.
 */
import type { BoardItem } from '../app/src/records/card/boardItem';
import type { LinkMetadata } from '../app/src/records/card/linkMetadata';

/** A picture of the application itself, so that no measurement waits for other sites. */
const ICON = '/icon48.png';

type Card = Partial<BoardItem> & { content: string };
type Texts = { thing: () => string; mention: () => string };

/** The card at this place of the board. All kinds take turns, with plain notes more often. */
export function heavyCard(place: number, { thing, mention }: Texts): Card {
  // `metadata` is spread last, so a caller can replace the defaults: the youtu.be card gets the
  // title 'YouTube' instead of a drawn text with its place.
  const link = (content: string, metadata: LinkMetadata = {}): Card => ({
    content,
    metadata: { title: `${thing()} ${place}`, icon: ICON, isFetched: true, ...metadata },
  });
  const page = `https://example.org/articles/${place}`;
  const about = { description: thing().repeat(4), domain: 'example.org' };
  const music = (path: string, numericType: number) =>
    link(`https://music.163.com/#/${path}?id=${place}`, { numericType, artist: 'Mina' });

  // Functions, so that only the chosen kind draws random texts. The order matters elsewhere:
  // `PLAYERS` in longPlay.ts expects the video and music.163.com cards at places 12 to 17, so a
  // kind inserted before them shifts those numbers.
  const kinds: (() => Card)[] = [
    () => ({ content: thing() }),
    () => ({ content: `${thing()}\n\n${thing().repeat(8)}` }),
    () => ({ content: `${thing()} ${mention()}` }),
    () => ({ content: `- [x] ${thing()}\n- [ ] ${thing()}\n- [ ] ${thing()}` }),
    () => ({ content: `# ${thing()}\n\n1. **${thing()}**\n2. ~~${thing()}~~\n\n> ${thing()}` }),
    () => ({ content: `| Day | Plan |\n| --- | --- |\n| 1 | ${thing()} |\n\n\`npm start\`` }),
    () => ({ content: mention().replace(/^.*\((.*)\)$/, '$1') }),
    () => ({ content: `${page} https://example.org/other` }),
    () => ({ content: page }),
    () => link(page, about),
    () => link(`${thing()} ${page}`, about),
    () => link(`obsidian://open?vault=Home&file=${place}`, { domain: 'obsidian' }),
    () => link(`https://www.youtube.com/watch?v=tavrin-${String(place).padStart(4, '0')}`),
    () => link(`https://youtu.be/tavrin_${String(place).padStart(4, '0')}`, { title: 'YouTube' }),
    () => link(`https://www.bilibili.com/video/BV1tavrin${place}`),
    () => music('song', 2),
    () => music('playlist', 0),
    () => music('djradio', 3),
    () => ({ content: `https://163cn.tv/${place}` }),
    () => link(`https://open.spotify.com/track/tavrin${place}`),
    () => link(`https://open.spotify.com/episode/tavrin${place}`),
    () => link(`https://podcasts.apple.com/us/podcast/id${place}`),
    () => link(`https://x.com/tavrin/status/${place}`),
    () => link(`https://www.threads.com/@tavrin/post/${place}`),
    () => link(`https://www.reddit.com/r/tavrin/comments/${place}/a_question/`),
    () => image(picture(1600, 900, '#d78a70')),
    () => image(picture(600, 1200, '#10b981')),
    () => image(`https://example.org/photos/${place}.jpg`),
  ];
  // The 28 kinds and five more rounds of the first four make 48 makers, half of them from those
  // four. Place 100 gives 100 % 48 = 4, the card with a heading.
  const makers = [...kinds, ...Array.from({ length: 5 }, () => kinds.slice(0, 4)).flat()];
  return makers[place % makers.length]?.() ?? { content: thing() };
}

function image(content: string): Card {
  return { type: 'image', content, filename: 'picture.svg' };
}

function picture(width: number, height: number, color: string): string {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><rect width="100%" height="100%" fill="${color}"/><circle cx="50%" cy="40%" r="20%" fill="#fff8"/></svg>`;
  // Without the encoding, the `#` of a color would start the fragment of the address and cut the
  // picture off.
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}
