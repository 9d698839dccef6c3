import { bindSiteHeader } from '../../src/content/siteShell/bindSiteHeader';

bindSiteHeader();
// Pages that change in place bring another header with them.
document.addEventListener('astro:page-load', () => bindSiteHeader());
