import { getMcpTools, type McpTool, type Schema } from '../_shared/mcpTools';

/**
 * A tool that an address may stand for. If it has a `sign`, the tool is meant only if the body has
 * this field.
 */
type Variant = { tool: string; sign?: { name: string; value?: unknown } };

export type Operation = {
  id: string;
  method: 'GET' | 'POST' | 'PATCH';
  path: string;
  /** The first one that fits is used. */
  variants: readonly Variant[];
  status?: 201;
  /** Fields that this address takes, but not its tool. */
  query?: Record<string, Schema>;
};

export const CLOUD_TOOLS: ReadonlyMap<string, McpTool> = new Map(
  getMcpTools('cloud').map((tool) => [tool.name, tool]),
);

/** The web addresses, and the tools that do their work. Both take the same fields. */
export const OPERATIONS: readonly Operation[] = [
  { id: 'listTasks', method: 'GET', path: '/tasks', variants: [{ tool: 'list_tasks' }] },
  {
    id: 'createTasks',
    method: 'POST',
    path: '/tasks',
    variants: [{ tool: 'import_tasks', sign: { name: 'input' } }, { tool: 'create_task' }],
    status: 201,
  },
  {
    id: 'updateTask',
    method: 'PATCH',
    path: '/tasks/{id}',
    variants: [
      { tool: 'delete_task', sign: { name: 'deleted', value: true } },
      { tool: 'set_archived_task_liked', sign: { name: 'source', value: 'archived' } },
      { tool: 'update_task' },
    ],
  },
  {
    id: 'completeTask',
    method: 'POST',
    path: '/tasks/{id}/complete',
    variants: [{ tool: 'complete_task' }],
  },
  {
    id: 'archiveTask',
    method: 'POST',
    path: '/tasks/{id}/archive',
    variants: [{ tool: 'archive_task' }],
  },
  {
    id: 'listBoardItems',
    method: 'GET',
    path: '/board-items',
    variants: [{ tool: 'list_board_items' }],
    query: { view: { enum: ['widget'], description: 'Only titles and first comments.' } },
  },
  {
    id: 'createBoardItem',
    method: 'POST',
    path: '/board-items',
    variants: [{ tool: 'create_board_item' }],
    status: 201,
  },
  {
    id: 'appendBoardThought',
    method: 'POST',
    path: '/board-items/{id}/thoughts',
    variants: [{ tool: 'append_board_thought' }],
    status: 201,
  },
  {
    id: 'deleteBoardItem',
    method: 'POST',
    path: '/board-items/{id}/delete',
    variants: [{ tool: 'delete_board_item' }],
  },
  {
    id: 'getBoardImage',
    method: 'GET',
    path: '/board-items/{id}/image',
    variants: [{ tool: 'get_board_image' }],
  },
  { id: 'search', method: 'GET', path: '/search', variants: [{ tool: 'search' }] },
  {
    id: 'getTodayContext',
    method: 'GET',
    path: '/today-context',
    variants: [{ tool: 'get_today_context' }],
  },
  { id: 'getSnapshot', method: 'GET', path: '/snapshot', variants: [{ tool: 'get_snapshot' }] },
];

/**
 * The fields that stand in the query or the body of a request. The id stands in its path, and the
 * request id in a header.
 */
export function getFields({ variants, query }: Operation, { tool, sign } = variants[0] as Variant) {
  const { properties = {}, required = [] } = CLOUD_TOOLS.get(tool)?.inputSchema ?? {};
  const { id: _path, requestId: _header, ...fields }: Record<string, Schema> = properties;
  const isMark = sign && !(sign.name in fields);
  return {
    properties: { ...(isMark && { [sign.name]: { const: sign.value } }), ...fields, ...query },
    required: [...(isMark ? [sign.name] : []), ...required.filter((name) => name in fields)],
  };
}
