/*
 * Renders the changelog as one collapsible article per release, with the first one opened and
 * badged as the latest. Both reading pages of a release are put into the document side by side,
 * and CSS container queries decide what is seen. From 52rem of container width both pages show;
 * below that, the reading mode passed in by the parent selects one. Nothing here sorts the
 * entries, so the caller has to pass the newest first.
 */
import { ChevronDownIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { type ReleaseNotesEntry, toLocale } from '../../records/releaseNotes';
import { Badge } from '../../ui/Badge';
import { ChangelogItemList } from './ChangelogItemList';
import { READING_MODES, type ReadingMode } from './readingModes';

type ChangelogEntriesProps = { entries: readonly ReleaseNotesEntry[]; readingMode?: ReadingMode };

export function ChangelogEntries({ entries, readingMode = 'nefo' }: ChangelogEntriesProps) {
  return entries.map((entry, position) => (
    <Release
      key={`${entry.date}-${entry.version}`}
      entry={entry}
      readingMode={readingMode}
      isLatest={position === 0}
    />
  ));
}

type ReleaseProps = { entry: ReleaseNotesEntry; readingMode: ReadingMode; isLatest: boolean };

function Release({ entry, readingMode, isLatest }: ReleaseProps) {
  const { t, i18n } = useTranslation();
  const { date, version, audience } = entry;
  const locale = toLocale(i18n.language);
  // The improvements may be missing, so they default to an empty list; the highlights and formal
  // items must exist in each locale.
  const { highlights, improvements = [], formal } = entry.notes[locale];
  const texts = { nefo: [...highlights, ...improvements], agent: formal };
  // A release without formal items gets only its everyday page. That page then ignores the reading
  // mode, because otherwise a narrow view in agent mode would show an opened release with nothing
  // in it.
  const pages = READING_MODES.filter(({ mode }) => mode === 'nefo' || formal.length);
  // A release for agents is still rendered in the everyday mode, but hidden where the view is
  // narrow.
  const isForReader = audience !== 'agent' || readingMode === 'agent';

  // React writes the open attribute again only when its value changes, so a release that the
  // reader has opened or closed stays so when the language or the reading mode changes.
  return (
    <article className={`changelog-entry ${isForReader ? '' : HIDDEN_WHERE_NARROW}`}>
      <details open={isLatest} className="group">
        <summary className="flex min-h-16 cursor-pointer list-none items-center rounded-note gap-4 px-5 py-4 -outline-offset-4 @min-[52rem]/changelog:px-8 [&::-webkit-details-marker]:hidden">
          <div className="min-w-0 flex-1 @min-[52rem]/changelog:pe-[50%]">
            <p className="flex flex-wrap items-center gap-x-2.5 gap-y-1 text-muted text-note tabular-nums">
              {version && <span className="font-semibold text-ink">{version}</span>}
              <time dateTime={date}>{formatDay(date, i18n.language)}</time>
              {isLatest && (
                <Badge tone="clay" className="ring-1 ring-clay/40">
                  {t('common.changelogLatest')}
                </Badge>
              )}
            </p>
            <h3 className="mt-1 font-semibold text-lg wrap-anywhere">
              {entry.title[locale] || version}
            </h3>
          </div>
          <ChevronDownIcon className="size-5 shrink-0 text-muted transition-transform group-open:rotate-180" />
        </summary>
        <div
          className={`changelog-paper grid ${pages.length > 1 ? '@min-[52rem]/changelog:grid-cols-2' : ''}`}
        >
          {pages.map(({ mode, label, page }) => (
            <section
              key={mode}
              aria-label={t(label)}
              className={`px-5 pt-2 pb-7 @min-[52rem]/changelog:px-8 ${page} ${mode === readingMode || pages.length === 1 ? '' : HIDDEN_WHERE_NARROW}`}
            >
              <ChangelogItemList
                items={texts[mode]}
                macLabel={t('common.changelogMacOnly')}
                emphasize
              />
            </section>
          ))}
        </div>
      </details>
    </article>
  );
}

/**
 * The width refers to the container named changelog, which ChangelogPaperView declares. Outside
 * such a container the query never matches, and the element stays hidden.
 */
const HIDDEN_WHERE_NARROW = 'hidden @min-[52rem]/changelog:block';

/** Formats the day of a release, which is the same in every time zone. */
function formatDay(date: string, language: string): string {
  // A date without a time is read as midnight UTC. In New York, 2026-09-18 would be shown as
  // September 17 if the time zone were not fixed here.
  return new Date(date).toLocaleDateString(language, {
    year: 'numeric',
    month: 'short',
    day: 'numeric',
    timeZone: 'UTC',
  });
}
