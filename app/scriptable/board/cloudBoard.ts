/*
 * Moves board items between the cloud and the phone's files, for the interactive list as well as
 * the widget. The list is cached under `run.cache`, which has to be set before the first call, and
 * the widget under `WIDGET_CACHE`. Both fetch through `fetchCardPage`, which passes along the
 * stored page and its etag. Changes go through the journal, and a successful one drops the
 * widget's cache.
 */
import { ask, notice } from '../core/ask';
import { readFile, removeFile, writeFile } from '../core/files';
import { type PendingOperation, sendJournalled } from '../core/journal';
import { readObject } from '../core/readObject';
import { type Refusal, refuse, request } from '../core/request';
import { run } from '../core/run';
import { LEASE_MS, planRetry, WIDGET_REFRESH_MS, type WidgetCheck } from '../core/widget';
import type { BoardItem } from './boardItem';

const LIST_QUERY = '?limit=20&sort=recent&includeFullContent=true';
const WIDGET_QUERY = '?limit=20&sort=recent&view=widget';

export const WIDGET_CACHE = 'tavrin-board-widget-cache.json';

type Page = WidgetCheck & { items: BoardItem[]; total?: number };
type PageKind = { summary?: boolean };

/**
 * A cache whose `items` is not a list counts as an empty page, so callers need no check of their
 * own.
 */
export function cachedPage({ summary = false }: PageKind = {}): Page {
  const page = readObject(readFile(summary ? WIDGET_CACHE : run.cache)) as Page | null;
  return Array.isArray(page?.items) ? page : { items: [] };
}

export const cached = (kind?: PageKind) => cachedPage(kind).items;

/** Reads the newest items, or with `summary` a few short ones for a widget, at most once an hour. */
export async function load({ summary = false }: PageKind = {}): Promise<BoardItem[]> {
  if (summary) return checkForWidget();
  const page = await fetchCardPage(LIST_QUERY, cachedPage());
  writeFile(run.cache, page);
  return page.items;
}

async function checkForWidget(): Promise<BoardItem[]> {
  const stored = cachedPage({ summary: true });
  // A page stored for another query is dropped with its etag and check time, so a change of
  // `WIDGET_QUERY` leads to a full fetch at once.
  const page: Page = stored.query === WIDGET_QUERY ? stored : { items: [], query: WIDGET_QUERY };
  if (Number(page.nextCheckAt) > Date.now()) {
    // Throwing during the wait after a failure lets `showWidget` mark the stored items as stale.
    if (page.errorStatus) throw refuse('等待下次重试');
    return page.items;
  }

  // Written before the request, so that another run starting meanwhile keeps to the stored page.
  // If this run is cut off, the lease merely runs out.
  writeFile(WIDGET_CACHE, { ...page, nextCheckAt: Date.now() + LEASE_MS });
  try {
    const fresh = await fetchCardPage(WIDGET_QUERY, page);
    const nextCheckAt = Date.now() + WIDGET_REFRESH_MS;
    const checked = { query: WIDGET_QUERY, nextCheckAt, errorStatus: null, failures: 0 };
    writeFile(WIDGET_CACHE, { ...fresh, ...checked });
    return fresh.items;
  } catch (error) {
    writeFile(WIDGET_CACHE, { ...page, ...planRetry(error as Refusal, page) });
    throw error;
  }
}

async function fetchCardPage(query: string, known: Page): Promise<Page> {
  let { etag } = known;
  // Keeps the etag of the newest answer, so that it is stored with its page; without a new one the
  // known etag stays.
  const onEtag = (newEtag: string) => {
    etag = newEtag;
  };
  const conditional = { etag, cached: known, onEtag };
  const page = (await request('GET', query, undefined, undefined, conditional)) as Page;
  if (!Array.isArray(page.items)) throw refuse('列表响应不完整');
  return { ...page, etag };
}

/** Sends a change. Returns the saved item, or undefined after a deletion. */
export async function submit(operation: PendingOperation): Promise<BoardItem | undefined> {
  // The suffix tells the kind of change: `/7/delete` needs `deleted: true` in the answer, the
  // others need an item.
  const deletes = operation.suffix.endsWith('/delete');
  const { item } = await sendJournalled<{ item?: BoardItem; deleted?: boolean }>(
    operation,
    (answer) => (deletes ? answer.deleted === true : answer.item),
  );
  // Without its stored list, the next widget asks the cloud and shows the change.
  removeFile(WIDGET_CACHE);
  return item;
}

/** Asks where to save a new item. Returns '' for "no partition", and null if the user cancels. */
export async function choosePartition(): Promise<string | null> {
  let tabs: string[];
  try {
    tabs = ((await request('GET', '?tabsOnly=true')) as { tabs: string[] }).tabs;
    // Caught just below, so a malformed list ends in the same notice as a failed request.
    if (!Array.isArray(tabs)) throw refuse('分区列表不完整');
  } catch {
    await notice('无法获取分区，请检查网络后重试。');
    return null;
  }
  const choice = await ask({
    title: '保存到哪个分区？',
    actions: ['不分区', ...tabs.map((tab) => `分区：${tab}`), '输入新分区名'],
    cancel: '取消',
  });
  if (!choice) return null;
  // `place` counts the actions from 0. With two tabs, 0 means no partition, 1 and 2 pick a tab,
  // and 3 goes on to ask for a new name.
  if (choice.place <= tabs.length) return tabs[choice.place - 1] ?? '';

  const answer = await ask({
    title: '新分区',
    fields: [{ placeholder: '分区名称' }],
    actions: ['保存'],
    cancel: '取消',
  });
  if (!answer) return null;
  const name = answer.texts[0]?.trim() ?? '';
  if (name && name.length <= 100) return name;
  await notice('分区名称需要 1–100 个字。');
  return null;
}
