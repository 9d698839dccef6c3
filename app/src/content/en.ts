import brainDump from './locales/en/brainDump.json';
import calendar from './locales/en/calendar.json';
import common from './locales/en/common.json';

export const EN_MESSAGES = { brainDump, calendar, common };
