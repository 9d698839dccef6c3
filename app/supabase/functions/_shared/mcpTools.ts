/**
 * The tools that Tavrin offers to AI assistants. The cloud serves all of them, the desktop
 * application all but those in `CLOUD_ONLY`.
 */
export type McpTool = {
  name: string;
  description: string;
  inputSchema: ObjectSchema;
  annotations: { readOnlyHint: boolean; destructiveHint?: boolean; idempotentHint?: boolean };
};

/** A JSON Schema, or a part of one. */
export type Schema = { readonly [word: string]: unknown };
/**
 * `additionalProperties` can only be false here, so a call with an argument that a tool does not
 * list fails its schema.
 */
type ObjectSchema = {
  type: 'object';
  properties: Record<string, Schema>;
  required?: string[];
  additionalProperties: false;
};

/**
 * The mode decides three things: which tools are listed, whether `timeZone` is offered, and which
 * arguments a changing tool requires.
 */
type McpMode = 'cloud' | 'local';

export const MCP_TOOLS_VERSION = '1.1.0';

/** What a tool answers, in the form that assistants expect. */
export const toToolResult = (answer: object) => ({
  content: [{ type: 'text' as const, text: JSON.stringify(answer) }],
});

/**
 * Builds a new list on each call. The constants below are read only then, so this must not be
 * called before the module has finished loading.
 */
export const getMcpTools = (mode: McpMode): McpTool[] =>
  mode === 'cloud'
    ? describeTools(mode)
    : describeTools(mode).filter(({ name }) => !CLOUD_ONLY.has(name));

/**
 * The names must match those in `describeTools` letter by letter. The compiler does not compare
 * them, and a name that matches nothing would leave its tool in the local list.
 */
const CLOUD_ONLY = new Set([
  'delete_task',
  'set_archived_task_liked',
  'append_board_thought',
  'delete_board_item',
  'get_board_image',
]);

/**
 * An empty string does not fit. Arguments that may be empty, such as the `query` of
 * `list_board_items`, are therefore written out by hand.
 */
const text = (maxLength: number, description?: string): Schema => ({
  type: 'string',
  minLength: 1,
  maxLength,
  ...(description && { description }),
});
const flag = (description?: string): Schema => ({
  type: 'boolean',
  ...(description && { description }),
});
/**
 * The minimum is written without a test because 0 is a real bound: `count(0)` gives an integer
 * from 0 up with no maximum.
 */
const count = (minimum: number, maximum?: number, description?: string): Schema => ({
  type: 'integer',
  minimum,
  ...(maximum && { maximum }),
  ...(description && { description }),
});
/**
 * `required` is left out when it would be empty, as for `get_snapshot`.
 */
const object = (properties: Record<string, Schema>, required: string[] = []): ObjectSchema => ({
  type: 'object',
  properties,
  ...(required.length && { required }),
  additionalProperties: false,
});

/**
 * The lengths apply to strings only; JSON Schema ignores them for a number.
 */
const id: Schema = {
  type: ['string', 'number'],
  minLength: 1,
  maxLength: 128,
  description: 'Exactly as it was read: a number stays a number.',
};
/**
 * Null is a value of its own here, not the same as leaving the argument out. Where a version is
 * required, a record without one still needs the null to be sent.
 */
const expectedUpdatedAt: Schema = {
  type: ['string', 'number', 'null'],
  description: 'The updatedAt of the last read, unchanged; null only for a record without one.',
};
const requestId = text(
  128,
  'A new one for each new operation. A retry keeps it, with the same arguments.',
);
const dueDate: Schema = {
  type: ['string', 'null'],
  description: 'YYYY-MM-DD, or an ISO date and time with its time zone. Null for none.',
};
const partition: Schema = {
  enum: ['brain-dump-primary', 'brain-dump-secondary'],
  description: 'The page of the task list.',
};

