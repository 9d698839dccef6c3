import { useState } from 'react';
import type { ReleaseNotesEntry } from '../../records/releaseNotes';
import { ChangelogEntries } from './ChangelogEntries';
import './changelog.css';
import { ReadingModeTabs } from './ReadingModeTabs';
import type { ReadingMode } from './readingModes';

/** Shows the releases as a notebook: both of its pages if there is room, otherwise one at a time. */
export function ChangelogPaperView({ entries }: { entries: readonly ReleaseNotesEntry[] }) {
  const [readingMode, setReadingMode] = useState<ReadingMode>('nefo');
  return (
    <div className="changelog-paper-view @container/changelog">
      <ReadingModeTabs readingMode={readingMode} onReadingModeChange={setReadingMode} />
      <ChangelogEntries entries={entries} readingMode={readingMode} />
    </div>
  );
}
