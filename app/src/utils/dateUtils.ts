/** A local date: a whole day, a time of today or, without either flag, an exact moment. */
export type ParsedDate = Date & {
  isDateOnly?: boolean;
  isTimeOnly?: boolean;
  /** The typed hours and minutes. This time may not exist today, if the clocks go forward. */
  clock?: readonly [hours: number, minutes: number];
};

/** A text without its date tokens, and its due date in the stored form. */
export type TaskInput = { text: string; date: string | null };

export function parseTaskInput(text: unknown, now = new Date()): TaskInput {
  const typed = String(text ?? '');
  const marked = typed.replaceAll('＠', '@');
  if (!marked.includes('@')) return { text: typed.trim(), date: null };

  let day: ParsedDate | null = null;
  let time: ParsedDate | null = null;
  const rest = marked.replace(DATE_TOKEN, (token, tag) => {
    const date = parseDateFromText(tag, now);
    if (!date) return token;
    if (!date.isTimeOnly) day = date;
    if (!date.isDateOnly) time = date;
    return '';
  });
  return { text: rest.replace(/\s+/g, ' ').trim(), date: toStoredDate(day, time) };
}

/** What is found without a tag is an address or a version, as in `tool@4.17`, which hold no date. */
const DATE_TOKEN = /https?:\/\/[!-~]*[!-?A-~]|[a-z\d]@\d+\.\d+(?!\S)|@(\S+)/gi;

/** Reads one date token without its `@`, or a date and a time with a blank between them. */
export function parseDateFromText(tag: unknown, now = new Date()): ParsedDate | null {
  const text = String(tag ?? '');
  const date =
    parseDay(text, now) ??
    parseTime(text, now) ??
    parseMoment(text, now) ??
    parseDayWithTime(text, now);
  // Large numbers may lead to years that can't be stored.
  return date && date.getFullYear() > 0 && date.getFullYear() < 10_000 ? date : null;
}

/** Reads all stored forms of a date. A day without a time begins at local midnight. */
export function parseStoredDate(value: unknown): Date | null {
  if (!value) return null;
  if (typeof value === 'string') {
    const text = value.trim();
    const [, year, month, day] = LEGACY_DATE_REGEX.exec(text) ?? [];
    return year ? localDay(Number(year), Number(month), Number(day)) : validDate(new Date(text));
  }
  return typeof value === 'number' || value instanceof Date ? validDate(new Date(value)) : null;
}

export function isDateOnlyString(value: unknown): boolean {
  return typeof value === 'string' && DATE_ONLY_REGEX.test(value.trim());
}

export function dateOnlyFromDate(date: unknown): string {
  if (!(date instanceof Date && validDate(date))) return '';
  return [pad(date.getFullYear(), 4), pad(date.getMonth() + 1), pad(date.getDate())].join('-');
}

export function buildRelativeDayDate(base: Date, offsetDays: number): Date {
  const date = new Date(base);
  date.setDate(date.getDate() + offsetDays);
  return date;
}

export function parseCnNum(text: string): number {
  if (/^\d+$/.test(text)) return Number(text);
  const digit = cnNum.get(text);
  if (digit !== undefined) return digit;
  const [, tens, units = ''] =
    /^([一二三四五六七八九]?十|零)([一二三四五六七八九])?$/.exec(text) ?? [];
  if (!tens) return Number.NaN;
  return (tens === '零' ? 0 : (cnNum.get(tens.slice(0, -1)) ?? 1) * 10) + (cnNum.get(units) ?? 0);
}

export function formatDateParts(date: Date): string {
  return withTime(dateOnlyFromDate(date).replaceAll('-', '/'), date);
}

export function formatDateDisplay(value: unknown): string {
  if (!value) return '';
  // Very old records hold only a time of day. It is shown without a date.
  const [, hours, minutes] = /^(\d{1,2}):(\d{2}):\d{2}$/.exec(String(value)) ?? [];
  if (hours) return `${hours.padStart(2, '0')}:${minutes}`;
  const date = parseStoredDate(value);
  return date ? formatDateParts(date) : String(value);
}

export function formatItemDateDisplay(item: { createdAt?: unknown }): string {
  return formatDateDisplay(item.createdAt);
}

