import { SITE_PATHS } from '../../app/site/paths';

/** All pages of the site. `/privacy-policy` only redirects to one of them. */
export const PAGES = SITE_PATHS.filter((path) => path !== '/privacy-policy');
