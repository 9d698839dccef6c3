/*
 * Imports backups into a real localStorage and compares the whole storage afterwards, so that a
 * lost key shows up as well as one too many. The tests cover a round trip through an export, both
 * import modes, the keys that must stay with their browser, and imports that fail or are refused.
 * A successful import is recognised by the reload of the page, which a listener counts and
 * cancels. Failures show as an alert, or as a toast event when the storage is full.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { heavyUser } from '../../../../bench/heavyUser';
import { fillStorage } from '../../../../tests/page/fillStorage';
import { createFakeShell } from '../../bridge/fakeShell';
import type { ImportMode } from '../../storage/backup';
import { exportData } from './exportData';
import { importData } from './importData';

/**
 * Cancelling the navigation keeps the test page alive when the import calls location.reload().
 */
const reload = vi.fn((event: NavigateEvent) => event.preventDefault());

beforeEach(() => {
  vi.spyOn(window, 'alert').mockReturnValue();
  navigation.addEventListener('navigate', reload);
});

afterEach(() => {
  navigation.removeEventListener('navigate', reload);
  vi.restoreAllMocks();
  // The mock is shared by all tests, so its count has to start anew for each.
  reload.mockClear();
});

const bring = (backup: string, mode: ImportMode) =>
  importData(new File([backup], 'backup.json'), mode);

// Exports a workspace through the fake shell, empties the storage to act as another profile, and
// imports the saved file there.
test('a full workspace is the same in another profile, to the letter', async () => {
  const records = Object.entries(heavyUser(Date.now()));
  // Stored as texts, the way the program finds them. The comparison at the end is between texts
  // too, so even a change of spacing would fail.
  const workspace = {
    ...Object.fromEntries(records.map(([key, value]) => [key, JSON.stringify(value)])),
    'nefo-active-scheme-name': '"42"',
    // Nested too deeply for the browser to write.
    'nefo-board-recovery': '['.repeat(9000) + ']'.repeat(9000),
    'nefo-language': 'en',
    'nefo-muted': 'true',
  };
  // Belongs to this browser and its login. None of these values may arrive in the other profile.
  const session = {
    'nefo-sync-owner': 'ada',
    'nefo-vault-key': 'k',
    'nefo-remember-me': 'true',
    'nefo-timer-endtime': '9',
  };
  Object.assign(localStorage, workspace, session, { 'other-tool': 'x' });
  const shell = createFakeShell();
  vi.stubGlobal('desktopBridge', shell.bridge);
  await exportData();
  // The content is taken from the call to the shell, just as it would have been written to disk.
  const [, file] = shell.calls.find(([channel]) => channel === 'save-file') ?? [];

  localStorage.clear();
  // The other profile has its own values for two keys that were also set before the export. An
  // overwrite must leave them alone.
  const kept = { 'nefo-remember-me': 'false', 'other-tool': 'y' };
  Object.assign(localStorage, kept, { 'nefo-cycle': '{}', 'nefo-last-sync': 'now' });
  await bring((file as { content: string }).content, 'overwrite');
  expect(reload).toHaveBeenCalledOnce();
  // Beyond the workspace and the two kept keys, only the four marks that the import leaves may be
  // there. Thus nefo-last-sync must be gone, and so must the vault key.
  expect({ ...localStorage }).toEqual({
    ...workspace,
    ...kept,
    'nefo-sync-paused': 'true',
    'nefo-import-overwrite-cloud': 'true',
    'nefo-import-success': 'true',
    'tavrin-import': 'done',
  });
});

// The one list here holds id 1, and the backup brings id 2, a null and a text. The record from the
// backup comes first, the null is dropped, and the text goes to the end.
test('a merge adds what is missing, keeps the rest, and leaves out keys of other programs', async () => {
  Object.assign(localStorage, {
    'nefo-tasks': '[{"id":1}]',
    'nefo-muted': 'true',
    'nefo-import-overwrite-cloud': 'true',
    'nefo-sync-state:ada': '{}',
  });
  await bring(
    '{"nefo-tasks":[{"id":2},null,"Tea"],"nefo-sync-owner":"eve","other-tool":"x"}',
    'merge',
  );
  expect(reload).toHaveBeenCalledOnce();
  const { 'nefo-tasks': tasks = '', ...others } = { ...localStorage };
  // Entries that no screen can read stand behind the tasks.
  expect(JSON.parse(tasks)).toMatchObject([{ id: 2 }, { id: 1 }, 'Tea']);
  // The mark for overwriting the cloud, set by an earlier import, has to go, or a merge would be
  // taken for an overwrite. The sync state of ada goes too, and neither the owner eve nor the key
  // of the other tool comes in.
  expect(others).toEqual({
    'nefo-muted': 'true',
    'nefo-sync-meta': '{}',
    'nefo-sync-paused': 'true',
    'nefo-import-success': 'true',
    'tavrin-import': 'done',
  });
});

