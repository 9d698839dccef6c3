/*
 * Puts the shell, which is rendered as a string, into a React page and connects it to the
 * application's language. A press on a language button reaches `setLanguage`; the new language
 * then produces new markup, and the header in it is bound again.
 */
import { useEffect, useMemo, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { setLanguage } from '../../services/i18n';
import { bindSiteHeader } from './bindSiteHeader';
import { renderSiteShell } from './renderSiteShell';
import './siteShell.css';

/** The web site's header or footer, on a page of the application. */
export function SiteShell({ part }: { part: 'nav' | 'footer' }) {
  const { i18n } = useTranslation();
  const lang = i18n.language.startsWith('en') ? 'en' : 'zh-CN';
  const place = useRef<HTMLDivElement>(null);
  const markup = useMemo(() => {
    const shellPart = part === 'nav' ? 'header' : 'footer';
    return { __html: renderSiteShell({ part: shellPart, lang, pathname: '/changelog' }) };
  }, [part, lang]);

  // New markup brings a new header element without listeners. Having `markup` among the
  // dependencies makes the cleanup release the old header before the new one is bound.
  useEffect(() => {
    if (part !== 'nav' || !markup) return;
    // `bindSiteHeader` reads the language from the page.
    document.documentElement.lang = lang;
    return bindSiteHeader(place.current?.querySelector<HTMLElement>('[data-site-header]'));
  }, [part, lang, markup]);

  // Listens on the surrounding element, which stays when its content is replaced, so binding once
  // is enough.
  useEffect(() => {
    const choose = ({ target }: MouseEvent) => {
      const control = target instanceof Element && target.closest<HTMLElement>('[data-i18n-lang]');
      if (control) setLanguage(control.dataset.i18nLang);
    };
    const element = place.current;
    element?.addEventListener('click', choose);
    return () => element?.removeEventListener('click', choose);
  }, []);

  // biome-ignore lint/security/noDangerouslySetInnerHtml: the markup holds our own texts and settings.
  return <div ref={place} className="contents" dangerouslySetInnerHTML={markup} />;
}
