/*
 * Lays out the product's main page: a hero, a picture, feature cards in tabs, questions,
 * recommendations and cited works. `DIMENSIONS` drives the tabs, with its outer names giving a
 * button and a panel each and its inner names the cards. The markup fixes only the first state, in
 * which `time` is open. Nothing here handles a click, so a script has to do the switching, with
 * the `data-dimension-tab` and `data-dimension-panel` attributes to connect a button with its
 * panel.
 */
import {
  AudioLinesIcon,
  BrainIcon,
  CalendarIcon,
  LayoutDashboardIcon,
  LayoutGridIcon,
  LifeBuoyIcon,
  type LucideIcon,
  MessagesSquareIcon,
  RadarIcon,
  SparklesIcon,
  TimerIcon,
  UtensilsIcon,
  WindIcon,
} from 'lucide-react';
import { SITE_LINKS, SITE_PRODUCTS } from '../../src/content/siteShell/siteTables';
import { keysOf, Text } from '../texts';
import { DESKTOP_DOWNLOAD } from './desktopDownload';
import { Shot } from './Shot';

/**
 * The order of the names is the order of tabs and cards. A new dimension needs three texts, for
 * `time` these are `features.tabs.time`, `features.descriptions.time` and
 * `features.time_dimension_desc`. A new module needs `title` and `desc` below `features.cards`
 * and, if it has no page, a place in `WITHOUT_PAGE`.
 */
const DIMENSIONS: Record<string, Record<string, LucideIcon>> = {
  time: { brain_dump: BrainIcon, focus_clock: TimerIcon, calendar: CalendarIcon },
  info: { board: LayoutDashboardIcon, layout: LayoutGridIcon, zen: SparklesIcon },
  perception: {
    energy_menu: UtensilsIcon,
    hormone: RadarIcon,
    reframer: MessagesSquareIcon,
    sos: LifeBuoyIcon,
    breath: WindIcon,
    noise: AudioLinesIcon,
  },
};

/** Modules without a page of their own, so their cards lead nowhere. */
const WITHOUT_PAGE = ['layout', 'zen', 'sos', 'noise'];

/**
 * Returns a key, not a text: `faq.title` becomes `landing.faq.title`.
 */
const text = (name: string) => `landing.${name}`;

/**
 * The second button leads to `/download` whether or not there is a desktop application, and only
 * its label differs, since that page explains both cases. The wishlist button needs a link in
 * `SITE_LINKS`. It opens a new tab, which `noopener` keeps from reaching back to this page.
 */
export function ProductPage() {
  return (
    <div className="wrap">
      <header className="hero">
        <Text as="p" className="badge" k={text('hero.version_badge')} />
        <div className="hero-words">
          <Text id="word-left" k={text('hero.tagline_left')} />
          <h1>Tavrin</h1>
          <Text id="word-right" k={text('hero.tagline_right')} />
        </div>
        <Text as="p" className="lead" k={text('hero.subtitle')} />
        <p className="actions">
          <Text as="a" href="/" className="button" k={text('nav.open_web')} />
          <Text
            as="a"
            href="/download"
            className="button plain"
            k={text(DESKTOP_DOWNLOAD ? 'nav.download_app' : 'nav.download')}
          />
          {SITE_LINKS.wishlist && (
            <Text
              as="a"
              href={SITE_LINKS.wishlist}
              target="_blank"
              rel="noopener noreferrer"
              className="button plain"
              k={text('hero.wishlist')}
            />
          )}
        </p>
      </header>
      <Shot name="dashboard" className="wide" alt="download_page.preview_alt" />
      <Features />
      <Questions />
      <Recommendations />
      <section>
        <Text as="h2" k={text('citations.title')} />
        <Text as="p" className="muted" k={text('citations.subtitle')} />
        <ol className="citations">
          {[1, 2, 3, 4].map((number) => (
            <li key={number}>
              <Text as="cite" k={text(`citations.item${number}.title`)} />
              <Text as="small" k={text(`citations.item${number}.authors`)} />
              <Text as="p" k={text(`citations.item${number}.desc`)} />
            </li>
          ))}
        </ol>
      </section>
    </div>
  );
}

/**
 * All panels are part of the markup, and those not open are hidden by a class. `time` is compared
 * in three places, for the pressed state, the look of the button and the panel, and these have to
 * name the same dimension or the marked tab would not match the visible cards.
 */
