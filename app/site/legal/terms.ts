import { TERMS_LISTS } from './legalLists';
import { renderLegalLists } from './renderLegalLists';

renderLegalLists('terms_page', TERMS_LISTS);
