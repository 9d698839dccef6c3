/*
 * Lays out the page at `/data` from texts below `data_page.redesign`: an illustrated thread of
 * notes, a pair of remarks, a set of cards and a closing link.
 */
import { Text } from '../texts';

/**
 * Each name picks two texts, as `idea` does with `idea_label` and `idea`. The order here is the
 * order on the page.
 */
const NOTES = ['idea', 'saved', 'experience', 'connection', 'action', 'context'];
/**
 * Each name needs a text with `_title` and one with `_body`, such as `local_title` and
 * `local_body`.
 */
const PROMISES = ['local', 'sync', 'freedom', 'review', 'connect', 'step'];

/**
 * The `illustration` text goes into the list's `aria-label`, which leaves the notes as its
 * content.
 */
export function DataPage() {
  const text = (name: string) => `data_page.redesign.${name}`;
  return (
    <div className="wrap">
      <header className="opening">
        <Text as="p" className="eyebrow" k={text('eyebrow')} />
        <Text as="h1" k={text('headline')} />
        <Text as="p" className="lead" k={text('intro')} />
      </header>
      <figure className="thread">
        <Text as="ol" attr="aria-label" k={text('illustration')}>
          {NOTES.map((note) => (
            <li key={note}>
              <Text as="small" k={text(`${note}_label`)} />
              <Text as="p" k={text(note)} />
            </li>
          ))}
        </Text>
        <Text as="figcaption" k={text('caption')} />
      </figure>
      <section className="pair">
        {['brain', 'ownership'].map((name) => (
          <div key={name}>
            <Text as="h2" k={text(name)} />
            <Text as="p" k={text(name === 'brain' ? 'brain_body' : 'ownership_note')} />
          </div>
        ))}
      </section>
      <div className="cards">
        {PROMISES.map((name) => (
          <section key={name} className="lens-card">
            <Text as="h3" k={text(`${name}_title`)} />
            <Text as="p" k={text(`${name}_body`)} />
          </section>
        ))}
      </div>
      <section className="closing">
        <Text as="h2" k={text('closing')} />
        <Text as="a" href="/brain-dump" className="button" k={text('start')} />
      </section>
    </div>
  );
}
