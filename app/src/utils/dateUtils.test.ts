/*
 * Runs the parsing and formatting functions at a fixed time in a chosen time zone. `travelTo` sets
 * both, and `stored` turns an expected local time into the saved form, which works only once the
 * zone is set. The tables therefore hold local strings that are converted inside the tests. Later
 * tests pick days on which the clocks change.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import {
  buildRelativeDayDate,
  dateOnlyFromDate,
  formatDateDisplay,
  formatDateForInput,
  formatDateParts,
  formatItemDateDisplay,
  formatRelativeTime,
  formatShortDateTime,
  isDateOnlyString,
  parseCnNum,
  parseDateFromText,
  parseStoredDate,
  parseTaskInput,
} from './dateUtils';

const home = process.env.TZ;
afterEach(() => {
  process.env.TZ = home;
});

/** Sets time zone and time. A moment without Z at its end is a local time there. */
function travelTo(place: string, moment: string) {
  // The zone comes first, because a moment without Z is parsed in the zone set at that time.
  process.env.TZ = place;
  vi.setSystemTime(new Date(moment));
}

/** The stored form of a due date: a day, or a moment in UTC. */
const stored = (date: string) => (date.length > 10 ? new Date(date).toISOString() : date);

const TOKENS = {
  今天: '2026-09-18',
  'Tomorrow!': '2026-09-19',
  dat: '2026-09-20',
  大后天: '2026-09-21',
  昨天: '2026-09-17',
  '前天，': '2026-09-16',
  '3天后': '2026-09-21',
  两天前: '2026-09-16',
  二十三天后: '2026-10-11',
  周一: '2026-09-14',
  星期天: '2026-09-20',
  friday: '2026-09-18',
  下周一: '2026-09-21',
  上星期五: '2026-09-11',
  nextfri: '2026-09-25',
  last周日: '2026-09-13',
  '12.25': '2026-12-25',
  '1/2': '2026-01-02',
  '1107': '2026-11-07',
  '271107': '2027-11-07',
  '2027-2.3': '2027-02-03',
  '14:30。': '2026-09-18T14:30',
  '8：00': '2026-09-18T08:00',
  '3:5': '2026-09-18T03:05',
  '8pm': '2026-09-18T20:00',
  '12AM': '2026-09-18T00:00',
  下午三点半: '2026-09-18T15:30',
  三点一刻: '2026-09-18T03:15',
  十五时: '2026-09-18T15:00',
  晚上8时半: '2026-09-18T20:30',
  明天3时15分: '2026-09-19T03:15',
  '8点零五分': '2026-09-18T08:05',
  晚上12点: '2026-09-18T12:00',
  凌晨12点: '2026-09-18T00:00',
  中午1点: '2026-09-18T13:00',
  中午11点: '2026-09-18T11:00',
  now: '2026-09-18T10:00:07.089',
  半小时后: '2026-09-18T10:30:07.089',
  十分钟前: '2026-09-18T09:50:07.089',
  '2H': '2026-09-18T12:00:07.089',
  明天下午3点: '2026-09-19T15:00',
  周五8pm: '2026-09-18T20:00',
  大后天8点: '2026-09-21T08:00',
  '下周一9:30': '2026-09-21T09:30',
  '12.258pm': '2026-12-25T20:00',
  '2026.12.25下午3点': '2026-12-25T15:00',
  '明天 @14:30': '2026-09-19T14:30',
  '14:30 @明天': '2026-09-19T14:30',
  '明天 @后天': '2026-09-20',
  '2h @明天': '2026-09-19T12:00:07.089',
  '明天 @90m': '2026-09-18T11:30:07.089',
};

/**
 * From Friday, next Monday is 3 days away, so offsets 3 to 9 get a weekday name and the 28th, at
 * 10, gets a date.
 */
const LABELS = {
  '2026-09-10': '09/10',
  '2026-09-16': '前天',
  '2026-09-17': '昨天',
  '2026-09-18T00:00': '今天',
  '2026-09-18T14:30': '今天 14:30',
  '2026-09-19': '明天',
  '2026-09-20': '后天',
  '2026-09-21': '下周一',
  '2026-09-27T09:05': '下周日 09:05',
  '2026-09-28': '09/28',
  '2027-01-03': '2027/01/03',
};

