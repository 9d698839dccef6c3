/*
 * Hands followTexts the function that renders the privacy policy's lists.
 */
import { PRIVACY_LISTS } from './legalLists';
import { followTexts, renderLegalLists } from './renderLegalLists';

followTexts(renderPrivacyPage);

function renderPrivacyPage() {
  renderLegalLists('privacy_policy_page', PRIVACY_LISTS);
}
