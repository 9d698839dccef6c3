/*
 * Writes a sample request for the task interface in one of three kinds: reading, creating or
 * completing. The list of kinds is also the source of their type, so the list and the switch are
 * checked against each other.
 */
import type { SettingsState } from '../../bridge/requests';
import { writeReadExample, writeWriteExample } from '../../utils/apiExamples';
import { getCopy } from './settingsCopy';

export const API_EXAMPLES = ['read', 'create', 'complete'] as const;
export type ApiExample = (typeof API_EXAMPLES)[number];

/** An example request to copy. It never contains the key, which could end up anywhere with it. */
export function buildApiExample(
  example: ApiExample,
  url: string,
  language: SettingsState['language'],
): string {
  // Without a default branch, a kind that is added to the list but not handled here becomes a type
  // error under strict checks, because the function must return a string.
  switch (example) {
    case 'read':
      // The query is simply appended, so `url` must not have a query of its own.
      return writeReadExample(`${url}?done=false&limit=100`);
    case 'create':
      return writeWriteExample('POST', url, {
        text: getCopy(language).api.exampleTask,
        partition: 'brain-dump-primary',
        timeZone: new Intl.DateTimeFormat().resolvedOptions().timeZone,
      });
    // `TASK_ID` and `UPDATED_AT_FROM_GET` are placeholders, which the reader replaces with values
    // from an earlier read.
    case 'complete':
      return writeWriteExample('PATCH', `${url}/TASK_ID`, {
        done: true,
        expectedUpdatedAt: 'UPDATED_AT_FROM_GET',
      });
  }
}
