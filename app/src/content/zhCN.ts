import brainDump from './locales/zh-CN/brainDump.json';
import calendar from './locales/zh-CN/calendar.json';
import common from './locales/zh-CN/common.json';

export const ZH_CN_MESSAGES = { brainDump, calendar, common };