function Features() {
  return (
    <section id="features">
      <Text as="h2" k={text('features.title')} />
      <Text as="p" className="muted" k={text('features.subtitle')} />
      <div className="tabs">
        {Object.keys(DIMENSIONS).map((dimension) => (
          <Text
            key={dimension}
            as="button"
            type="button"
            data-dimension-tab={dimension}
            aria-pressed={dimension === 'time'}
            className={dimension === 'time' ? 'is-active' : ''}
            k={text(`features.tabs.${dimension}`)}
          />
        ))}
      </div>
      {Object.entries(DIMENSIONS).map(([dimension, modules]) => (
        <div
          key={dimension}
          data-dimension-panel={dimension}
          className={dimension === 'time' ? '' : 'hidden'}
        >
          <p className="panel-lead">
            <Text k={text(`features.descriptions.${dimension}`)} />{' '}
            <Text className="muted" k={text(`features.${dimension}_dimension_desc`)} />
          </p>
          <div className="cards">
            {Object.entries(modules).map(([name, Icon]) => (
              <ModuleCard key={name} name={name} Icon={Icon} />
            ))}
          </div>
        </div>
      ))}
    </section>
  );
}

/**
 * Shows one module. Two cards get more than title and description, chosen by name: `brain_dump`
 * lists its samples and `calendar` the days of the week.
 */
function ModuleCard({ name, Icon }: { name: string; Icon: LucideIcon }) {
  // Turns a key such as `brain_dump` into the slug used by the pages' addresses, here
  // `brain-dump`. A name without a product is used as it stands, which is enough for the card's
  // id. A card that links needs a product unless both spellings are equal.
  const slug = SITE_PRODUCTS.find(({ key }) => key === name)?.slug ?? name;
  // This is already a full key, so the lines below extend it directly. Passing it to `text` again
  // would put `landing.` in front twice.
  const card = text(`features.cards.${name}`);
  return (
    <article className="lens-card" id={`module-${slug}`}>
      <Icon />
      <h3>
        {WITHOUT_PAGE.includes(name) ? (
          <Text k={`${card}.title`} />
        ) : (
          <Text as="a" href={`/product/${slug}`} k={`${card}.title`} />
        )}
      </h3>
      <Text as="p" k={`${card}.desc`} />
      {name === 'brain_dump' && (
        <ul className="samples">
          {keysOf(`${card}.samples`).map((sample) => (
            <Text as="li" key={sample} k={`${card}.samples.${sample}`} />
          ))}
        </ul>
      )}
      {name === 'calendar' && (
        <ol className="week">
          {keysOf(text('weekdays')).map((day) => (
            <Text as="li" key={day} k={text(`weekdays.${day}`)} />
          ))}
        </ol>
      )}
    </article>
  );
}

/**
 * Reads exactly four pairs, from `faq.q1` to `faq.q4`; another question needs its number in the
 * array too.
 */
function Questions() {
  return (
    <section>
      <Text as="h2" k={text('faq.title')} />
      {[1, 2, 3, 4].map((number) => (
        <details className="question" key={number}>
          <Text as="summary" k={text(`faq.q${number}.question`)} />
          <Text as="p" k={text(`faq.q${number}.answer`)} />
        </details>
      ))}
    </section>
  );
}

/**
 * Unlike the questions, both lists take their length from the dictionary, so an app added below
 * `recommendations.apps` appears without a change here. It needs a `name` and a `desc`.
 */
function Recommendations() {
  // Holds the heading and the list's items side by side, which is why `title` is filtered out of
  // the list below.
  const board = text('recommendations.board');
  return (
    <section>
      <Text as="h2" k={text('recommendations.title')} />
      <Text as="p" className="muted" k={text('recommendations.subtitle')} />
      <ul className="plain-cards">
        {keysOf(text('recommendations.apps')).map((app) => (
          <li key={app}>
            <Text as="strong" k={text(`recommendations.apps.${app}.name`)} />
            <Text as="p" k={text(`recommendations.apps.${app}.desc`)} />
          </li>
        ))}
      </ul>
      <Text as="h3" k={`${board}.title`} />
      <ul>
        {keysOf(board)
          .filter((name) => name !== 'title')
          .map((name) => (
            <Text as="li" key={name} k={`${board}.${name}`} />
          ))}
      </ul>
    </section>
  );
}