/** Writes a date as tokens, from which `parseTaskInput` reads the same day and time. */
export function formatDateForInput(value: unknown): string {
  const date = parseStoredDate(value);
  if (!date) return '';
  const day = `@${pad(date.getFullYear(), 4)}.${date.getMonth() + 1}.${date.getDate()}`;
  return withTime(day, date, ' @');
}

export function formatRelativeTime(value: unknown, t?: Translate): string {
  if (!value) return '';
  const date = parseStoredDate(value);
  return date ? withTime(nameDay(date, t), date) : String(value);
}

export function formatShortDateTime(value: unknown, locale: string, now = new Date()): string {
  const date = parseStoredDate(value);
  if (!date) return '';
  const isWholeDay = typeof value === 'string' && LEGACY_DATE_REGEX.test(value);
  const isToday = dateOnlyFromDate(date) === dateOnlyFromDate(now);
  const showsDay = isWholeDay || !isToday;
  return getDateFormat(locale, {
    year: date.getFullYear() === now.getFullYear() ? undefined : 'numeric',
    month: showsDay ? 'short' : undefined,
    day: showsDay ? 'numeric' : undefined,
    hour: isWholeDay ? undefined : '2-digit',
    minute: isWholeDay ? undefined : '2-digit',
    hourCycle: 'h23',
  }).format(date);
}

const dateFormats = new Map<string, Intl.DateTimeFormat>();

/** Keeps formats, as creating one takes longer than rendering the row with the date. */
export function getDateFormat(
  locale: string,
  options: Intl.DateTimeFormatOptions,
): Intl.DateTimeFormat {
  // A format keeps the time zone in which it was created, but the device may travel.
  const key = JSON.stringify([locale, options, new Date().getTimezoneOffset()]);
  const format = dateFormats.get(key) ?? new Intl.DateTimeFormat(locale, options);
  dateFormats.set(key, format);
  return format;
}

const cnNum = new Map(
  Object.entries({ 零: 0, 一: 1, 二: 2, 两: 2, 三: 3, 四: 4, 五: 5, 六: 6, 七: 7, 八: 8, 九: 9 }),
);

function toStoredDate(day: ParsedDate | null, time: ParsedDate | null): string | null {
  if (!time) return day && dateOnlyFromDate(day);
  // An exact moment is kept, since its clock time may come twice when the clocks go back.
  return (day && day !== time ? atTime(day, time) : time).toISOString();
}

function atTime(day: Date, time: ParsedDate): Date {
  const [hours, minutes] = time.clock ?? [time.getHours(), time.getMinutes()];
  const date = new Date(day);
  date.setHours(hours, minutes, time.getSeconds(), time.getMilliseconds());
  return date;
}

function parseDay(text: string, now: Date): ParsedDate | null {
  const offset = daysFromToday(toWord(text), now);
  const date =
    offset === null ? parseCalendarDay(text, now) : buildRelativeDayDate(startOfDay(now), offset);
  return date && Object.assign(startOfDay(date), { isDateOnly: true });
}

const DAY_WORDS = [
  ['前天', 'daybeforeyesterday'],
  ['昨天', 'yesterday', 'ytd'],
  ['今天', 'today'],
  ['明天', 'tomorrow', 'tmr'],
  ['后天', 'dayaftertomorrow', 'dat'],
  ['大后天'],
];

const WEEKDAYS = [
  ['周一', '星期一', 'monday', 'mon'],
  ['周二', '星期二', 'tuesday', 'tue'],
  ['周三', '星期三', 'wednesday', 'wed'],
  ['周四', '星期四', 'thursday', 'thu'],
  ['周五', '星期五', 'friday', 'fri'],
  ['周六', '星期六', 'saturday', 'sat'],
  ['周日', '星期日', '周天', '星期天', 'sunday', 'sun'],
];

