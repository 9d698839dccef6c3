/*
 * Draws the reference page of the task API from tables kept with the backend's functions, so
 * operations, fields and error codes need no second list here. ApiPage walks through these tables,
 * `say` writes a text in both languages, and describeValue puts a field's schema into a few words.
 * writeDocuments renders the page to static markup, so state and click handlers would have no
 * effect here; page.js adds what reacts to the reader. Links to files are absolute, built on
 * CLOUD_MCP_URL, so they also work in the copy that the desktop application opens.
 */
import { CLOUD_MCP_URL } from '../../src/services/cloudApi';
import type { Schema } from '../../supabase/functions/_shared/mcpTools';
import { CODES } from '../../supabase/functions/tasks-api/describeApi';
import { getFields, OPERATIONS } from '../../supabase/functions/tasks-api/operations';
import { EXAMPLES, MCP_CONFIGURATION } from './examples';
import { CHINESE_ERRORS, LIMITS, RULES, TOOL_WORDS, type Words } from './texts';

/** The page holds both languages. Its styles hide the one that the reader does not use. */
export function ApiPage() {
  // An example without an English text gets no `lang`, as it serves both readers; with one, each
  // block is marked with its language. Error codes without Chinese words fall back to the English
  // ones.
  return (
    <main>
      <header>
        <h1>{say(['TAVRIN 云端 API', 'TAVRIN cloud API'])}</h1>
        <p>
          {say([
            '用手机、脚本或 AI 助手读写你的事项和 Board，电脑无需开机。',
            'Reach your tasks and your board from a phone, a script or an assistant, while your computer is off.',
          ])}
        </p>
      </header>

      <h2 id="start">{say(['开始使用', 'Getting started'])}</h2>
      <p>
        {say([
          '登录并完成一次云同步，然后在「设置 → 配置 MCP / API」中生成访问密钥。密钥可以读写全部云端事项和 Board，请勿公开。',
          'Sign in and sync once. Then make your access key in Settings → Configure MCP / API. It opens all of your tasks and your board, so keep it private.',
        ])}
      </p>
      {EXAMPLES.map(([title, text, english]) => (
        <section key={text}>
          <h3>{say(title)}</h3>
          <pre lang={english && 'zh-CN'}>
            <code>{text}</code>
          </pre>
          {english && (
            <pre lang="en">
              <code>{english}</code>
            </pre>
          )}
        </section>
      ))}

      <h2 id="rules">{say(['约定', 'Rules'])}</h2>
      <ul>
        {RULES.map((rule) => (
          <li key={rule[1]}>{say(rule)}</li>
        ))}
      </ul>

      <h2 id="operations">{say(['接口', 'Operations'])}</h2>
      {OPERATIONS.map((operation) => (
        <section key={operation.id} id={operation.id}>
          <h3>
            <code>
              {operation.method} /api/v1{operation.path}
            </code>
          </h3>
          {operation.variants.map((variant) => {
            // An operation can have several variants with different fields, so the fields and the
            // required ones are worked out for each variant.
            const { properties, required } = getFields(operation, variant);
            const fields = Object.entries(properties);
            return (
              <div key={variant.tool}>
                <p>{say(TOOL_WORDS[variant.tool] ?? ['', ''])}</p>
                {fields.length > 0 && (
                  <table>
                    <thead>
                      <tr>
                        <th>{say(['字段', 'Field'])}</th>
                        <th>{say(['取值', 'Value'])}</th>
                      </tr>
                    </thead>
                    <tbody>
                      {fields.map(([name, schema]) => (
                        <tr key={name}>
                          <td>
                            <code>{name}</code>
                            {required.includes(name) && <small>{say(['必填', 'required'])}</small>}
                          </td>
                          <td>{describeValue(schema)}</td>
                        </tr>
                      ))}
                    </tbody>
                  </table>
                )}
              </div>
            );
          })}
        </section>
      ))}

      <h2 id="errors">{say(['错误', 'Errors'])}</h2>
      <p>
        {say(['错误以这种形式返回：', 'An error looks like this: '])}
        <code>{'{"error": "version_conflict"}'}</code>
      </p>
      <table>
        <tbody>
          {Object.entries(CODES).map(([status, english]) => (
            <tr key={status}>
              <th scope="row">{status}</th>
              <td>{say([CHINESE_ERRORS[status] ?? english, english])}</td>
            </tr>
          ))}
        </tbody>
      </table>

      <h2 id="limits">{say(['额度', 'Limits'])}</h2>
      <table>
        <tbody>
          {LIMITS.map(([what, limit]) => (
            <tr key={limit}>
              <th scope="row">{say(what)}</th>
              <td>{limit}</td>
            </tr>
          ))}
        </tbody>
      </table>

      <h2 id="phone">{say(['在手机上使用', 'On your phone'])}</h2>
      <p>
        {say([
          '在 Scriptable 中新建脚本，粘贴以下文件的全部内容，然后运行。脚本带有主屏幕小组件，第一次运行时会询问访问密钥。',
          'Make a new script in Scriptable, paste all of one of these files into it and run it. It asks for your access key once, and draws widgets too.',
        ])}
      </p>
      <ul>
        {[...SCRIPTS, ...SHORTCUTS].map((file) => (
          <li key={file}>
            <a href={new URL(`/examples/${file}`, CLOUD_MCP_URL).href}>{file}</a>
          </li>
        ))}
      </ul>
      {SHORTCUTS.length === 0 && (
        <p>{say(['快捷指令文件尚未提供。', 'The files for Shortcuts are not available yet.'])}</p>
      )}

      <h2 id="mcp">MCP</h2>
      <p>
        {say([
          'AI 助手使用同一个密钥。连接方式选择 Streamable HTTP，地址为 ',
          'Assistants use the same key. Choose Streamable HTTP and the address ',
        ])}
        <code>{CLOUD_MCP_URL}</code>
      </p>
      <pre>
        <code>{MCP_CONFIGURATION}</code>
      </pre>

      <h2 id="more">{say(['更多', 'More'])}</h2>
      <ul>
        {DOCUMENTS.map(([file, words]) => (
          <li key={file}>
            <a href={new URL(file, CLOUD_MCP_URL).href}>{file}</a> {say(words)}
          </li>
        ))}
      </ul>
    </main>
  );
}

