export type ReleaseNoteItem = {
  type?: 'feature' | 'improvement' | 'fix';
  text: string;
  /** The name of the module that readers know: `Board`, or an area's name in their language. */
  module?: string;
  /** The part of the text that is set in bold. */
  emphasis?: string;
  /** The change concerns only the desktop application for this system. */
  platform?: 'mac';
};

type InBoth<Value> = { 'zh-CN': Value; en: Value };

export type ReleaseNotesEntry = {
  /** The day of the release, as YYYY-MM-DD. */
  date: string;
  /** With a leading `v`. Empty for a release without a number. */
  version: string;
  title: InBoth<string>;
  notes: InBoth<{
    /** Each change in everyday words, told by a moment in which it helps. */
    highlights: readonly ReleaseNoteItem[];
    improvements?: readonly ReleaseNoteItem[];
    /** The same changes as a precise list. */
    formal: readonly ReleaseNoteItem[];
  }>;
  /** Set for releases that only readers of the precise list see. */
  audience?: 'agent';
};

/** What is known of a version: only its number, or also the notes that were published with it. */
export type VersionInfo = {
  version: string;
  title?: Partial<InBoth<string>>;
  highlights?: Partial<InBoth<readonly ReleaseNoteItem[]>>;
};

type Releases = readonly ReleaseNotesEntry[];

const MOST_HIGHLIGHTS = 3;

/** The notes to publish with a version. Older installations read only `notes`, which is plain text. */
export function createUserVersionNotes(version: string, releases: Releases) {
  const inBoth = <Value>(
    read: (info: VersionInfo, language: string, releases: Releases) => Value,
  ) => ({
    'zh-CN': read({ version }, 'zh-CN', releases),
    en: read({ version }, 'en', releases),
  });
  const { 'zh-CN': zh, en } = inBoth(formatReleaseHighlights);
  return {
    notes: { zh, en },
    highlights: inBoth(getReleaseHighlights),
    title: inBoth(getReleaseTitle),
  };
}

/** A title and a line for each highlight. Empty if there are none. */
export function formatReleaseHighlights(
  info: VersionInfo,
  language = 'zh-CN',
  releases: Releases = [],
): string {
  const labels = TYPE_LABELS[toLocale(language)];
  const lines = getReleaseHighlights(info, language, releases).map((item) => {
    const marks = [item.type && labels[item.type], item.module, item.platform === 'mac' && 'Mac'];
    return ['•', ...marks.filter(Boolean).map((mark) => `[${mark}]`), item.text].join(' ');
  });
  if (!lines.length) return '';
  return [getReleaseTitle(info, language, releases), lines.join('\n')].filter(Boolean).join('\n\n');
}

export function getReleaseHighlights(
  info: VersionInfo,
  language = 'zh-CN',
  releases: Releases = [],
): ReleaseNoteItem[] {
  if (!info.version) return [];
  const locale = toLocale(language);
  const items: unknown =
    info.highlights?.[locale] ?? findRelease(info, releases)?.notes[locale].highlights;
  if (!Array.isArray(items)) return [];
  return items
    .filter((item) => typeof item?.text === 'string' && item.text.trim())
    .slice(0, MOST_HIGHLIGHTS);
}

export function getReleaseTitle(
  info: VersionInfo,
  language = 'zh-CN',
  releases: Releases = [],
): string {
  if (!info.version) return '';
  const locale = toLocale(language);
  const title: unknown = info.title?.[locale] ?? findRelease(info, releases)?.title[locale];
  return typeof title === 'string' ? title : '';
}

export function toLocale(language: string) {
  return language.startsWith('zh') ? 'zh-CN' : 'en';
}

const TYPE_LABELS = {
  'zh-CN': { feature: '新功能', improvement: '优化', fix: '修复' },
  en: { feature: 'New', improvement: 'Improved', fix: 'Fixed' },
};

function findRelease({ version }: VersionInfo, releases: Releases) {
  return releases.find((release) => bareVersion(release.version) === bareVersion(version));
}

function bareVersion(version: string) {
  return version.replace(/^v/, '');
}
