/** Chinese, then English. */
export type Words = readonly [chinese: string, english: string];

/** What each tool does, and each web address that does the same, by the tool's name. */
export const TOOL_WORDS: Record<string, Words> = {
  get_snapshot: [
    '完整云端快照。范围很大，仅在确实需要全部数据时使用。',
    'All data in the cloud. Broad: only where you need everything.',
  ],
  list_tasks: ['按页列出事项，可筛选来源、完成状态和页面。', 'Tasks, page by page, with filters.'],
  search: ['搜索事项、子事项和 Board。', 'Searches tasks, their sub-tasks and the board.'],
  list_board_items: [
    '列出 Board 卡片与分区，较长的内容会缩短。',
    'Cards and tabs of the board, with long texts shortened.',
  ],
  get_today_context: [
    '今天到期和逾期的事项、最近的卡片与周期。日期按 UTC 计算。',
    'What is due today or overdue, recent cards and the cycle. Days are those of UTC.',
  ],
  create_task: [
    '新增一个事项，可带子事项。文字中的日期（如 @明天）会成为截止日期。',
    'Adds one task, with sub-tasks. A date in its text, such as @tomorrow, becomes its due date.',
  ],
  import_tasks: [
    '把多行文字变成最多 50 个事项，全部成功或全部不写入。列表行和缩进行成为上一事项的子事项。',
    'Turns lines of text into up to 50 tasks, all or none. List items and indented lines become sub-tasks of the task above.',
  ],
  update_task: [
    '修改给出的字段。子事项按 id 修改，没有 id 的会新增，其余保持不变。',
    'Changes the given fields. Sub-tasks are found by their id, one without an id is new, and the others stay.',
  ],
  complete_task: [
    '标记为完成。事项仍留在当前列表中。',
    'Marks a task as done. It stays in the active list.',
  ],
  archive_task: ['归档已完成的事项。', 'Archives a task that is done.'],
  delete_task: [
    '把事项移到已取消列表，可在 BrainDump 中恢复。',
    'Moves a task to the cancelled ones, from where it can be restored in BrainDump.',
  ],
  set_archived_task_liked: ['设置归档事项的喜欢标记。', 'Marks an archived task as liked, or not.'],
  create_board_item: [
    '新增一张卡片，可指定分区和第一条想法。',
    'Adds a card, with a tab and a first thought if you like.',
  ],
  append_board_thought: ['为卡片追加一条想法。', 'Adds a thought to a card.'],
  delete_board_item: [
    '把卡片连同想法移到回收站，可以恢复。',
    'Moves a card with its thoughts to the trash, from where it can be restored.',
  ],
  get_board_image: [
    '为卡片的私有图片提供一个 5 分钟内有效的地址。',
    'An address for a card’s private image, good for five minutes.',
  ],
};

/** What each status of an answer means. The English texts come from the description of the interface. */
export const CHINESE_ERRORS: Record<string, string> = {
  400: '字段、日期或筛选条件有误，或缺少 Idempotency-Key。',
  401: '密钥有误，或已重置、停用。',
  404: '没有这个地址或记录，它可能已被删除或归档。',
  409: 'version_conflict：读取之后记录已被修改。task_not_complete：只能归档已完成的事项。idempotency_key_reused：这个 Idempotency-Key 属于另一个请求。cloud_data_missing：还没有云端数据。其他代码表示已达到记录数量上限。',
  413: '请求超过 128 KiB，或结果过大。请减少读取的内容。',
  415: '请求正文不是 JSON。',
  428: '修改时缺少 expectedUpdatedAt。',
  429: '已达到额度。请至少等待 Retry-After 给出的秒数。',
  503: '云端暂时不可用，请用同样的请求重试。',
};

export const RULES: readonly Words[] = [
  [
    'API 读写云端数据。设备上尚未同步的内容读不到；写入的内容会在设备下次同步时合并。',
    'The API reads and writes the cloud’s copy. What a device has not synced yet is not there, and what you write reaches devices when they next sync.',
  ],
  [
    'id 和时间请原样保留：数字仍是数字。放进地址时，id 需要百分号编码。',
    'Keep ids and times exactly as you received them: a number stays a number. Percent-encode an id in an address.',
  ],
  [
    '修改已有记录时，把上次读到的 updatedAt 放进 expectedUpdatedAt；记录没有 updatedAt 时填 null。遇到 version_conflict，请重新读取并让用户确认，不要直接覆盖。',
    'To change a record, send the updatedAt that you last read as expectedUpdatedAt, or null where the record has none. After a version_conflict, read again and let the user decide; never overwrite silently.',
  ],
  [
    '每次写入使用新的 Idempotency-Key。没有收到结果时，用同样的值和正文重试，7 天内会得到第一次的结果。',
    'Use a new Idempotency-Key for each write. When no answer arrives, repeat it with the same key and body: for 7 days you get the first answer.',
  ],
  [
    '读取结果带有 ETag。下次放进 If-None-Match，内容没有变化时返回 304。',
    'Answers to reads carry an ETag. Send it as If-None-Match next time, and get a 304 when nothing has changed.',
  ],
  [
    '日期写作 2026-10-26，或带时区的时间。文字里写有日期（如 @今天、@下午3点）时，请在 timeZone 中给出用户的时区，例如 Asia/Shanghai；没有给出时按 UTC 计算。',
    'Write a date as 2026-10-26, or as a time with its zone. For dates within a text, such as @today or @3pm, send the user’s time zone as timeZone, for example Europe/Berlin. Without it they are those of UTC.',
  ],
];

/**
 * The label has two languages but the value is one string for both, so it holds only figures,
 * units and short English words. Where a label names several things, the middle dots separate the
 * values in the same order: 5,000 tasks, 30 sub-tasks and 50 per import. The 50 is also written in
 * both texts of import_tasks in TOOL_WORDS, and the two must agree. The periods of a row apply
 * together: 2,000 requests on each day use up the 30,000 of a month after 15 days, and 5 MiB a day
 * reach 50 MiB after ten.
 */
export const LIMITS: readonly (readonly [Words, string])[] = [
  [['请求', 'Requests'], '60 / min · 2,000 / day · 30,000 / month'],
  [['返回数据', 'Data in answers'], '5 MiB / day · 50 MiB / month'],
  [['完整快照', 'Full snapshots'], '4 / day'],
  [['事项 · 子事项 · 每次导入', 'Tasks · sub-tasks · per import'], '5,000 · 30 · 50'],
  [['每张卡片的想法', 'Thoughts on a card'], '500'],
];
