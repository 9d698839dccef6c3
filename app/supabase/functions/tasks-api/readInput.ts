/*
 * Turns the fields of a web request into checked input for one tool. A query first goes through
 * readQuery, which gives its texts their types; readRequest then picks the tool, adds the ids from
 * path and header, and hands all to checkInput. Whatever doesn't fit is thrown as a refusal.
 */
import { type Schema as CheckedSchema, validate } from '@cfworker/json-schema';
import { toSnakeCase } from '../../../mcp/read-wishes';
import { isDateOnlyString } from '../../../src/utils/dateUtils';
import { isRecord } from '../../../src/utils/isRecord';
import type { Schema } from '../_shared/mcpTools';
import { isTimeZone } from './createZoneParser';
import { CLOUD_TOOLS, getFields, type Operation } from './operations';
import { refuse } from './refusal';

export type Input = Record<string, unknown>;

/** Finds the tool that a web request stands for, and checks its fields. */
export function readRequest(operation: Operation, fields: Input, id?: string, requestId?: string) {
  // The mere presence of the field decides: `deleted: false` still picks delete_task, and is then
  // refused as invalid_deleted.
  const variant =
    operation.variants.find(({ sign }) => !sign || sign.name in fields) ??
    refuse(400, 'invalid_body');
  const { properties } = getFields(operation, variant);
  const unknown = Object.keys(fields).find((name) => !Object.hasOwn(properties, name));
  if (unknown) refuse(400, 'unknown_field');

  const { tool, sign } = variant;
  const input = { ...fields, ...(id !== undefined && { id }), ...(requestId && { requestId }) };
  // A sign with a value only marks the tool, so it is removed before the tool's own check. One
  // without a value, such as `input`, is real input and stays.
  if (sign?.value !== undefined) {
    if (fields[sign.name] !== sign.value) refuse(400, `invalid_${sign.name}`);
    delete (input as Input)[sign.name];
  }
  return { tool, input: checkInput(tool, input, operation.query) };
}

/**
 * Converts the texts of a query to what their fields need. A text that can't be converted stays,
 * and is refused later.
 */
export function readQuery(operation: Operation, query: URLSearchParams): Input {
  const { properties } = getFields(operation);
  // If a name is repeated, its last value wins.
  return Object.fromEntries(
    [...query].map(([name, text]) => {
      const type =
        Object.hasOwn(properties, name) && (properties as Record<string, Schema>)[name]?.type;
      if (type === 'boolean' && /^(true|false)$/.test(text)) return [name, text === 'true'];
      return [name, type === 'integer' && /^\d+$/.test(text) ? Number(text) : text];
    }),
  );
}

export function checkInput(tool: string, input: Input, more: Record<string, Schema> = {}): Input {
  const { properties, required = [] } =
    CLOUD_TOOLS.get(tool)?.inputSchema ?? refuse(404, 'unknown_tool');
  const known: Record<string, Schema> = { ...properties, ...more };
  // Null counts as given, so a record without a time of change can be named by a null
  // `expectedUpdatedAt`.
  const missing = required.find((name) => input[name] === undefined);
  if (missing)
    refuse(missing === 'expectedUpdatedAt' ? 428 : 400, `missing_${toSnakeCase(missing)}`);
  for (const [name, value] of Object.entries(input)) {
    const schema = Object.hasOwn(known, name) ? known[name] : refuse(400, 'unknown_field');
    // Each field is checked by itself, so that the refusal can name it.
    const isSound = validate(value, schema as CheckedSchema, '2020-12').valid;
    const isKnown = name !== 'timeZone' || isTimeZone(value);
    // The value is wrapped in its name again, so that hasZones sees a `dueDate` at the top as well
    // as those in subtasks.
    if (!isSound || !isKnown || !hasZones({ [name]: value }))
      refuse(400, `invalid_${toSnakeCase(name)}`);
  }
  return input;
}

/** Whether all times have a time zone. Without one, they would mean another moment on the server. */
function hasZones(value: unknown): boolean {
  if (Array.isArray(value)) return value.every(hasZones);
  if (!isRecord(value)) return true;
  const { dueDate, ...others } = value;
  // Passes null, `2026-09-18` and `2026-09-18T08:00+02:00`, but not `2026-09-18T08:00`.
  const isWhole =
    dueDate == null || isDateOnlyString(dueDate) || /T.*(Z|[+-]\d\d:?\d\d)$/i.test(String(dueDate));
  return isWhole && Object.values(others).every(hasZones);
}
