/*
 * Shows the full changelog as a page of its own, between the navigation and the footer of the
 * site. The releases are read once when the module loads, and the paper view below does the rest.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { getReleaseNotes } from '../releaseNotes';
import { SiteShell } from '../siteShell/SiteShell';
import { ChangelogCompanion } from './ChangelogCompanion';
import { ChangelogPaperView } from './ChangelogPaperView';

const RELEASES = getReleaseNotes();

export function ChangelogPage() {
  const { t } = useTranslation();
  const heading = t('common.changelog');
  // The heading is a translated text, so the title of the browser tab follows a change of
  // language.
  useEffect(() => {
    document.title = `${heading} · Tavrin`;
  }, [heading]);

  // The variable tells the sticky page titles in ReadingModeTabs to stop below the site header;
  // without it they would stick at 0px.
  return (
    <div className="flex min-h-dvh flex-col [--changelog-sticky-top:var(--site-header)]">
      <SiteShell part="nav" />
      <main className="mx-auto w-full max-w-6xl grow px-4 pt-(--site-header) pb-16 sm:px-6">
        <div className="mt-6 mb-8 flex items-center gap-3 border-line-strong border-b pt-6 pb-5">
          <h1 className="font-extrabold text-3xl tracking-tight">{heading}</h1>
          <ChangelogCompanion inline />
        </div>
        <h2 className="sr-only">{t('common.fullChangelog')}</h2>
        <ChangelogPaperView entries={RELEASES} />
      </main>
      <SiteShell part="footer" />
    </div>
  );
}