// At 10:00 in Kiritimati, 14 hours ahead, UTC is still on the 17th, so mixing UTC and local days
// would show here.
describe.each(['America/Los_Angeles', 'Asia/Kathmandu', 'Pacific/Kiritimati'])(
  'on a Friday in %s',
  (place) => {
    beforeEach(() => travelTo(place, '2026-09-18T10:00:07.089'));

    test('every date token is removed from the text and becomes the due date', () => {
      const tokens = Object.keys(TOKENS);
      expect(tokens.map((token) => [token, parseTaskInput(` 开会  ＠${token} `)])).toEqual(
        Object.entries(TOKENS).map(([token, date]) => [
          token,
          { text: '开会', date: stored(date) },
        ]),
      );
    });

    test('due dates are shown relative to today, and can be read again from their tokens', () => {
      for (const [date, label] of Object.entries(LABELS)) {
        expect(formatRelativeTime(stored(date))).toBe(label);
        const typedAgain = parseTaskInput(formatDateForInput(stored(date))).date;
        // Both sides are parsed, since today at 00:00 is stored as a moment but comes back as the
        // plain day `2026-09-18`.
        expect(parseStoredDate(typedAgain)).toEqual(parseStoredDate(stored(date)));
      }
    });
  },
);

/**
 * `2026` is split into month 20 and day 26, `2.30` would roll over into March, and the huge counts
 * give invalid dates or years outside 1 to 9999.
 */
const NO_DATES = [
  '小王 constructor 0天后 2.30 13.1 2026 2026.2.29 12.25, 25:00 13pm',
  '明天下午 3时代 friday8pm today8pm 99999999999h 9999999天后 99999999天前',
];

test.each(NO_DATES.join(' ').split(' '))('@%s is no date and stays in the text', (token) => {
  expect(parseTaskInput(`联系 ＠${token}  a＠b.de`)).toEqual({
    text: `联系 @${token} a@b.de`,
    date: null,
  });
});

test('addresses and versions keep what looks like a date', () => {
  const text = 'read https://a.example/@today, get tool@4.17';
  expect(parseTaskInput(`${text} @2026.9.19`)).toEqual({ text, date: '2026-09-19' });
  // The match for an address can't end in `@`, so the sign before 明天 is left to start a token.
  expect(parseTaskInput('看https://a.example@明天').text).toBe('看https://a.example');
});

test('a text without an at sign keeps its inner blanks and lines', () => {
  expect(parseTaskInput(' 明天  买\n牛奶 ')).toEqual({ text: '明天  买\n牛奶', date: null });
  expect(parseTaskInput(1107)).toEqual({ text: '1107', date: null });
});

test('a single date says whether it is a day, a time or a moment', () => {
  expect(parseDateFromText('today')).toMatchObject({ isDateOnly: true });
  expect(parseDateFromText('8pm')).toMatchObject({ isTimeOnly: true });
  expect(parseDateFromText('12.25  14:00')).toEqual(new Date('2026-12-25T14:00'));
  expect(parseDateFromText(undefined)).toBeNull();
});

// On March 29, 2:30 would shift to 3:30, but the typed `clock` is carried to the 30th. `两小时后` adds
// 120 real minutes, while `2h` moves the clock from 01:30 to 03:30. In the repeated hour, 2:40
// would mean its first run, before now, so 30 real minutes are added. In Nuuk, counting from 23:30
// instead of midnight would hit a skipped hour.
test.each([
  ['on the last day of the week', 'UTC', '2026-09-20T10:00', '下周一', '2026-09-21'],
  ['on the first day of the week', 'UTC', '2026-09-21T10:00', '下周一', '2026-09-28'],
  ['today lacks that hour', 'Europe/Berlin', '2026-03-29T14:00', '明天2:30', '2026-03-30T02:30'],
  ['today lacks that hour', 'Europe/Berlin', '2026-03-29T14:00', '2:30 @明天', '2026-03-30T02:30'],
  ['hours that pass', 'Europe/Berlin', '2026-03-29T01:30', '两小时后', '2026-03-29T04:30'],
  ['hours on the clock', 'Europe/Berlin', '2026-03-29T01:30', '2h', '2026-03-29T03:30'],
  ['an hour runs twice', 'Europe/Berlin', '2026-10-25T01:10Z', '30m', '2026-10-25T01:40Z'],
  ['an hour runs twice', 'Europe/Berlin', '2026-10-25T01:10Z', 'now', '2026-10-25T01:10Z'],
  ['tomorrow has no last hour', 'America/Nuuk', '2026-03-27T23:30', '明天', '2026-03-28'],
])('%s: in %s at %s, @%s is %s', (_case, place, moment, token, date) => {
  travelTo(place, moment);
  expect(parseTaskInput(`@${token}`).date).toBe(stored(date));
});

