import type { ElementType } from 'react';
import { LANGUAGES, readLocale } from '../../scripts/build/localeFiles';

const TEXTS = Object.fromEntries(
  LANGUAGES.map((language) => [language, readLocale(language, import.meta.env)]),
);

type TextProps = {
  k: string;
  as?: ElementType;
  /** The attribute that holds the text. Without one, the element itself does. */
  attr?: string;
  args?: Record<string, string>;
  [attribute: string]: unknown;
};

/** An element with a key's Chinese text, or nothing. `data-i18n` leads scripts to the English one. */
export function Text({ k, as: Element = 'span', attr, args, ...rest }: TextProps) {
  const text = find(k);
  if (typeof text !== 'string') return null;
  const shown = fill(text, args);
  const content = attr
    ? { [attr]: shown }
    : { dangerouslySetInnerHTML: { __html: asMarkup(shown) } };
  return (
    <Element
      {...rest}
      {...content}
      data-i18n={k}
      data-i18n-attr={attr}
      data-i18n-args={args && JSON.stringify(args)}
    />
  );
}

/** What the Chinese dictionary holds at a key: a text, a list or an object. */
export const find = (key: string): unknown => findIn('zh-CN', key);

/** The names below a key, in the order of the dictionary. */
export function keysOf(key: string): string[] {
  const node = find(key);
  return node instanceof Object ? Object.keys(node) : [];
}

/** The English texts of all keys in the page's markup. */
export function pickEnglish(markup: string): Record<string, unknown> {
  const keys = new Set([...markup.matchAll(/data-i18n="([^"]+)"/g)].map(([, key = '']) => key));
  return Object.fromEntries([...keys].map((key) => [key, findIn('en', key)]));
}

export const findIn = (language: string, key: string): unknown =>
  key
    .split('.')
    .reduce<unknown>(
      (node, name) => (node as Record<string, unknown> | undefined)?.[name],
      TEXTS[language],
    );

const fill = (text: string, args: Record<string, string> = {}) =>
  text.replace(/{{\s*(\w+)\s*}}/g, (_mark, name) => args[name] ?? '');

/** Only texts with an element are markup. In all others, `&` stands for itself. */
const asMarkup = (text: string) => (text.includes('<') ? text : text.replaceAll('&', '&amp;'));
