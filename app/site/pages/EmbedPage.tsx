/*
 * Lays out the gallery in which a visitor chooses a module, sees it in a frame and copies the
 * markup for embedding it. Nothing here reacts to the choice or the copy button; the elements
 * carry ids by which a script can find them.
 */
import { describeFrame, EMBED_MODULES } from '../embed/modules';
import { Text } from '../texts';

/**
 * Computed once, for the state in which the page is delivered. The `select` marks no option, so
 * browsers begin with the first of `EMBED_MODULES`, and frame and choice agree at the start only
 * if that is `clock`.
 */
const { address, title, markup } = describeFrame('clock', 'zh-CN');

const text = (name: string) => `embed_gallery.${name}`;

export function EmbedPage() {
  return (
    <div className="wrap">
      <header className="opening">
        <Text as="h1" k={text('title')} />
        <Text as="p" className="lead" k={text('description')} />
      </header>
      <p className="actions">
        <Text as="label" htmlFor="module" k={text('module')} />
        <select id="module">
          {Object.entries(EMBED_MODULES).map(([module, label]) => (
            <option key={module} value={module}>
              {label['zh-CN']}
            </option>
          ))}
        </select>
      </p>
      <iframe
        data-tavrin-embed
        className="embedded"
        src={address}
        title={title}
        allow="autoplay"
        referrerPolicy="strict-origin-when-cross-origin"
        height={640}
      />
      <div className="code-head">
        <Text as="h2" k={text('code')} />
        <Text as="button" type="button" id="copy" className="button plain" k={text('copy')} />
      </div>
      <pre>
        <code id="code">{markup}</code>
      </pre>
      <Text as="p" className="muted" k={text('note')} />
      <script src="/embed.js" defer />
    </div>
  );
}