const SCRIPTS = ['TAVRIN.scriptable', 'TAVRIN-Board.scriptable'];

/** Files that only the phone's own application can make. Each is listed once it is in the folder. */
const SHORTCUTS = Object.keys(
  import.meta.glob('../../public/examples/*.shortcut', { query: '?url' }),
).map((path) => path.slice(path.lastIndexOf('/') + 1));

/**
 * A name without a leading slash takes the place of the last part of CLOUD_MCP_URL's path: from
 * `/a/b`, `MCP.md` would lead to `/a/MCP.md`. The names must match the keys that writeDocuments
 * returns.
 */
const DOCUMENTS: readonly (readonly [string, Words])[] = [
  ['openapi.json', ['接口描述（OpenAPI 3.1）', 'for your tools (OpenAPI 3.1)']],
  ['MCP.md', ['MCP 使用说明', 'about the tools for assistants']],
  ['API_CHANGELOG.md', ['变更记录', 'what has changed']],
];

/**
 * Both texts go into the markup, each with its own `lang`, because the language is known only in
 * the reader's browser.
 */
const say = ([chinese, english]: Words) => (
  <>
    <span lang="zh-CN">{chinese}</span>
    <span lang="en">{english}</span>
  </>
);

/**
 * Sums up a schema, the most exact statement first: a list of values, then a fixed value, then
 * type, range and entries. An integer from 1 to 100 becomes `integer, 1–100`; an array of at most
 * 20 objects with a text becomes `array, ≤ 20 ({ text })`.
 */
function describeValue({ type, enum: values, const: value, items, ...limits }: Schema): string {
  if (Array.isArray(values)) return values.join(' | ');
  // Comparing with undefined lets `false` and 0 through as fixed values. JSON keeps the quotes of
  // a text, so "1" and 1 look different.
  if (value !== undefined) return JSON.stringify(value);
  const { minimum, maximum, maxLength, maxItems } = limits;
  const most = maxLength ?? maxItems;
  // A minimum of 0 counts too, hence the comparison with undefined. Without a maximum the range
  // stays open, as in `1–`. Without any limit it is undefined and gets left out below.
  const range = minimum === undefined ? most && `≤ ${most}` : `${minimum}–${maximum ?? ''}`;
  const entry = items ? ` (${describeEntry(items as Schema)})` : '';
  // `type` may be one name or a list; `flat` makes both a list, so `['string', 'null']` reads
  // `string | null`.
  return [type].flat().join(' | ') + (range ? `, ${range}` : '') + entry;
}

/**
 * Names an entry's fields without their types. Alternatives are described one by one and joined,
 * as in `{ id, text } | { id }`.
 */
const describeEntry = ({ anyOf, properties }: Schema): string =>
  Array.isArray(anyOf)
    ? anyOf.map(describeEntry).join(' | ')
    : `{ ${Object.keys(properties ?? {}).join(', ')} }`;
