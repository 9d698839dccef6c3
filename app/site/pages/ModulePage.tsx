import { SITE_PRODUCTS } from '../../src/content/siteShell/siteTables';
import type { ShotName } from '../shots';
import { find, keysOf, Text } from '../texts';
import { Demo } from './Demo';
import { Shot } from './Shot';
import { Story } from './Story';

/** What is no part of the story, or has its own place on the page. */
const APART = ['title', 'navbar', 'nav', 'toc', 'hero', 'footer', 'slogan', 'mockup', 'hints'];

/** Some texts stand with those of the board’s page, and these beside them. */
const OWN_PARTS: Record<string, string[]> = {
  breath_orb_page: ['title', 'features', 'hints', 'footer'],
  focus_clock_page: ['title', 'footer'],
  reframer_page: ['title', 'footer'],
};

type ModulePageProps = { slug: string; section: string };

export function ModulePage({ slug, section }: ModulePageProps) {
  const keyOf = (part: string) => {
    const isShared = OWN_PARTS[section] && !OWN_PARTS[section].includes(part);
    return `${isShared ? 'board_page.' : ''}${section}.${part}`;
  };
  // The board's page holds the texts of others, too.
  const parts = keysOf(section).filter((part) => !APART.includes(part) && !part.endsWith('_page'));
  const product = SITE_PRODUCTS.find((product) => product.slug === slug);
  const name = `landing.features.cards.${product?.key}.title`;
  return (
    <div className="wrap">
      <header className="module-hero">
        <div>
          <Text as="p" className="eyebrow" k={name} />
          <Story k={keyOf('hero')} level={1} />
          <p className="actions">
            <Text
              as="a"
              href={APPLICATION[slug] ?? '/'}
              className="button"
              k="current_features.open"
            />
          </p>
        </div>
        <Shot name={slug as ShotName} alt={ALTS[slug] ?? name} />
      </header>
      <Contents k={keyOf('toc')} parts={parts} />
      {parts.map((part) => (
        <section key={part} id={part} className="story">
          <Story k={keyOf(part)} />
          <Demo {...{ slug, part }} />
        </section>
      ))}
      <section id="current-features" className="closing">
        <Text as="h2" k="current_features.title" />
        <Text as="p" className="lead" k={`current_features.details.${slug}`} />
        <Text as="a" href={APPLICATION[slug] ?? '/'} className="button" k="current_features.open" />
      </section>
      <footer className="manifesto">
        <Text as="p" k={keyOf('slogan')} />
        {['slogan', 'manifesto'].map((line) => (
          <Text as="p" key={line} k={`${keyOf('footer')}.${line}`} />
        ))}
        <Text as="a" href="/product#features" k="landing.footer.explore_more" />
        <Text as="a" href="/product" k="common.back_to_home" />
      </footer>
    </div>
  );
}

function Contents({ k, parts }: { k: string; parts: readonly string[] }) {
  const entries = keysOf(k).filter((name) => parts.includes(name));
  if (!entries.length) return null;
  return (
    <Text
      as="nav"
      className="toc-nav"
      attr="aria-label"
      k={typeof find(`${k}.title`) === 'string' ? `${k}.title` : 'nav.moduleTOC'}
    >
      {entries.map((name) => (
        <Text as="a" key={name} className="toc-link" href={`#${name}`} k={`${k}.${name}`} />
      ))}
    </Text>
  );
}

const APPLICATION: Record<string, string> = {
  board: '/board',
  'brain-dump': '/brain-dump',
  'breath-orb': '/breath',
  calendar: '/calendar',
  'energy-menu': '/menu',
  'focus-clock': '/clock',
  'hormone-radar': '/radar',
};

const ALTS: Record<string, string> = {
  'breath-orb': 'download_page.breath_alt',
  calendar: 'download_page.calendar_alt',
  'energy-menu': 'download_page.energy_alt',
  'focus-clock': 'download_page.focus_alt',
  'hormone-radar': 'download_page.cycle_alt',
  reframer: 'download_page.reframer_alt',
};
