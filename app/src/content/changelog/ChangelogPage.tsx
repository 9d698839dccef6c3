import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { getReleaseNotes } from '../releaseNotes';
import { ChangelogCompanion } from './ChangelogCompanion';
import { ChangelogPaperView } from './ChangelogPaperView';

const RELEASES = getReleaseNotes();

export function ChangelogPage() {
  const { t } = useTranslation();
  const heading = t('common.changelog');
  useEffect(() => {
    document.title = `${heading} · Tavrin`;
  }, [heading]);

  return (
    <main className="mx-auto min-h-dvh max-w-6xl px-4 pb-16 sm:px-6">
      <a href="/" className="inline-flex min-h-14 items-center font-extrabold text-lg">
        Tavrin
      </a>
      <div className="mb-8 flex items-center gap-3 border-line-strong border-b pt-6 pb-5">
        <h1 className="font-extrabold text-3xl tracking-tight">{heading}</h1>
        <ChangelogCompanion inline />
      </div>
      <h2 className="sr-only">{t('common.fullChangelog')}</h2>
      <ChangelogPaperView entries={RELEASES} />
    </main>
  );
}