function daysFromToday(word: string, now: Date): number | null {
  const dayWord = DAY_WORDS.findIndex((words) => words.includes(word));
  if (dayWord >= 0) return dayWord - 2;

  const [, count = '', direction] =
    /^([\d一二三四五六七八九十两]+)\s*天\s*([后前])$/.exec(word) ?? [];
  const days = parseCnNum(count);
  if (days > 0) return direction === '后' ? days : -days;

  const [, week, name = ''] = /^(last|next|[上下](?=周|星期))?(.+)$/.exec(word) ?? [];
  const weekday = WEEKDAYS.findIndex((names) => names.includes(name));
  if (weekday < 0) return null;
  const today = (now.getDay() + 6) % 7;
  const weeks = !week ? 0 : week === 'last' || week === '上' ? -1 : 1;
  return weekday - today + weeks * 7;
}

function parseCalendarDay(text: string, now: Date): Date | null {
  const [, year, month, day] =
    /^(?:(\d{4})[./-])?(\d{1,2})[./-](\d{1,2})$/.exec(text) ??
    /^(\d{2})?(\d{2})(\d{2})$/.exec(text) ??
    [];
  if (!month) return null;
  const fullYear = year ? Number(year.padStart(4, '20')) : now.getFullYear();
  const date = localDay(fullYear, Number(month), Number(day));
  return date.getMonth() + 1 === Number(month) && date.getDate() === Number(day) ? date : null;
}

function parseTime(text: string, now: Date): ParsedDate | null {
  const [, hour12, half] = /^(0?[1-9]|1[0-2])(am|pm)$/i.exec(text) ?? [];
  if (half) return timeOnly(hourOfDay(Number(hour12), half.toLowerCase()), 0, now);

  const [, period, hour, afterPoint, afterColon] = CLOCK_REGEX.exec(toWord(text)) ?? [];
  if (!hour) return null;
  const minute = (afterPoint ?? afterColon ?? '0').replace('分', '');
  const minutes = MINUTE_WORDS.get(minute) ?? parseCnNum(minute);
  return timeOnly(hourOfDay(parseCnNum(hour), period), minutes, now);
}

const COUNT = '[\\d零一二三四五六七八九十两]+';
const CLOCK_REGEX = new RegExp(
  `^(早上|上午|下午|中午|晚上|晚|傍晚|凌晨)?(${COUNT})(?:[点时](半|一刻|三刻|${COUNT}分?)?|[:：](${COUNT}分?))$`,
);
const MINUTE_WORDS = new Map([
  ['一刻', 15],
  ['半', 30],
  ['三刻', 45],
]);

function hourOfDay(hour: number, period = ''): number {
  if (['am', '凌晨'].includes(period)) return hour === 12 ? 0 : hour;
  if (period === '中午') return hour < 11 ? hour + 12 : hour;
  return ['pm', '下午', '傍晚', '晚', '晚上'].includes(period) && hour < 12 ? hour + 12 : hour;
}

function timeOnly(hours: number, minutes: number, now: Date): ParsedDate | null {
  if (!(hours < 24 && minutes < 60)) return null;
  const date = new Date(now);
  date.setHours(hours, minutes, 0, 0);
  return Object.assign(date, { isTimeOnly: true, clock: [hours, minutes] as const });
}

function parseMoment(text: string, now: Date): Date | null {
  const word = toWord(text);
  if (['now', '刚刚', '现在'].includes(word)) return now;

  const [, count, unit, direction] =
    /^([\d零一二三四五六七八九十两]+|半)(分钟|小时)([后前])$/.exec(word) ?? [];
  if (count) {
    const minutes = (count === '半' ? 0.5 : parseCnNum(count)) * (unit === '小时' ? 60 : 1);
    return new Date(now.getTime() + (direction === '后' ? minutes : -minutes) * 60_000);
  }

  const [, amount, letter] = /^(\d+)([hm])$/i.exec(text) ?? [];
  if (!letter) return null;
  const minutes = Number(amount) * (letter.toLowerCase() === 'h' ? 60 : 1);
  const later = new Date(now);
  later.setMinutes(now.getMinutes() + minutes);
  // When the clocks repeat an hour, this clock time alone would mean its first run.
  return later < now ? new Date(now.getTime() + minutes * 60_000) : later;
}

function parseDayWithTime(text: string, now: Date): Date | null {
  const word = toWord(text);
  const [, datePart, timePart] =
    /^(\S+)\s+(.+)$/.exec(word) ?? DAY_THEN_TIME_REGEX.exec(word) ?? [];
  return datePart && timePart ? mergeDateAndTime(datePart, timePart, now) : null;
}

