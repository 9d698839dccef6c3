import { PRIVACY_LISTS } from './legalLists';
import { renderLegalLists } from './renderLegalLists';

renderLegalLists('privacy_policy_page', PRIVACY_LISTS);
