import { isRecord } from '../../utils/isRecord';
import { aFlag, aText, aTime, listOf, mapOf, readFields } from '../read/readFields';
import { toNumber } from '../toNumber';
import type { CycleStage } from './cycleEnergy';

export type CycleSettings = {
  startDate: string | null;
  /** Both lengths are in days. */
  cycleLength: number;
  periodLength: number;
  hasPMS: boolean;
  hasPCOS: boolean;
  showInCalendar: boolean;
  irregular?: boolean;
  /**
   * The ids of the energy menu's blocks that suit each stage. A stage without a list has the usual
   * ones.
   */
  energySections?: Partial<Record<CycleStage, readonly string[]>>;
  updatedAt?: string;
};

export const DEFAULT_CYCLE_SETTINGS: Readonly<CycleSettings> = Object.freeze({
  startDate: null,
  cycleLength: 28,
  periodLength: 5,
  hasPMS: false,
  hasPCOS: false,
  showInCalendar: true,
});

/** Reads the stored settings. Undefined if there are none. */
export const readCycleSettings = (stored: unknown): CycleSettings | undefined =>
  isRecord(stored) ? readFields<CycleSettings>(stored, FIELDS) : undefined;

export function normalizeCycleSettings(
  value: unknown,
): Omit<CycleSettings, 'updatedAt'> & { updatedAt: string | null } {
  const stored = fieldsOf(value);
  return {
    startDate: stored.startDate || null,
    ...readCycleLengths(stored),
    hasPMS: stored.hasPMS === true,
    hasPCOS: stored.hasPCOS === true,
    showInCalendar: stored.showInCalendar !== false,
    updatedAt: stored.updatedAt || null,
  };
}

/** Whether a value is a date like "2026-09-18". */
export const isDay = (date: unknown): date is string =>
  typeof date === 'string' && /^\d{4}-\d\d-\d\d$/.test(date);

/** Reads both lengths. A missing or invalid one is replaced by the usual length. */
export function readCycleLengths({ cycleLength, periodLength }: Partial<CycleSettings>) {
  return {
    cycleLength: toNumber(cycleLength) || DEFAULT_CYCLE_SETTINGS.cycleLength,
    periodLength: toNumber(periodLength) || DEFAULT_CYCLE_SETTINGS.periodLength,
  };
}

/** Whether the user has changed no setting yet. Older records also held energy menus. */
export function isCycleDefault(value: unknown): boolean {
  const { actionMenus, energySections } = fieldsOf(value);
  const { updatedAt, ...settings } = normalizeCycleSettings(value);
  return (
    !Object.keys(actionMenus ?? {}).length &&
    !Object.keys(energySections ?? {}).length &&
    JSON.stringify(settings) === JSON.stringify(DEFAULT_CYCLE_SETTINGS)
  );
}

type StoredCycle = Partial<CycleSettings> & { actionMenus?: object };

const fieldsOf = (value: unknown): StoredCycle => (typeof value === 'object' && value) || {};

/** Longer cycles than a year are damaged records, and the tracker draws each day. */
function readLength(stored: unknown): number | undefined {
  const days = toNumber(stored);
  return days >= 1 && days <= 366 ? days : undefined;
}

const FIELDS = {
  startDate: (date: unknown) => (isDay(date) ? date : null),
  cycleLength: readLength,
  periodLength: readLength,
  hasPMS: aFlag,
  hasPCOS: aFlag,
  showInCalendar: aFlag,
  irregular: aFlag,
  energySections: mapOf(listOf(aText)),
  updatedAt: aTime,
};
