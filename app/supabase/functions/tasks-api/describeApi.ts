/*
 * Builds an OpenAPI document from the table of operations, which is walked once for the paths and
 * once for the request bodies. Paths hold only references, and two tables keyed by operation id
 * say which named schema each reference means. Input fields come from `getFields`, so they follow
 * the tools, but records and answers are written out by hand here and must be changed together
 * with what the function answers. The origin of the server is the only input.
 */
import { MCP_TOOLS_VERSION, type Schema } from '../_shared/mcpTools';
import { CLOUD_TOOLS, getFields, OPERATIONS, type Operation } from './operations';

/**
 * Describes the web interface in the format of OpenAPI, out of the tables by which the function
 * itself works.
 */
export function describeApi(origin: string) {
  const paths: Record<string, Record<string, unknown>> = {};
  for (const operation of OPERATIONS) {
    const path = `/api/v1${operation.path}`;
    // Operations can share a path and differ in method, so the methods gathered so far are kept.
    // For the first one there is nothing yet, and spreading undefined adds nothing.
    paths[path] = {
      ...paths[path],
      [operation.method.toLowerCase()]: describeOperation(operation),
    };
  }
  // `flatMap` removes one level, so an empty list drops an operation without a body and the inner
  // pair survives for `Object.fromEntries`. Where operations share a name, as the three with
  // `VersionInput` do, the last one supplies the schema, so they must all take the same fields.
  const bodies = OPERATIONS.flatMap((operation) => {
    const name = BODIES[operation.id];
    return name ? [[name, describeBody(operation)]] : [];
  });
  // The three groups of schemas share one set of names. A body named like a record or an answer
  // would replace it.
  return {
    openapi: '3.1.0',
    info: {
      title: 'TAVRIN cloud data API',
      version: MCP_TOOLS_VERSION,
      description:
        "Reads and writes the cloud's copy of a user's tasks and board. Devices merge what is written here with their next synchronisation. Ignore fields that you don't know.",
    },
    servers: [{ url: origin }],
    security: [{ key: [] }],
    paths,
    components: {
      securitySchemes: {
        key: { type: 'http', scheme: 'bearer', description: 'The personal key: tavrin_…' },
      },
      schemas: { ...RECORDS, ...ANSWERS, ...Object.fromEntries(bodies) },
    },
  };
}

function describeOperation(operation: Operation) {
  const { id, method, path, variants, status = 200 } = operation;
  const isRead = method === 'GET';
  const { properties, required } = getFields(operation);
  // An operation can stand for several tools, and their descriptions are joined into one text. A
  // tool that isn't in the table adds only an empty string.
  const texts = variants.map(({ tool }) => CLOUD_TOOLS.get(tool)?.description);
  // A GET has its fields as query parameters. For other methods that part stays empty, because the
  // same fields are described in the body.
  const parameters = [
    ...(path.includes('{id}') ? [{ name: 'id', in: 'path', required: true, schema: ID }] : []),
    ...(isRead ? Object.entries(properties) : []).map(([name, schema]) => ({
      name,
      in: 'query',
      required: required.includes(name),
      schema,
    })),
    isRead
      ? { name: 'If-None-Match', in: 'header', schema: { type: 'string' } }
      : {
          name: 'Idempotency-Key',
          in: 'header',
          required: true,
          description:
            'A new one for each new operation. A retry keeps it with the same body, and gets the first answer again for 7 days.',
          schema: { type: 'string', minLength: 1, maxLength: 128 },
        },
  ];
  // A GET with `{id}` in its path that doesn't require `expectedUpdatedAt` gets the six common
  // codes and 404. Each code named here needs its text in `CODES`.
  const codes = [
    ...[400, 401, 409, 413, 429, 503],
    ...(path.includes('{id}') ? [404] : []),
    ...(isRead ? [] : [415]),
    ...(required.includes('expectedUpdatedAt') ? [428] : []),
  ];
  // Keys that are whole numbers are put in ascending order by JavaScript, so 404 comes between 401
  // and 409 in the document although it is added after them.
  return {
    operationId: id,
    description: texts.join(' '),
    parameters,
    ...(!isRead && { requestBody: { required: true, content: json(refer(BODIES[id] ?? '')) } }),
    responses: {
      [status]: { description: 'Done.', content: json(refer(ANSWER_OF[id] ?? '')) },
      ...(isRead && { 304: { description: 'Nothing has changed in what was asked for.' } }),
      ...Object.fromEntries(
        codes.map((code) => [
          code,
          {
            description: CODES[code],
            ...(code === 429 && {
              headers: {
                'Retry-After': { description: 'In seconds.', schema: { type: 'integer' } },
              },
            }),
            content: json(refer('Error')),
          },
        ]),
      ),
    },
  };
}