const NEW_SUBTASK = object({ text: text(1000), done: flag(), dueDate }, ['text']);
/**
 * The three forms are a new sub-task, a change and a removal. `{ id: 7, done: true }` fits only
 * the second, since the first allows no id. `{ id: 7 }` alone fits none, because a change needs
 * two properties. A removal takes nothing beside `id` and `deleted`, so it cannot be mixed with a
 * change.
 */
const SUBTASK_CHANGE: Schema = {
  anyOf: [
    NEW_SUBTASK,
    { ...object({ id, text: text(1000), done: flag(), dueDate }, ['id']), minProperties: 2 },
    object({ id, deleted: { const: true } }, ['id', 'deleted']),
  ],
};

/**
 * Belongs in the description of each tool that is marked `isVersioned`. Nothing ties the two
 * together, so a new versioned tool needs both.
 */
const CONFLICT =
  'When the answer is "version_conflict", tell the user; never read again and overwrite silently.';

/**
 * Describes the tools of both modes; `getMcpTools` then drops what the desktop lacks. `read` and
 * `write` stand behind the return, which works because function declarations are hoisted, and they
 * share `mode` with the list. Locally `timeZone` is false, and spreading false adds no property.
 */
function describeTools(mode: McpMode): McpTool[] {
  // The desktop application reads dates in the time zone of its own machine.
  const timeZone = mode === 'cloud' && {
    timeZone: text(
      64,
      'Always send the time zone of the user, such as "Asia/Shanghai": dates in texts are read in it. UTC unless given.',
    ),
  };
  return [
    read(
      'get_snapshot',
      "All of the user's data. Broad: only when the user asks for everything.",
      {},
    ),
    read('list_tasks', 'Tasks of the task list: active ones, or those that were put away.', {
      source: { enum: ['active', 'archived', 'cancelled'], description: 'Active unless given.' },
      includeArchived: flag('Archived tasks, too. Not together with source.'),
      includeCancelled: flag('Cancelled tasks, too. Not together with source.'),
      done: flag(),
      partition,
      limit: count(1, 500),
      offset: count(0),
    }),
    read(
      'search',
      'Searches tasks, their sub-tasks and the board.',
      { query: text(4000), limit: count(1, 100, '20 unless given.') },
      ['query'],
    ),
    read('list_board_items', 'Cards of the board, the latest first, with long texts shortened.', {
      tab: { type: 'string', maxLength: 100 },
      tabsOnly: flag('Only the names of the tabs.'),
      query: { type: 'string', maxLength: 4000 },
      since: { type: 'string', description: 'Only cards that have changed since this date.' },
      sort: { enum: ['recent', 'snapshot'], description: 'By creation, or as on the board.' },
      limit: count(1, 200, '30 unless given.'),
      includeFullContent: flag(),
      contentLimit: count(80, 2000, 'Where texts are shortened; 500 unless given.'),
    }),
    read(
      'get_today_context',
      'What is due today (UTC) or overdue, recent cards and the cycle.',
      {},
    ),

    write(
      'create_task',
      'Adds one task, with sub-tasks. A date in its text, such as "@tomorrow", becomes its due date.',
      {
        text: text(5000),
        done: flag(),
        dueDate,
        partition,
        subtasks: { type: 'array', maxItems: 30, items: NEW_SUBTASK },
        ...timeZone,
      },
      { required: ['text'] },
    ),
    write(
      'import_tasks',
      'Adds up to 50 tasks, all or none: a line for each, list items and indented lines below it are its sub-tasks.',
      {
        input: text(100_000),
        subtaskInput: {
          type: 'string',
          description: 'Each line becomes a sub-task of the last task.',
        },
        ...timeZone,
      },
      { required: ['input'], isNewer: true },
    ),
    write(
      'update_task',
      `Changes the given fields of an active task. Sub-tasks are changed by their id: one without an id is new, the others stay. ${CONFLICT}`,
      {
        id,
        expectedUpdatedAt,
        text: text(5000),
        done: flag(),
        dueDate,
        partition,
        subtasks: { type: 'array', minItems: 1, maxItems: 30, items: SUBTASK_CHANGE },
      },
      { required: ['id'], isVersioned: true },
    ),
    write(
      'complete_task',
      `Marks a task as done. It stays in the active list; archive_task puts it away. ${CONFLICT}`,
      { id, expectedUpdatedAt },
      { required: ['id'], isVersioned: true },
    ),
    write(
      'archive_task',
      `Puts a task away that is done, and fails for any other. ${CONFLICT}`,
      { id, expectedUpdatedAt },
      { required: ['id'], isVersioned: true },
    ),
    write(
      'delete_task',
      `Moves a task to the cancelled ones, from where the user can restore it. ${CONFLICT}`,
      { id, expectedUpdatedAt },
      { required: ['id'], isVersioned: true, isNewer: true, isDestructive: true },
    ),
    write(
      'set_archived_task_liked',
      `Marks an archived task as liked, or takes the mark away. ${CONFLICT}`,
      { id, liked: flag(), expectedUpdatedAt },
      { required: ['id', 'liked'], isVersioned: true, isNewer: true },
    ),
    write(
      'create_board_item',
      'Adds a card to the board.',
      {
        content: text(10_000),
        tab: { type: ['string', 'null'], maxLength: 100 },
        thought: { type: 'string', maxLength: 10_000, description: 'A first comment on the card.' },
      },
      { required: ['content'] },
    ),
    write(
      'append_board_thought',
      'Adds a comment to a card and leaves all else as it is.',
      { id, content: text(10_000) },
      { required: ['id', 'content'], isNewer: true },
    ),
    write(
      'delete_board_item',
      `Moves a card with its comments to the trash, from where the user can restore it. ${CONFLICT}`,
      { id, expectedUpdatedAt },
      { required: ['id'], isVersioned: true, isNewer: true, isDestructive: true },
    ),
    read(
      'get_board_image',
      "An address at which a card's own private image can be loaded for five minutes.",
      { id },
      ['id'],
    ),
  ];

  // No request id is offered here, since a repeated read changes nothing. Without `required`, the
  // default of `object` takes over and all arguments are optional.
  function read(
    name: string,
    description: string,
    properties: Record<string, Schema>,
    required?: string[],
  ): McpTool {
    const inputSchema = object(properties, required);
    return { name, description, inputSchema, annotations: { readOnlyHint: true } };
  }

  /**
   * Describes a tool that changes something. Programs exist that call the desktop application's
   * first tools without a request id and a version, so there only newer tools require them.
   */
  function write(
    name: string,
    description: string,
    properties: Record<string, Schema>,
    {
      required,
      isVersioned = false,
      isNewer = false,
      isDestructive = false,
    }: {
      /**
       * The tool's own required arguments only. The request id and the version are added below.
       */
      required: string[];
      /**
       * A tool with this mark must also list `expectedUpdatedAt` among its properties. Otherwise
       * the schema could require an argument that it forbids, and no call would fit.
       */
      isVersioned?: boolean;
      /**
       * Makes a difference only locally, as the cloud is strict with every tool. Of the tools that
       * stay in the local list, only `import_tasks` has it.
       */
      isNewer?: boolean;
      isDestructive?: boolean;
    },
  ): McpTool {
    const isStrict = mode === 'cloud' || isNewer;
    // `complete_task` requires `id`, `requestId` and `expectedUpdatedAt` in the cloud, but only
    // `id` locally. `import_tasks` requires `input` and `requestId` in both modes, and no version
    // because it changes no existing record.
    const always = isStrict
      ? [...required, 'requestId', ...(isVersioned ? ['expectedUpdatedAt'] : [])]
      : required;
    // The request id is offered even where it is not required, so older callers may send it too.
    // It is also what the idempotent hint rests on: a retry carries the same id.
    return {
      name,
      description,
      inputSchema: object({ ...properties, requestId }, always),
      annotations: { readOnlyHint: false, destructiveHint: isDestructive, idempotentHint: true },
    };
  }
}
