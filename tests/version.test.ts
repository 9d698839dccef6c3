import { expect, inject, test } from 'vitest';
import { version } from '../package.json';

test('a build publishes its version and what is new in it', async () => {
  const response = await fetch(`${inject('origin')}/version.json`);
  const record = await response.json();
  expect(record).toMatchObject({ version, buildTime: expect.stringMatching(/T.+\.\d{3}Z$/) });
  expect(record.notes.en).toContain(record.highlights.en[0].text);
});
