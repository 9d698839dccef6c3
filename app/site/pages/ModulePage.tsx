/*
 * Builds the page of one module from the dictionary instead of fixed markup. The names that
 * `keysOf` gives for the section, less those set apart, become the page's sections in the same
 * order, between a hero with contents and a closing with links. `keyOf` decides below which root
 * the texts of a part stand, and `Section` and `Story` turn them into markup. The same names serve
 * as the ids to which `Contents` links.
 */
import { SITE_PRODUCTS } from '../../src/content/siteShell/siteTables';
import type { ShotName } from '../shots';
import { find, keysOf, Text } from '../texts';
import { BrainDumpSample } from './demos/BrainDumpSample';
import { Shot } from './Shot';
import { Section, Story } from './Story';

/** Texts that `Story` leaves out, as they have another place on the page or none. */
const APART = ['title', 'navbar', 'nav', 'toc', 'hero', 'footer', 'slogan', 'mockup', 'hints'];

/** Most texts of these pages stand below `board_page`. These parts stand below the page's own key. */
const OWN_PARTS: Record<string, string[]> = {
  breath_orb_page: ['title', 'features', 'hints', 'footer'],
  focus_clock_page: ['title', 'footer'],
  reframer_page: ['title', 'footer'],
};

/** The address in the application at which each module opens. */
const ADDRESSES: Record<string, string> = {
  board: '/board',
  'brain-dump': '/brain-dump',
  'breath-orb': '/breath',
  calendar: '/calendar',
  'energy-menu': '/menu',
  'focus-clock': '/clock',
  'hormone-radar': '/radar',
  reframer: '/',
};

/**
 * Keys of the pictures' descriptions. `board` has none and falls back to the title of its card;
 * `brain-dump` needs none, as it shows a sample in place of a picture.
 */
const ALTS: Record<string, string> = {
  'breath-orb': 'download_page.breath_alt',
  calendar: 'download_page.calendar_alt',
  'energy-menu': 'download_page.energy_alt',
  'focus-clock': 'download_page.focus_alt',
  'hormone-radar': 'download_page.cycle_alt',
  reframer: 'download_page.reframer_alt',
};

/**
 * Two spellings of the same module: `focus-clock` in addresses and `focus_clock_page` in keys.
 */
type ModulePageProps = { slug: string; section: string };

export function ModulePage({ slug, section }: ModulePageProps) {
  // A section without an entry in `OWN_PARTS` keeps all parts below its own key, as with
  // `calendar_page.hero`. For one with an entry, the parts not listed move: `hero` of
  // `reframer_page` becomes `board_page.reframer_page.hero`, while `footer` stays
  // `reframer_page.footer`.
  const keyOf = (part: string) => {
    const own = OWN_PARTS[section];
    return `${own && !own.includes(part) ? 'board_page.' : ''}${section}.${part}`;
  };
  // The texts of the board's page also hold those of other modules' pages.
  const parts = keysOf(section).filter((part) => !APART.includes(part) && !part.endsWith('_page'));
  // Translates the slug into the name that the cards' keys use. A slug missing from
  // `SITE_PRODUCTS` would put `undefined` into the key below, so each module page needs its entry
  // there.
  const product = SITE_PRODUCTS.find((product) => product.slug === slug);
  const name = `landing.features.cards.${product?.key}.title`;
  // One element used in two places, which React allows since elements are never changed.
  const open = <Text as="a" href={ADDRESSES[slug]} className="button" k="current_features.open" />;
  // `Story` would show the placeholder as a paragraph of the hero.
  const heroParts = keysOf(keyOf('hero')).filter((name) => name !== 'input_placeholder');
  // The live module is left out for `reframer`, whose address is the root: `/embed/` would name no
  // module.
  return (
    <div className="wrap">
      <header className="module-hero" id="hero">
        <div>
          <Story k={keyOf('hero')} names={heroParts} level={1} />
          <p className="actions">{open}</p>
        </div>
        {slug === 'brain-dump' ? (
          <BrainDumpSample />
        ) : (
          <Shot name={slug as ShotName} alt={ALTS[slug] ?? name} />
        )}
      </header>
      <Contents k={keyOf('toc')} parts={parts} />
      {parts.map((part) => (
        <Section key={part} id={part} k={keyOf(part)} />
      ))}
      <section id="current-features" className="closing">
        <Text as="h2" k="current_features.title" />
        <Text as="p" className="lead" k={`current_features.details.${slug}`} />
        {slug !== 'reframer' && (
          <Text
            as="div"
            className="live"
            data-live={`/embed${ADDRESSES[slug]}`}
            attr="data-name"
            k={name}
          />
        )}
        {open}
      </section>
      <section className="manifesto">
        <Text as="p" k={keyOf('slogan')} />
        {keysOf(keyOf('footer'))
          .filter((line) => line !== 'open')
          .map((line) => (
            <Text as="p" key={line} k={`${keyOf('footer')}.${line}`} />
          ))}
        <Text as="a" href="/product#features" k="landing.footer.explore_more" />
        <Text as="a" href="/product" k="common.back_to_home" />
      </section>
    </div>
  );
}

/** The board's texts have no list for the table of contents, so these headings serve. */
const BOARD_CONTENTS: Record<string, string> = {
  problem: 'board_page.problem.label',
  principle1: 'board_page.principles.p1',
  principle2: 'board_page.principles.p2',
  principle3: 'board_page.principles.p3',
  evolution: 'board_page.evolution.title',
};

function Contents({ k, parts }: { k: string; parts: readonly string[] }) {
  // Links each name of the list to the first part that starts with it, so `feature` would lead to
  // a part called `features`. The order of the parts decides between several matches, and a name
  // that matches none gives a link to `#undefined`. `hero` is taken as it is because `parts` never
  // contains it.
  const entries = find(k)
    ? keysOf(k).map((name) => [
        name === 'hero' ? name : parts.find((part) => part.startsWith(name)),
        `${k}.${name}`,
      ])
    : Object.entries(BOARD_CONTENTS);
  return (
    <Text as="nav" className="toc-nav" attr="aria-label" k="nav.moduleTOC">
      {entries.map(([id, key = '']) => (
        <Text as="a" key={key} className="toc-link" href={`#${id}`} k={key} />
      ))}
    </Text>
  );
}
