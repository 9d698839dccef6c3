/*
 * Builds the privacy and terms pages from the dictionary alone: the name and shape of an entry
 * decide whether it becomes a heading, table, list or paragraph. `LegalPage` walks through the
 * sections and hands tables to `Table`, and both go through nested entries with `texts`. What they
 * pass along are dictionary keys, which `Text` turns into words at the end.
 */
import type { ReactNode } from 'react';
import { PRIVACY_LISTS, TERMS_LISTS } from '../legal/legalLists';
import { find, keysOf, Text } from '../texts';

export const PrivacyPage = () => <LegalPage page="privacy_policy_page" lists={PRIVACY_LISTS} />;

export const TermsPage = () => <LegalPage page="terms_page" lists={TERMS_LISTS} />;

/**
 * The type comes from the privacy lists, so the lists of the terms must have the same shape.
 */
type LegalPageProps = { page: string; lists: typeof PRIVACY_LISTS };

/** Shows all texts of a legal page in the order of the dictionary. */
function LegalPage({ page, lists }: LegalPageProps) {
  const parts = keysOf(`${page}.sections`);
  // Finds the element id whose list names this key first, or undefined, which leaves the element
  // without an id.
  const idOf = (key: string) => Object.keys(lists).find((id) => lists[id]?.[0] === key);
  return (
    <article className="prose legal">
      <Text as="h1" k={`${page}.hero.title`} />
      <Text as="p" className="muted" k={`${page}.hero.updated`} />
      <Text as="p" className="summary" k={`${page}.hero.tldr`} />
      {parts.map((part) => (
        <section key={part} id={part}>
          {keysOf(`${page}.sections.${part}`).map((name) => {
            // The full key finds the text, while the lists know an entry only by its section and
            // name.
            const key = `${page}.sections.${part}.${name}`;
            const id = idOf(`${part}.${name}`);
            if (name === 'title') return <Text as="h2" key={name} k={key} />;
            // `Table` shows the headers together with the rows.
            if (name.endsWith('headers')) return null;
            // Must come before the test for arrays, which would show rows that are an array as a
            // plain list.
            if (name.endsWith('rows')) {
              // The names pair up by their ending: `rows` belongs to `headers`, and `data_rows` to
              // `data_headers`.
              const heads = name.replace('rows', 'headers');
              return (
                <Table
                  key={name}
                  id={id}
                  rows={key}
                  heads={`${page}.sections.${part}.${heads}`}
                  headsId={idOf(`${part}.${heads}`)}
                />
              );
            }
            // An array becomes a list with one item for each entry.
            if (Array.isArray(find(key))) {
              return (
                <ul key={name} id={id}>
                  {texts(key, (item) => (
                    <Text as="li" key={item} k={item} />
                  ))}
                </ul>
              );
            }
            // Each plain text of a section named `law` gets a list with this same id. Ids must be
            // unique, so such a section can hold only one plain text besides its title.
            if (part === 'law') {
              return (
                <ul key={name} id="terms-disputes-list" className="bare">
                  <Text as="li" k={key} />
                </ul>
              );
            }
            return <Text as="p" key={name} k={key} />;
          })}
        </section>
      ))}
    </article>
  );
}

/**
 * `rows` and `heads` are dictionary keys, not texts. `id` goes to the table's body and `headsId`
 * to its header row.
 */
type TableProps = { id?: string; rows: string; heads: string; headsId?: string };

function Table({ id, rows, heads, headsId }: TableProps) {
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: a wide table must scroll by keyboard, too.
    <div className="table-scroll" tabIndex={0}>
      <table>
        <thead>
          <tr id={headsId}>
            {texts(heads, (head) => (
              <Text as="th" key={head} k={head} />
            ))}
          </tr>
        </thead>
        <tbody id={id}>
          {texts(rows, (row) => (
            <tr key={row}>
              {texts(row, (cell) => (
                <Text as="td" key={cell} k={cell} />
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}

/**
 * Calls `show` with the full key of each entry. `Table` nests it: the key `x.rows` leads to a row
 * such as `x.rows.0`, and that to a cell such as `x.rows.0.1`.
 */
const texts = (key: string, show: (key: string) => ReactNode) =>
  keysOf(key).map((name) => show(`${key}.${name}`));
