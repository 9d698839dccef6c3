/*
 * Fills the lists of the terms page in the browser, again whenever its texts change.
 */
import { TERMS_LISTS } from './legalLists';
import { followTexts, renderLegalLists } from './renderLegalLists';

followTexts(renderTermsPage);

function renderTermsPage() {
  renderLegalLists('terms_page', TERMS_LISTS);
}