// An object without keys still counts as a backup, so the import succeeds and the page is loaded
// anew.
test('an empty backup changes nothing that the user sees', async () => {
  await bring('{}', 'merge');
  expect(reload).toHaveBeenCalledOnce();
});

// The settings of the timer travel with a backup, but a run in progress and the choice about
// statistics don't.
test('a focus run and the refusal of statistics stay with their browser', async () => {
  const here = {
    'nefo-timer-endtime': '7',
    'nefo-timer-mode': '"break"',
    'nefo-send-stats': 'false',
  };
  Object.assign(localStorage, here);
  const settings = { 'nefo-timer-auto-break': 'true', 'nefo-timer-custom-duration': '45' };
  const run = { 'nefo-timer-endtime': '9', 'nefo-timer-active': 'true' };
  const backup = JSON.stringify({ ...settings, ...run, 'nefo-send-stats': 'true' });
  await bring(backup, 'overwrite');
  expect({ ...localStorage }).toMatchObject({ ...here, ...settings });
  // Not even a key that is missing here may be filled in from the run in the backup.
  expect(localStorage.getItem('nefo-timer-active')).toBeNull();

  // Without a run here, the length of a session follows the custom duration: 45 × 60 = 2700.
  localStorage.removeItem('nefo-timer-endtime');
  await bring(backup, 'merge');
  expect(localStorage.getItem('nefo-timer-session-duration')).toBe('2700');
});

// Lets a different write fail in each round, from the first to the seventh, and expects the old
// storage back each time.
test('wherever an import fails, everything is as it was', async () => {
  const before = {
    'nefo-tasks': '[{"id":1}]',
    'nefo-pasteboard': '[{"id":2,"content":"A long note"}]',
    'nefo-muted': 'true',
    'nefo-sync-owner': 'ada',
  };
  Object.assign(localStorage, before);
  const backup = '{"nefo-tasks":[{"id":3},{"id":4}],"nefo-pasteboard":[],"nefo-cycle":{}}';

  // Taken before the spy is set. Calling the spied method from within the mock would never end.
  const { setItem } = Storage.prototype;
  for (let failing = 0; failing < 7; failing++) {
    let writes = 0;
    vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, ...write) {
      // Only this one write fails. Those after it work, since taking back the earlier ones may
      // need to write as well.
      if (writes++ === failing) throw new Error('Disk failed');
      setItem.apply(this, write);
    });
    await bring(backup, 'overwrite');
    // One more alert per round proves that the failing write was really reached, so the import
    // makes at least seven.
    expect(alert).toHaveBeenCalledTimes(failing + 1);
    expect({ ...localStorage }).toEqual(before);
  }
  expect(alert).toHaveBeenLastCalledWith('Import failed: Disk failed');
  expect(reload).not.toHaveBeenCalled();
});

// A full storage is told through a toast event instead of an alert.
test('a backup for which there is no room changes nothing', async () => {
  localStorage.setItem('nefo-tasks', '[{"id":1}]');
  fillStorage();
  // Copied after filling, so the comparison includes the filler.
  const before = { ...localStorage };
  const tell = vi.fn();
  window.addEventListener('nefo-sync-toast', ({ detail }) => tell(detail), { once: true });
  await bring('{"nefo-tasks":[{"id":2},{"id":3}]}', 'merge');
  expect(tell).toHaveBeenCalledWith(expect.objectContaining({ isFull: true }));
  expect({ ...localStorage }).toEqual(before);
  expect(reload).not.toHaveBeenCalled();
});

// Covers text that isn't JSON, JSON that isn't an object, a list key holding an object, and files
// in which no key is fit for import. One bad list refuses the whole file, though nefo-muted beside
// it would be fine. In the last case an overwrite must not clear the storage for a backup that
// brings nothing.
test.each<[string, ImportMode]>([
  ['# Tavrin Export', 'merge'],
  ['null', 'merge'],
  ['[{"nefo-tasks":[]}]', 'merge'],
  ['{"nefo-muted":"true","nefo-tasks":{}}', 'merge'],
  ['{"name":"other-tool","version":"1.0.0"}', 'merge'],
  ['{"nefo-sync-owner":"eve","other-tool":"x"}', 'overwrite'],
])('%s is no backup to %s', async (file, mode) => {
  localStorage.setItem('nefo-tasks', '[{"id":1}]');
  await bring(file, mode);
  expect(alert).toHaveBeenCalledWith('Import failed: Unsupported file format');
  expect({ ...localStorage }).toEqual({ 'nefo-tasks': '[{"id":1}]' });
  expect(reload).not.toHaveBeenCalled();
});
