import { isRecord } from '../../utils/isRecord';
import { perObject } from '../perObject';
import { stringifyList } from '../stringifyList';

/** Returns a valid value unchanged, a repaired one, or undefined if it is unusable. */
type FieldReader = (value: unknown) => unknown;

/**
 * Reads a stored record field by field, and keeps unknown fields. Returns the same object if nothing
 * had to be repaired.
 */
export function readFields<Fields extends object>(
  stored: Record<string, unknown>,
  readers: { [Field in keyof Fields]?: FieldReader },
): Fields {
  const readerOf = getReaders(readers);
  let record = stored;
  // A record usually has only a few of the fields that have readers.
  for (const field in stored) {
    const value = stored[field];
    const read = readerOf.get(field);
    if (!read || value === undefined) continue;
    const sound = read(value);
    if (sound === value) continue;
    if (record === stored) record = { ...stored };
    if (sound === undefined) delete record[field];
    else record[field] = sound;
  }
  return record as Fields;
}

/** Created once for each set of readers, since thousands of records are read with it. */
const getReaders = perObject(
  (readers: object) => new Map(Object.entries<FieldReader>({ ...readers })),
);

export const aText: FieldReader = (value) => (typeof value === 'string' ? value : undefined);
export const aFlag: FieldReader = (value) => (typeof value === 'boolean' ? value : undefined);
export const aRecord: FieldReader = (value) => (isRecord(value) ? value : undefined);

export const aNumber =
  (min = -Number.MAX_SAFE_INTEGER, max = Number.MAX_SAFE_INTEGER): FieldReader =>
  (value) =>
    typeof value === 'number' && value >= min && value <= max ? value : undefined;

export const oneOf =
  (...choices: readonly unknown[]): FieldReader =>
  (value) =>
    choices.includes(value) ? value : undefined;

/** For fields that may be null. */
export const orNull =
  (read: FieldReader): FieldReader =>
  (value) =>
    value === null ? null : read(value);

/** An ISO text, or a number of milliseconds that is a valid date. */
export const aTime: FieldReader = (value) =>
  typeof value === 'string' ? value : aNumber(-LAST_DATE, LAST_DATE)(value);
const LAST_DATE = 8.64e15;

export const aTextOrNull = orNull(aText);
export const aTimeOrNull = orNull(aTime);

export const anId: FieldReader = (value) =>
  typeof value === 'string' || Number.isFinite(value) ? value : undefined;

/** For texts that the user wrote. They must stay visible even if they were stored as something else. */
export const aShownText: FieldReader = (value) =>
  typeof value === 'string' ? value : value === null ? '' : stringifyList(value);

export const listOf =
  (read: FieldReader): FieldReader =>
  (value) => {
    if (!Array.isArray(value)) return undefined;
    const entries = value.map(read);
    if (entries.every((entry, index) => entry === value[index])) return value;
    return entries.filter((entry) => entry !== undefined);
  };

/**
 * For records that the user wrote. Programs outside and imports may bring a mere text in place of one, or of
 * the whole list. It is read as a record that has only this text.
 */
export const shownListOf =
  (textField: string, read: FieldReader): FieldReader =>
  (value) =>
    listOf((entry) => read(!entry || isRecord(entry) ? entry : { [textField]: entry }))(
      Array.isArray(value) ? value : [value],
    );

export const mapOf =
  (read: FieldReader): FieldReader =>
  (value) => {
    if (!isRecord(value)) return undefined;
    const members = Object.entries(value).map(([name, member]) => [name, read(member)] as const);
    if (members.every(([name, member]) => member === value[name])) return value;
    return Object.fromEntries(members.filter(([, member]) => member !== undefined));
  };
