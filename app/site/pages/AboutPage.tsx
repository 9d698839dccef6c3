/*
 * Lays out the about page as a single column of prose from texts that are looked up by key.
 */
import { Text } from '../texts';

/**
 * The list and the last sections build their keys from the arrays, so a fifth remark needs both
 * `about_page.philosophy.list5` and a 5 in the array.
 */
export function AboutPage() {
  return (
    <article className="prose">
      <Text as="p" className="eyebrow" k="about_page.nav.current" />
      <Text as="h1" k="about_page.hero.title" />
      <Text as="p" className="lead" k="about_page.intro.lead" />
      <Text as="p" k="about_page.intro.body" />
      <Text as="h2" k="about_page.philosophy.title" />
      <Text as="p" k="about_page.philosophy.p1" />
      <Text as="p" k="about_page.philosophy.p2" />
      <ul className="notes">
        {[1, 2, 3, 4].map((number) => (
          <Text as="li" key={number} k={`about_page.philosophy.list${number}`} />
        ))}
      </ul>
      {['play', 'contact'].map((part) => (
        <section key={part}>
          <Text as="h2" k={`about_page.${part}.title`} />
          <Text as="p" k={`about_page.${part}.body`} />
        </section>
      ))}
    </article>
  );
}