/**
 * With one variant the body is its plain schema. With two or more, a body must match exactly one
 * of them, and unknown fields are forbidden so that a mixture of variants isn't accepted by
 * ignoring the surplus.
 */
function describeBody(operation: Operation): Schema {
  const [first, ...others] = operation.variants.map((variant) => {
    const { properties, required } = getFields(operation, variant);
    return { type: 'object', properties, required, additionalProperties: false };
  });
  return others.length ? { oneOf: [first, ...others] } : (first ?? {});
}

/**
 * The texts for 409 name the values that `error` can have, since several causes share this status
 * and a client has to tell them apart.
 */
export const CODES: Record<number, string> = {
  400: 'A field, a date, a filter or the Idempotency-Key is missing or wrong.',
  401: 'The key is wrong, was reset or disabled.',
  404: 'There is no such address or record; it may have been deleted or archived.',
  409: 'version_conflict: the record has changed since it was read. task_not_complete: only a finished task can be archived. idempotency_key_reused: the key belongs to another request. cloud_data_missing: nothing was synchronised yet. Or a limit on records is reached.',
  413: 'The request is larger than 128 KiB, or the answer is too large: ask for less of it.',
  415: 'The body is no JSON.',
  428: 'The change lacks expectedUpdatedAt.',
  429: 'A limit is reached. Wait for as many seconds as Retry-After says.',
  503: 'The cloud is not available. Send the same request again.',
};

const json = (schema: Schema) => ({ 'application/json': { schema } });
/**
 * Nothing checks the name, so it must be a key of `RECORDS` or `ANSWERS`, or a value in `BODIES`.
 */
const refer = (name: string): Schema => ({ $ref: `#/components/schemas/${name}` });
const listOf = (items: Schema): Schema => ({ type: 'array', items });
/**
 * Leaves `required` out when the list is empty. Unlike the bodies, these schemas allow further
 * fields, which fits the advice to clients to ignore what they don't know.
 */
const object = (properties: Record<string, Schema>, required: string[] = []): Schema => ({
  type: 'object',
  properties,
  ...(required.length && { required }),
});
/**
 * Requires each field that is listed. A field that can be absent needs `object` instead, while one
 * that can be null stays required and has null among its types, like `nextOffset`.
 */
const all = (properties: Record<string, Schema>) => object(properties, Object.keys(properties));

const TEXT = { type: 'string' };
const FLAG = { type: 'boolean' };
/**
 * Ids are strings or numbers, and a client that turns 7 into "7" would send a different value.
 */
const ID = { type: ['string', 'number'], description: 'Keep it exactly as it was received.' };
const TIME = { type: ['string', 'number', 'null'], description: 'Keep it exactly as it is.' };
const DONE = { type: ['boolean', 'string'] };
const DUE = { type: ['string', 'null'], description: 'YYYY-MM-DD or a time with its zone.' };

/**
 * Shared by tasks and subtasks, so a field added here appears in both.
 */
const STEP = { id: ID, text: TEXT, done: DONE, dueDate: DUE, createdAt: TIME, updatedAt: TIME };

