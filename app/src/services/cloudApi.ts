/*
 * Builds the public addresses for tasks, board items and MCP from `settings.publicOrigin`.
 */
import { settings } from './settings';

export const CLOUD_TASKS_API_URL = `${settings.publicOrigin}/api/v1/tasks`;
export const CLOUD_BOARD_ITEMS_API_URL = `${settings.publicOrigin}/api/v1/board-items`;
export const CLOUD_MCP_URL = `${settings.publicOrigin}/mcp`;
