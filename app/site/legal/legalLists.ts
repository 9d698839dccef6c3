/**
 * Tells which text fills which list or table of the legal pages, and in what shape. A table takes
 * two entries, one for its headers and one for its rows. The privacy page passes its record to
 * renderLegalLists along with the name of its group of texts.
 */
type Shape = 'list' | 'headers' | 'rows';

/** The lists and tables of the privacy policy by id, each with its text's key and its shape. */
export const PRIVACY_LISTS: Record<string, [key: string, shape: Shape]> = {
  'privacy-controller-list': ['controller.list', 'list'],
  'privacy-provided-headers': ['collect.provided_headers', 'headers'],
  'privacy-provided-rows': ['collect.provided_rows', 'rows'],
  'privacy-auto-headers': ['collect.auto_headers', 'headers'],
  'privacy-auto-rows': ['collect.auto_rows', 'rows'],
  'privacy-not-collect-list': ['collect.not_collect_list', 'list'],
  'privacy-use-headers': ['use.headers', 'headers'],
  'privacy-use-rows': ['use.rows', 'rows'],
  'privacy-local-list': ['local_first.list', 'list'],
  'privacy-cookies-headers': ['cookies.headers', 'headers'],
  'privacy-cookies-rows': ['cookies.rows', 'rows'],
  'privacy-thirdparty-headers': ['third_party.headers', 'headers'],
  'privacy-thirdparty-rows': ['third_party.rows', 'rows'],
  'privacy-security-list': ['security.list', 'list'],
  'privacy-retention-list': ['retention.list', 'list'],
  'privacy-rights-headers': ['rights.headers', 'headers'],
  'privacy-rights-rows': ['rights.rows', 'rows'],
  'privacy-contact-list': ['contact.list', 'list'],
};

/**
 * The terms hold plain lists only. The key contact.list is in the privacy record too, so a key is
 * unique only within its own page.
 */
export const TERMS_LISTS: Record<string, [key: string, shape: Shape]> = {
  'terms-intro-list': ['intro.list', 'list'],
  'terms-account-list': ['account.list', 'list'],
  'terms-disputes-list': ['disputes.list', 'list'],
  'terms-aup-list': ['aup.list', 'list'],
  'terms-contact-list': ['contact.list', 'list'],
};
