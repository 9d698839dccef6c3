import { type CycleSettings, readCycleLengths } from '../../../records/cycle/cycleSettings';

export type CycleForm = {
  startDate: string;
  /** Both lengths as the user typed them. */
  cycleLength: string;
  periodLength: string;
  irregular: boolean;
  hasPMS: boolean;
  showInCalendar: boolean;
};

export function fillCycleForm(settings: CycleSettings): CycleForm {
  const { cycleLength, periodLength } = readCycleLengths(settings);
  return {
    startDate: settings.startDate ?? '',
    cycleLength: String(cycleLength),
    periodLength: String(periodLength),
    irregular: Boolean(settings.irregular),
    hasPMS: Boolean(settings.hasPMS),
    showInCalendar: settings.showInCalendar !== false,
  };
}

/** Turns the form into settings, or says that it is incomplete or invalid. */
export function readCycleForm(
  { cycleLength, periodLength, ...form }: CycleForm,
  today: string,
): Partial<CycleSettings> | 'incomplete' | 'invalid' {
  // While the user types the year, the browser reports dates such as 0002-09-01 and 0020-09-01.
  const hasDate = form.startDate >= '1000';
  if (!hasDate || !periodLength || !(cycleLength || form.irregular)) return 'incomplete';

  const [cycle, period] = [Number(cycleLength), Number(periodLength)];
  const isRight =
    form.startDate <= today &&
    isWholeWithin(period, 1, 20) &&
    (form.irregular || isWholeWithin(cycle, Math.max(15, period), 120));
  if (!isRight) return 'invalid';
  return { ...form, periodLength: period, ...(!form.irregular && { cycleLength: cycle }) };
}

const isWholeWithin = (value: number, lowest: number, highest: number) =>
  Number.isInteger(value) && value >= lowest && value <= highest;
