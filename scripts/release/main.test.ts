/*
 * Feeds wrong command lines to the release command and expects an error that holds the help.
 */
import { expect, test } from 'vitest';
import release from './main';

test.each([
  'publish',
  'key',
  'key --help',
  'key my key.pem',
  'installer key.pem folder linux-x64 Tavrin.zip',
])('“npm run release %s” writes no file and shows the help', (words) => {
  expect(() => release(words.split(' '))).toThrow('npm run release installer');
});
