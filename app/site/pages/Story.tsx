/*
 * Turns a branch of the dictionary into markup, judging each entry by its name and shape.
 * `Section` splits a part into head and details, and `Story` asks `showEntry` for each name and
 * gathers neighbours of a kind. `showEntry` handles single texts itself and passes nested ones to
 * `showRecord`, which may call `Story` again, so the recursion ends at the strings. A component in
 * `DEMOS` can take the place of this markup for its key.
 */
import type { ReactElement, ReactNode } from 'react';
import { find, keysOf, Text } from '../texts';
import { DEMOS } from './demos/demos';

/**
 * `names` limits and orders what is shown below `k`, and `level` is the heading level to start
 * from.
 */
type StoryProps = {
  k: string;
  names?: readonly string[];
  level?: number;
};

/** Names of texts that introduce a part, before its details. */
const HEAD = /^(label|badge|question|title|title_accent|desc|subtitle|intro|summary)$/;

/** One part of a page: its heading and introduction beside the details. */
export function Section({ k, id }: { k: string; id: string }) {
  const names = keysOf(k);
  // A demo found for the whole part replaces only its details; the head still shows.
  const Demo = DEMOS[withoutBoard(k)];
  const details = names.filter((name) => !HEAD.test(name));
  const heads = names.filter((name) => HEAD.test(name));
  return (
    <section id={id} className={details.length ? 'story' : 'story alone'}>
      <div className="story-head">
        <Story k={k} names={heads} />
      </div>
      {details.length > 0 && (
        <div>{Demo ? <Demo k={k} /> : <Story k={k} names={details} level={3} />}</div>
      )}
    </section>
  );
}

/**
 * Shows all texts below a key in the order of the dictionary. The name of a text decides whether it
 * is a heading or a remark. A group with a heading of its own becomes a card.
 */
export function Story({ k, names = keysOf(k), level = 2 }: StoryProps): ReactNode {
  const blocks: ReactElement[] = [];
  for (const name of names) {
    // The siblings' names go along because an entry may be shown together with another. The one
    // already covered comes back as null.
    const block = showEntry({ k, name, names, level });
    if (!block) continue;
    const last = blocks.at(-1);
    // Only plain tags such as `article` and `li` match here. The type of a component becomes a
    // string that is no key of `GROUPS`, so its block stands alone.
    const Group = GROUPS[String(block.type)];
    // Neighbours of the same kind share a list.
    if (!Group) blocks.push(block);
    else if (last?.key?.startsWith(`${Group}:`)) {
      // Elements cannot be changed, so the last group is built anew with one more child. It keeps
      // its key: `p1` and `p2` end up in one list under `rules:p1`.
      const { children } = last.props as { children: ReactNode[] };
      blocks[blocks.length - 1] = group(Group, [...children, block], last.key);
    } else blocks.push(group(Group, [block], `${Group}:${name}`));
  }
  return blocks;
}

/**
 * From the tag of a block to the class of its group, which `group` also uses to choose between an
 * ordered list and a `div`.
 */
const GROUPS: Record<string, string> = { article: 'cards', li: 'rules' };

function group(kind: string, children: ReactNode[], key: string): ReactElement {
  return kind === 'rules' ? (
    <ol key={key} className={kind}>
      {children}
    </ol>
  ) : (
    <div key={key} className={kind}>
      {children}
    </div>
  );
}

/** Names a key as if it did not stand below `board_page`, where some modules' texts are. */
const withoutBoard = (key: string) => key.replace(/^board_page\.(?=\w+_page)/, '');

type Entry = Required<StoryProps> & { name: string };

function showEntry({ k, name, names, level }: Entry): ReactElement | null {
  const key = `${k}.${name}`;
  const node = find(key);
  const Demo = DEMOS[withoutBoard(key)];
  if (Demo) return <Demo key={name} k={key} />;
  if (typeof node !== 'string') {
    // Headings go one level down only if this level has a title to stand under, and stop at `h4`.
    const nested = names.includes('title') ? Math.min(level + 1, 4) : level;
    return showRecord({ k: key, name, names: keysOf(key), level: nested });
  }

  // For `sync_desc` the topic is `sync`. If that is a sibling, its card already shows the
  // description, and a second block would repeat it. A plain `desc` equals its topic and passes.
  const topic = name.replace(/_desc$/, '');
  if (name === 'title_accent' || (topic !== name && names.includes(topic))) return null;
  if (names.includes(`${name}_desc`)) {
    return (
      <article key={name} className="card">
        <Text as={`h${level}` as 'h3'} k={key} />
        <Text as="p" k={`${key}_desc`} />
      </article>
    );
  }
  if (name === 'title' || name === 'name') {
    const Heading = `h${level}` as 'h2';
    return (
      <Heading key={name}>
        <Text k={key} />
        <Text className="accent" k={`${k}.title_accent`} />
      </Heading>
    );
  }
  if (name === 'open') {
    return <Text as="a" key={name} className="button plain" href="/menu?mode=bingo" k={key} />;
  }
  // `p1` links to `#principle1`, the id that a section of that name receives.
  if (/^p\d$/.test(name)) {
    return (
      <li key={name}>
        <Text as="a" href={`#principle${name.slice(1)}`} k={key} />
      </li>
    );
  }
  // A name that fits none of the patterns gives undefined and so a paragraph without a class.
  const look = Object.keys(LOOKS).find((look) => LOOKS[look]?.test(name));
  return (
    <Text
      as="p"
      key={name}
      className={look}
      args={name === 'last_opened' ? { time: '327' } : undefined}
      k={key}
    />
  );
}

/**
 * From class to the names that get it. The patterns match whole names, so `hint` is muted and
 * `hint_two` is not.
 */
const LOOKS: Record<string, RegExp> = {
  eyebrow: /^(label|badge|question|phase)$/,
  old: /^old$/,
  new: /^new$/,
  quote: /^(quote|angry|friend|example|answer)$/,
  muted: /^(note|hint|result|when|help|care|source|footer|days|scenario|last_opened)$/,
  lead: /^(desc|subtitle)$/,
};

/**
 * Picks a form by shape, from the most specific: a card, numbered steps, a list of points, or a
 * bare `div` for mixed content.
 */
function showRecord({ k, name, names, level }: Entry): ReactElement {
  if (names.includes('title') || names.includes('name')) {
    return (
      <article key={name} className={`card is-${name}`}>
        <Story k={k} level={level} />
      </article>
    );
  }
  // Has to come before the test for strings. Each item is read through its `title` and `desc`.
  if (Array.isArray(find(k))) {
    return (
      <ol key={name} className="steps">
        {names.map((step) => (
          <li key={step}>
            <Text as="strong" k={`${k}.${step}.title`} />
            <Text as="p" k={`${k}.${step}.desc`} />
          </li>
        ))}
      </ol>
    );
  }
  // `every` also holds for a record without entries, which gives an empty list.
  if (names.every((entry) => typeof find(`${k}.${entry}`) === 'string')) {
    return (
      <ul key={name} className={`points is-${name}`}>
        {names.map((entry) => (
          <Text as="li" key={entry} k={`${k}.${entry}`} />
        ))}
      </ul>
    );
  }
  return (
    <div key={name}>
      <Story k={k} level={level} />
    </div>
  );
}