/**
 * A day and a time in one word, such as `tomorrow3pm` or `周五8pm`. `today` and the full English names of
 * weekdays can't begin such a word: `today8pm` stays in the text, and `@today @8pm` is read.
 */
const DAY_THEN_TIME_REGEX = new RegExp(
  `^(${[
    '今天|明天|大?后天|昨天|前天|tomorrow|tmr|dat|yesterday|ytd',
    '[上下]?(?:周|星期)[一二三四五六日天]',
    '(?:last|next)?(?:mon|tue|wed|thu|fri|sat|sun)',
    '(?:\\d{4}[./-])?\\d{1,2}[./-]\\d{1,2}',
  ].join('|')})(.+)$`,
);

function mergeDateAndTime(datePart: string, timePart: string, now: Date): Date | null {
  const day = parseDay(datePart, now);
  const time = parseTime(timePart, now);
  return day && time && atTime(day, time);
}

/** Ignores upper case and the punctuation after a word. */
function toWord(text: string): string {
  const word = text.trim().toLowerCase();
  let end = word.length;
  while (end > 0 && '.,!?;:。，！？；：'.includes(word.charAt(end - 1))) end -= 1;
  return word.slice(0, end);
}

const DATE_ONLY_REGEX = /^\d{4}-\d{2}-\d{2}$/;
export const LEGACY_DATE_REGEX = /^(\d{4})[/-](\d{1,2})[/-](\d{1,2})$/;

function localDay(year: number, month: number, day: number): Date {
  const date = new Date(2000, 0, 1);
  // The `Date` constructor reads the years 0 to 99 as 1900 to 1999.
  date.setFullYear(year, month - 1, day);
  return date;
}

function startOfDay(date: Date): Date {
  const start = new Date(date);
  start.setHours(0, 0, 0, 0);
  return start;
}

function validDate(date: Date): Date | null {
  return Number.isNaN(date.getTime()) ? null : date;
}

function withTime(label: string, date: Date, separator = ' '): string {
  const start = startOfDay(date);
  // If the clocks go forward at midnight, that day begins at one o'clock.
  return date.getHours() === start.getHours() && date.getMinutes() === start.getMinutes()
    ? label
    : `${label}${separator}${pad(date.getHours())}:${pad(date.getMinutes())}`;
}

function nameDay(date: Date, t?: Translate): string {
  const today = startOfDay(new Date());
  const days = Math.round((startOfDay(date).getTime() - today.getTime()) / 86_400_000);
  const near = NEAR_DAYS.find(([offset]) => offset === days);
  if (near) return t ? t(near[1]) : near[2];

  const daysToNextMonday = 8 - (today.getDay() || 7);
  const weekday = WEEKDAY_NAMES[date.getDay()];
  if (weekday && days > 0 && days < daysToNextMonday + 7) {
    const isNextWeek = days >= daysToNextMonday;
    if (!t) return `${isNextWeek ? '下周' : '周'}${weekday[1]}`;
    const day = t(`common.days.${weekday[0]}`);
    return t(isNextWeek ? 'common.nextWeekday' : 'common.weekday', { day });
  }

  const label = dateOnlyFromDate(date).replaceAll('-', '/');
  return date.getFullYear() === today.getFullYear() ? label.slice(5) : label;
}

const NEAR_DAYS = [
  [-2, 'common.beforeYesterday', '前天'],
  [-1, 'common.yesterday', '昨天'],
  [0, 'common.today', '今天'],
  [1, 'common.tomorrow', '明天'],
  [2, 'common.afterTomorrow', '后天'],
] as const;

const WEEKDAY_NAMES = [
  ['sun', '日'],
  ['mon', '一'],
  ['tue', '二'],
  ['wed', '三'],
  ['thu', '四'],
  ['fri', '五'],
  ['sat', '六'],
] as const;

type Translate = (
  key:
    | (typeof NEAR_DAYS)[number][1]
    | 'common.weekday'
    | 'common.nextWeekday'
    | `common.days.${(typeof WEEKDAY_NAMES)[number][0]}`,
  values?: { day: string },
) => string;

function pad(value: number, length = 2): string {
  return String(value).padStart(length, '0');
}
