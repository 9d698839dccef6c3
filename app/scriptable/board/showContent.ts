/*
 * Shows one text in a dialog and carries out the action chosen there. Which actions appear depends
 * on the optional arguments. The labels double as the keys of the `switch`, so a label must be
 * changed in both places.
 */
import { ask, notice } from '../core/ask';
import { ORIGIN } from '../core/run';
import type { Phone } from '../phone';

declare const Pasteboard: Phone['Pasteboard'];
declare const Safari: Phone['Safari'];

export async function showContent(
  content: string,
  title: string,
  url?: unknown,
  onDelete?: () => Promise<void>,
  itemId?: number | string,
) {
  // Other schemes get no button to open them.
  const link = typeof url === 'string' && /^https?:\/\//.test(url) ? url : null;
  const answer = await ask({
    title,
    message: content,
    actions: [
      '复制内容',
      ...(link ? ['打开链接'] : []),
      ...(onDelete ? [{ destructive: '删除' }] : []),
      ...(itemId !== undefined ? ['打开独立链接'] : []),
    ],
    cancel: '关闭',
  });
  // Closing the dialog matches no case, so nothing happens.
  switch (answer?.action) {
    case '复制内容':
      return copy(content);
    case '打开链接':
      return Safari.open(String(link));
    case '删除':
      return onDelete?.();
    case '打开独立链接':
      return Safari.open(`${ORIGIN}/board/${encodeURIComponent(String(itemId))}`);
  }
}

async function copy(content: string) {
  let isCopied = true;
  try {
    Pasteboard.copyString(content);
  } catch {
    isCopied = false;
  }
  await notice(isCopied ? '已复制' : '复制失败，请重试。');
}
