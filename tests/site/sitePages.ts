import { SITE_PATHS } from '../../app/site/paths';

/** Each page of the site once. */
export const PAGES = SITE_PATHS.filter((path) => path !== '/privacy-policy');
