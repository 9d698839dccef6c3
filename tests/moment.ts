/** All tests start at this time and in this place: a Friday morning, in a zone with summer time. */
export const NOW = new Date('2026-09-18T10:24:00+02:00');
export const TIME_ZONE = 'Europe/Berlin';
export const LANGUAGE = 'en-GB';
