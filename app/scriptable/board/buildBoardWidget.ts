/*
 * Lays out the Board widget from items that the caller has already loaded: a brand header, then
 * either a few cards or a short message, then a footer. It neither fetches anything nor sets the
 * widget, but returns it. A tap on the background runs this same script, and a tap on a card's
 * line runs it with that card's id.
 */
import { addLine, addMessage, addWidgetBrandIcon, COLORS, WIDGET_REFRESH_MS } from '../core/widget';
import type { Phone } from '../phone';
import { type BoardItem, describeItem } from './boardItem';

declare const ListWidget: Phone['ListWidget'];
declare const Script: Phone['Script'];

type BoardWidget = { family?: string | null; configured: boolean; stale: boolean; total: number };

export function buildBoardWidget(
  items: readonly BoardItem[],
  { family, configured, stale, total }: BoardWidget,
) {
  const slots = family === 'large' || family === 'extraLarge' ? 5 : 2;
  const url = `scriptable:///run?scriptName=${encodeURIComponent(Script.name())}`;
  const widget = new ListWidget();
  widget.url = url;
  widget.backgroundColor = COLORS.paper;
  widget.refreshAfterDate = new Date(Date.now() + WIDGET_REFRESH_MS);

  const header = widget.addStack();
  addWidgetBrandIcon(header);
  addLine(header, 'Board', { size: 13, weight: 'semiboldSystemFont' });
  header.addSpacer();

  const hasItems = configured && items.length > 0;
  if (hasItems) {
    for (const item of items.slice(0, slots)) addItem(item);
  } else {
    // Being set up is tested first, so a missing connection is never reported as a failed one.
    const [title, hint] = !configured
      ? ['连接你的 Board', '轻点设置数据同步']
      : stale
        ? ['暂时无法连接', '轻点打开脚本重试']
        : ['留住一闪而过的想法', '轻点打开，收藏文字或链接'];
    addMessage(widget, title, hint);
  }

  widget.addSpacer();
  // `total` can exceed the number of items passed in. With 12 in total and 5 slots the footer
  // announces 7 more; with 2 and 2 nothing is left over, so it gives the plain total.
  const more = total - slots;
  const count = more > 0 ? `还有 ${more} 条` : `${total} 条内容`;
  const footer = widget.addStack();
  addLine(footer, `TAVRIN · ${hasItems ? count : '看得见，才用得上'}`, {
    size: 10,
    color: COLORS.muted,
  });
  footer.addSpacer();
  if (stale && hasItems) addLine(footer, '离线缓存', { size: 10, color: COLORS.warning });
  return widget;

  function addItem(item: BoardItem) {
    const preview = compact(item.preview ?? item.thoughts?.[0]?.content);
    widget.addSpacer(6);
    // Texts in one stack would stand side by side, so each line gets a stack of its own.
    for (const [text, look] of [
      [
        compact(describeItem(item)) || '未命名内容',
        { size: 13, weight: 'mediumSystemFont', lines: family === 'small' ? 1 : 2 },
      ],
      [preview, { size: 11, color: COLORS.muted }],
    ] as const) {
      if (!text) continue;
      const line = widget.addStack();
      // `url` already has a query, hence the `&`. `showBoard` reads `item` back and opens that
      // card expanded.
      line.url = `${url}&item=${encodeURIComponent(String(item.id))}`;
      addLine(line, text, look);
    }
  }
}

const compact = (text = '') => text.replace(/\s+/g, ' ').trim();