const RECORDS: Record<string, Schema> = {
  Subtask: object(STEP),
  Task: object(
    {
      ...STEP,
      partition: { type: ['string', 'null'] },
      order: { type: 'number' },
      subtasks: listOf(refer('Subtask')),
      source: { enum: ['active', 'completed', 'archived', 'cancelled'] },
      liked: FLAG,
      deleted: { type: 'boolean', description: 'It has just left the active tasks.' },
      archivedAt: TIME,
      cancelledAt: TIME,
    },
    ['id', 'text'],
  ),
  Thought: object({ id: ID, content: TEXT, createdAt: TIME, updatedAt: TIME }),
  BoardItem: object(
    {
      id: ID,
      content: {
        type: 'string',
        description: 'In place of a picture within the card, a short text.',
      },
      title: TEXT,
      url: { type: ['string', 'null'] },
      type: TEXT,
      tab: { type: ['string', 'null'] },
      partition: { type: ['string', 'null'] },
      pinned: FLAG,
      thoughts: listOf(refer('Thought')),
      createdAt: TIME,
      updatedAt: TIME,
      contentTruncated: FLAG,
      detailsTruncated: FLAG,
    },
    ['id', 'content'],
  ),
  Snapshot: object(
    {
      app: TEXT,
      source: { const: 'cloud-sync' },
      readonly: { const: true },
      exportedAt: TIME,
      data: { type: 'object', description: 'By key, as it is stored. Never send it back.' },
    },
    ['source', 'readonly', 'exportedAt', 'data'],
  ),
  Error: object({ error: TEXT, task: refer('Task') }, ['error']),
};

/**
 * `anyOf` is used where an answer has alternative shapes that allow further fields, as one answer
 * could then fit both. The search results can use `oneOf`, because the constant in `type` lets an
 * entry match only one side.
 */
const ANSWERS: Record<string, Schema> = {
  TaskResult: all({ task: refer('Task') }),
  CreatedTasks: { anyOf: [refer('TaskResult'), all({ tasks: listOf(refer('Task')) })] },
  BoardResult: all({ item: refer('BoardItem') }),
  DeletedItem: all({ deleted: { const: true }, id: ID }),
  TaskList: all({
    tasks: listOf(refer('Task')),
    total: { type: 'integer' },
    nextOffset: { type: ['integer', 'null'], description: 'Null on the last page.' },
  }),
  BoardList: {
    anyOf: [
      object({ exportedAt: TIME, tabs: listOf(TEXT), items: listOf(refer('BoardItem')) }, [
        'exportedAt',
        'tabs',
      ]),
      all({
        items: {
          ...listOf({
            ...all({ id: ID, title: TEXT, preview: TEXT }),
            additionalProperties: false,
          }),
          maxItems: 5,
        },
        total: { type: 'integer' },
      }),
    ],
  },
  Image: all({ url: TEXT, expiresAt: { type: 'number' } }),
  SearchResult: all({
    query: TEXT,
    results: listOf({
      oneOf: [
        all({ type: { const: 'task' }, item: refer('Task') }),
        all({ type: { const: 'board' }, item: refer('BoardItem') }),
      ],
    }),
  }),
  TodayContext: all({
    date: TEXT,
    exportedAt: TIME,
    tasks: listOf(refer('Task')),
    overdueTasks: listOf(refer('Task')),
    recentBoardItems: listOf(refer('BoardItem')),
    cycle: { type: ['object', 'null'] },
  }),
  SnapshotResult: all({ snapshot: refer('Snapshot') }),
};

/**
 * Names the body schema by operation id. Each operation that isn't a GET needs an entry, since
 * `describeOperation` refers to it and `describeApi` adds the schema only under this name.
 */
const BODIES: Record<string, string> = {
  createTasks: 'CreateTask',
  updateTask: 'UpdateTask',
  completeTask: 'VersionInput',
  archiveTask: 'VersionInput',
  createBoardItem: 'CreateBoard',
  appendBoardThought: 'AppendThought',
  deleteBoardItem: 'VersionInput',
};

/**
 * Each operation needs an entry here, GET or not, because its successful answer is described only
 * by this reference.
 */
const ANSWER_OF: Record<string, string> = {
  listTasks: 'TaskList',
  createTasks: 'CreatedTasks',
  updateTask: 'TaskResult',
  completeTask: 'TaskResult',
  archiveTask: 'TaskResult',
  listBoardItems: 'BoardList',
  createBoardItem: 'BoardResult',
  appendBoardThought: 'BoardResult',
  deleteBoardItem: 'DeletedItem',
  getBoardImage: 'Image',
  search: 'SearchResult',
  getTodayContext: 'TodayContext',
  getSnapshot: 'SnapshotResult',
};