test('a day later the clock shows the same time, even if the clocks change', () => {
  const base = new Date('2026-10-24T10:30');
  // Adding 24 hours would give 09:30 where the clocks go back that night, as in Berlin.
  expect(formatDateParts(buildRelativeDayDate(base, 1))).toBe('2026/10/25 10:30');
  expect(formatDateParts(base)).toBe('2026/10/24 10:30');
});

test('Chinese numerals are read up to ninety-nine', () => {
  const numerals = '007 两 十 十五 二十 九十九 零五 两十 一百 三三'.split(' ');
  const none = Number.NaN;
  // `toEqual` treats NaN as equal to NaN. 两 is read alone but not before 十.
  expect(numerals.map(parseCnNum)).toEqual([7, 2, 10, 15, 20, 99, 5, none, none, none]);
});

test('a whole day is shown without a time, even if its midnight is skipped', () => {
  travelTo('America/Santiago', '2026-09-05T12:00');
  // In Santiago this day begins at 01:00, which must not be shown as a time.
  expect(formatRelativeTime('2026-09-06')).toBe('明天');
  expect(formatDateForInput('2026-09-06')).toBe('@2026.9.6');
});

test('days of this week and the next are shown by name, in the page’s language', () => {
  travelTo('Europe/Berlin', '2026-03-23T10:00');
  const t = (key: string, values?: { day: string }) => [key, values?.day].filter(Boolean).join(' ');
  expect(formatRelativeTime('2026-03-24', t)).toBe('common.tomorrow');
  // From a Monday, offset 6 is still this week and offset 7 is the next.
  expect(formatRelativeTime('2026-03-29', t)).toBe('common.weekday common.days.sun');
  // The clocks change in between, so the distance is less than seven times 24 hours.
  expect(formatRelativeTime('2026-03-30', t)).toBe('common.nextWeekday common.days.mon');
  expect(formatRelativeTime('2026-03-27')).toBe('周五');
});

// No zone is set here, so the run's own zone must be Berlin's. Unlike typed tokens, stored days
// may roll over: February 30 becomes March 2.
test.each([
  ['2026-09-19', '2026-09-19T00:00'],
  [' 2026/9-19 ', '2026-09-19T00:00'],
  ['2026-02-30', '2026-03-02T00:00'],
  ['0020-09-19', '0020-09-19T00:00'],
  ['2026-09-19T10:00:00.000Z', '2026-09-19T12:00'],
  [Date.UTC(2026, 8, 19), '2026-09-19T02:00'],
])('the stored date %s is %s in Berlin', (value, local) => {
  expect(parseStoredDate(value)).toEqual(new Date(local));
});

test('only the padded form with hyphens is a date without a time', () => {
  expect(['2026-09-19 ', '2026/09/19', '2026-9-19'].map(isDateOnlyString)).toEqual([
    true,
    false,
    false,
  ]);
});

// Zero counts as empty, not as the start of 1970.
test.each([undefined, 0, Number.NaN, 'soon', {}, new Date('soon')])('%s is no date', (value) => {
  expect(parseStoredDate(value)).toBeNull();
  expect(dateOnlyFromDate(value)).toBe('');
  expect(isDateOnlyString(value)).toBe(false);
  expect(formatDateForInput(value)).toBe('');
  expect(formatShortDateTime(value, 'en')).toBe('');
});

test.each([
  ['2026-09-08', '2026/09/08'],
  [Date.UTC(2026, 8, 8, 12, 5), '2026/09/08 14:05'],
  ['9:05:00', '09:05'],
  ['soon', 'soon'],
  [0, ''],
])('%s is shown in full as "%s"', (value, text) => {
  expect(formatDateDisplay(value)).toBe(text);
  expect(formatItemDateDisplay({ createdAt: value })).toBe(text);
});

// These rows need the clock on 2026-09-18, two hours ahead of UTC: 22:05 UTC on the 17th is then
// 00:05 today, so the day is left out.
test.each([
  ['2026-09-17T22:05:00.000Z', '00:05'],
  ['2026-09-18', '9月18日'],
  ['2026-09-10T12:05:00.000Z', '9月10日 14:05'],
  ['2025-09-18T12:05:00.000Z', '2025年9月18日 14:05'],
])('%s is shown in short as %s', (value, text) => {
  expect(formatShortDateTime(value, 'zh-CN')).toBe(text);
});
