/*
 * Turns picks into things that a user does to the stored tasks, cards, tabs and settings of one
 * window. `openPage` starts the sync and adds an import and `act` to what that returns. `act`
 * first builds a list of closures from what is stored at that moment, then picks one and runs it.
 * So picks made while the list is built are used up even for steps that don't run.
 */
import { toggleItemArchive } from '../../app/src/records/card/boardArchive';
import type { BoardItem } from '../../app/src/records/card/boardItem';
import { normalizeTabList } from '../../app/src/records/card/boardTabs';
import { createTextCard } from '../../app/src/records/card/createTextCard';
import { withItemPartition } from '../../app/src/records/card/itemPartition';
import { type ImportMode, restoreBackup } from '../../app/src/storage/backup';
import { commitBoardChange } from '../../app/src/storage/board/commitBoardChange';
import { purgeBoardRecoveryForTrash } from '../../app/src/storage/board/purgeBoardRecoveryForTrash';
import { restoreBoardItemFromTrash } from '../../app/src/storage/board/restoreBoardItemFromTrash';
import {
  readStoredItems,
  type SetBoardItems,
  setStoredItems,
} from '../../app/src/storage/board/storedItems';
import { trashBoardItems } from '../../app/src/storage/board/trashBoardItems';
import { parseOr, readText, writeText } from '../../app/src/storage/storedText';
import { readTrash, TRASH_KEY } from '../../app/src/storage/trash';
import { writeStorageList } from '../../app/src/storage/writeStorageList';
import { combineBackup } from '../../app/src/sync/data/combineBackup';
import { BOARD_KEY, stampPartitionList } from '../../app/src/utils/boardSync';
import type { PickOne } from './pickFrom';
import { type PageOptions, startSync } from './startSync';
import { createTaskSteps } from './taskSteps';

const TABS_KEY = 'nefo-pasteboard-tabs';

export type Steps = (() => unknown)[];

/**
 * What a user can do in one window, by the application's own operations. This file is built into one text,
 * and each window runs that with globals of its own: storage, clock, timers and events.
 */
export function openPage({ isOld, ...options }: PageOptions) {
  const account = startSync(options);
  const listTaskSteps = createTaskSteps(isOld);
  return {
    ...account,
    /** Imports a backup, and answers what was stored before. */
    async importBackup(file: string, mode: ImportMode) {
      // Filled inside the callback, so it holds what the backup was combined with, not what was
      // stored when the import was called. It stays empty if the callback never runs.
      let before = new Map<string, string | null>();
      await restoreBackup(file, mode, (backup, here) => {
        before = new Map(here);
        return combineBackup(backup, here, mode, Date.now());
      });
      return before;
    },
    /**
     * Does one thing that a user can do. The text of a new record begins with `name`, and this word always stays.
     */
    act(name: string, pick: PickOne) {
      const steps = [
        ...listTaskSteps(name, pick),
        ...listCardSteps(name, pick),
        ...listTabSteps(name, pick),
        ...listSettingSteps(pick),
      ];
      pick(steps)?.();
    },
  };
}

function listCardSteps(name: string, pick: PickOne): Steps {
  const now = new Date().toISOString();
  const add = () => {
    const card = createTextCard(name, { id: Date.now() });
    return card && commitBoardChange({ setItems, updateItems: (cards) => [card, ...cards] });
  };
  // Listed twice to be picked more often: with a card and no trashed one, adding takes 2 of 10
  // entries here.
  const steps: Steps = [add, add];

  const card = pick(readStoredItems());
  if (card) {
    const { id, content, pinned, thoughts = [] } = card;
    const tabs = readTabs();
    // Edits the list as it is when the step runs, and only the card with this id. If that card has
    // gone, the cards stay as they are.
    const change = (edit: (card: BoardItem) => BoardItem) => () =>
      setItems((cards) => cards.map((one) => (one.id === id ? edit(one) : one)));
    const set = (fields: Partial<BoardItem>) =>
      change((card) => ({ ...card, ...fields, updatedAt: now }));
    // Keeps the first word, by which a record is recognised: "a1 b2" edited under the name "c3"
    // becomes "a1 c3".
    steps.push(
      set({ content: `${content.split(' ')[0]} ${name}` }),
      set({ note: name }),
      set({ pinned: !pinned }),
      set({ thoughts: [...thoughts, { id: name, content: name, createdAt: now }] }),
      set({ thoughts: thoughts.slice(1) }),
      change((card) => toggleItemArchive(card, tabs, [], now)),
      change((card) => withItemPartition(card, pick(tabs) ?? null, { updatedAt: now })),
      () => trashBoardItems({ ids: [id], setItems }),
    );
  }

  // The trash may hold records from other lists too, and these steps work only on cards.
  const trashed = pick(readTrash().filter(({ sourceKey }) => sourceKey === BOARD_KEY));
  if (trashed) {
    const { id } = trashed.content as BoardItem;
    const restore = () => restoreBoardItemFromTrash(id);
    steps.push(restore, restore, () => {
      // The recovery data goes first. If that fails, the trash entry stays, so the card isn't left
      // half deleted.
      if (!purgeBoardRecoveryForTrash([trashed])) return;
      const others = readTrash().filter(({ content }) => (content as BoardItem).id !== id);
      writeStorageList(TRASH_KEY, others);
    });
  }
  return steps;
}

/**
 * A throw, such as that of a full storage, becomes `false`, so the operations that get this
 * function see a refused write instead of an exception.
 */
const setItems: SetBoardItems = (update) => {
  try {
    return setStoredItems(update);
  } catch {
    return false;
  }
};

function listTabSteps(name: string, pick: PickOne): Steps {
  // `names` is the whole new order. It is stamped against the stored value itself, not against the
  // normalized names from `readTabs`.
  const change = (names: string[]) => () =>
    store(TABS_KEY, stampPartitionList(parseOr(readText(TABS_KEY), []), names));
  const tabs = readTabs();
  const tab = pick(tabs);
  const add = change([name, ...tabs]);
  if (!tab) return [add];
  const deletion = { partition: tab, deleteContents: pick([true, false]), setItems };
  // Moves the tab to the end: a picked from a, b, c gives b, c, a.
  const move = change([...tabs.filter((one) => one !== tab), tab]);
  return [add, move, () => trashBoardItems(deletion)];
}

const readTabs = () => normalizeTabList(parseOr(readText(TABS_KEY), []));

function listSettingSteps(pick: PickOne): Steps {
  // The length is drawn whenever the list is built, the other settings only when their step runs.
  const cycle = { cycleLength: pick([21, 30, 35]), updatedAt: new Date().toISOString() };
  return [
    () => store('nefo-active-scheme-name', pick(['Mine', 'Work', 'Rest'])),
    () => store('nefo-cycle', pick([cycle, null])),
    () => store('nefo-recent-archive-searches', pick([['a'], ['b', 'a'], []])),
  ];
}

function store(key: string, value: unknown) {
  // `null` is passed on as it is, since `JSON.stringify` would make it the text "null".
  writeText(key, value === null ? null : JSON.stringify(value));
}
