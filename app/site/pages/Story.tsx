import type { ReactNode } from 'react';
import { find, keysOf, Text } from '../texts';

type StoryProps = { k: string; level?: 1 | 2 | 3 | 4 };

/** Small words over a heading. */
const KICKER = /label|eyebrow|badge|kicker|^question$/;

/**
 * Shows all texts under a key in the order in which they are written: their names say what is a
 * heading, and what has a heading of its own becomes a card.
 */
export function Story({ k, level = 2 }: StoryProps) {
  const Heading = `h${level}` as const;
  const blocks: ReactNode[] = [];
  let cards: ReactNode[] = [];
  const endCards = () => {
    if (cards.length)
      blocks.push(
        <div key={`cards-${blocks.length}`} className="cards">
          {cards}
        </div>,
      );
    cards = [];
  };

  for (const name of keysOf(k)) {
    const key = `${k}.${name}`;
    const node = find(key);
    if (name === 'title_accent') continue;
    if (isCard(node)) {
      cards.push(
        <section key={name} className="lens-card">
          <Story k={key} level={Math.min(level + 1, 4) as 4} />
        </section>,
      );
      continue;
    }
    endCards();
    if (name === 'title') {
      blocks.push(
        <Heading key={name}>
          <Text k={key} /> <Text className="accent" k={`${k}.title_accent`} />
        </Heading>,
      );
    } else if (typeof node === 'string') {
      blocks.push(
        <Text as="p" key={name} className={KICKER.test(name) ? 'eyebrow' : undefined} k={key} />,
      );
    } else if (keysOf(key).every((entry) => typeof find(`${key}.${entry}`) === 'string')) {
      blocks.push(
        <ul key={name} className="tags">
          {keysOf(key).map((entry) => (
            <Text as="li" key={entry} k={`${key}.${entry}`} />
          ))}
        </ul>,
      );
    } else {
      blocks.push(<Story key={name} k={key} level={Math.min(level + 1, 4) as 4} />);
    }
  }
  endCards();
  return blocks;
}

const isCard = (node: unknown) => node instanceof Object && ('title' in node || 'name' in node);
