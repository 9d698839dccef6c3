/*
 * Renders the blog in one language: the list of posts, or one of two topic pages. BlogPage picks
 * by `topic` and gives the topic pages a shared frame of title, lead text and a link back, with
 * cards or steps in between. A topic's name is also its key in BLOG_TEXTS and the last part of its
 * address, so these must change together.
 */
import { getReleaseNotes } from '../../src/content/releaseNotes';
import type { SiteLanguage } from '../../src/content/siteShell/siteTables';
import { findIn } from '../texts';
import { BLOG_TEXTS } from './texts';

export type BlogTopic = 'blog' | 'card' | 'agent';

type BlogPageProps = { topic: BlogTopic; lang: SiteLanguage };

const POSTS = 12;

/**
 * English has its own root, so the flashcards are linked as `/blog/card` and `/blog/en/card`.
 */
const blogRoot = (lang: SiteLanguage) => (lang === 'en' ? '/blog/en' : '/blog');

/** The site's other pages change their language in place. Each page of the blog exists in both. */
export function BlogPage({ topic, lang }: BlogPageProps) {
  const texts = BLOG_TEXTS[lang];
  if (topic === 'blog') return <Posts lang={lang} />;
  return (
    <article className="prose">
      <h1>{texts[topic]}</h1>
      <p className="lead">{texts[`${topic}Text`]}</p>
      {topic === 'card' ? <Cards lang={lang} /> : <Steps lang={lang} />}
      <p className="actions">
        <a href={blogRoot(lang)}>{texts.back}</a>
      </p>
    </article>
  );
}

/**
 * Links to both topics, then shows the release notes. A post with an empty title in this language
 * is headed by its version, which is also its `id`, so an address can point to it.
 */
function Posts({ lang }: { lang: SiteLanguage }) {
  const texts = BLOG_TEXTS[lang];
  return (
    <article className="prose">
      <h1>{texts.title}</h1>
      <p className="lead">{texts.description}</p>
      <div className="cards">
        {(['card', 'agent'] as const).map((topic) => (
          <section key={topic} className="lens-card">
            <h2>
              <a href={`${blogRoot(lang)}/${topic}`}>{texts[topic]}</a>
            </h2>
            <p>{texts[`${topic}Text`]}</p>
          </section>
        ))}
      </div>
      <h2>{texts.posts}</h2>
      {getReleaseNotes(POSTS).map(({ date, version, title, notes }) => (
        <section key={date + version} id={version} className="post">
          <h3>{title[lang] || version}</h3>
          <p className="muted">
            <time dateTime={date}>{date}</time> {version}
          </p>
          <ul>
            {notes[lang].highlights.map(({ text }) => (
              <li key={text}>{text}</li>
            ))}
          </ul>
        </section>
      ))}
      <p className="actions">
        <a href="/changelog">{texts.all}</a> <a href="/blog/rss.xml">RSS</a>
      </p>
    </article>
  );
}

type Card = { quote: string; source: string; tipLabel: string };

/**
 * The cast is not checked: the texts at `xp.levelUpCards` must be a list with these fields in each
 * language. `details` turns a card over without a script. The quote is the key, so no two cards
 * may share one.
 */
function Cards({ lang }: { lang: SiteLanguage }) {
  return (findIn(lang, 'xp.levelUpCards') as Card[]).map(({ quote, source, tipLabel }) => (
    <details key={quote} className="flashcard">
      <summary>
        <q>{quote}</q>
        <small>{source}</small>
        <span>{BLOG_TEXTS[lang].turn}</span>
      </summary>
      <p>{tipLabel}</p>
    </details>
  ));
}

function Steps({ lang }: { lang: SiteLanguage }) {
  const { agentSteps, guide, reference } = BLOG_TEXTS[lang];
  return (
    <>
      <ol className="steps">
        {agentSteps.map((step) => (
          <li key={step}>{step}</li>
        ))}
      </ol>
      <p className="actions">
        <a href="/MCP.md">{guide}</a>
        <a href="/cloud-api">{reference}</a>
      </p>
    </>
  );
}
