/*
 * Builds the sample requests and the assistant's configuration that the page, the guide and the
 * tests share. They are put together from the client's own addresses when the module loads. Words
 * in capitals are left for the reader to fill in, and the tests replace them by the same spelling,
 * so a change here needs one there.
 */
import {
  CLOUD_BOARD_ITEMS_API_URL,
  CLOUD_MCP_URL,
  CLOUD_TASKS_API_URL,
} from '../../src/services/cloudApi';
import {
  writeReadExample as read,
  writeWriteExample as write,
  writeMcpConfiguration,
} from '../../src/utils/apiExamples';
import type { Words } from './texts';

/**
 * The reader puts in the `updatedAt` that a GET gave for the task.
 */
const VERSION = { expectedUpdatedAt: 'UPDATED_AT_FROM_GET' };

const addTask = (text: string, step: string, timeZone: string) =>
  write('POST', CLOUD_TASKS_API_URL, { text, subtasks: [{ text: step }], timeZone });

const addLink = (tab: string, thought: string) =>
  write('POST', CLOUD_BOARD_ITEMS_API_URL, {
    content: 'https://example.com/article',
    tab,
    thought,
  });

/** Requests as a client sends them, except for words in capitals. The second text is the English one. */
export const EXAMPLES: readonly (readonly [title: Words, text: string, ...english: string[]])[] = [
  [['读取未完成的事项', 'Read open tasks'], read(`${CLOUD_TASKS_API_URL}?done=false&limit=100`)],
  [
    ['新增事项', 'Add a task'],
    addTask('给植物浇水 @明天', '阳台', 'Asia/Shanghai'),
    addTask('Water the plants @tomorrow', 'Balcony', 'Europe/Berlin'),
  ],
  [
    ['标记完成', 'Mark it as done'],
    write('POST', `${CLOUD_TASKS_API_URL}/TASK_ID/complete`, VERSION),
  ],
  [
    ['把链接放到 Board', 'Put a link on the board'],
    addLink('阅读', '周末看'),
    addLink('Reading', 'For the weekend'),
  ],
  [
    ['读取今天的情况', 'Read what today brings'],
    read(CLOUD_TASKS_API_URL.replace('tasks', 'today-context')),
  ],
];

export const MCP_CONFIGURATION = writeMcpConfiguration(CLOUD_MCP_URL);
