import { bindSiteHeader } from '../../src/content/siteShell/bindSiteHeader';

bindSiteHeader();
// Pages that replace their content in place announce it so, and bring a new header.
document.addEventListener('astro:page-load', () => bindSiteHeader());
