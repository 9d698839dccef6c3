export type Thought = { content?: string };

/** Those of a widget have an id, a title and a preview alone. */
export type BoardItem = {
  id: number | string;
  type?: string;
  content?: string;
  title?: string;
  url?: string;
  tab?: string | null;
  partition?: string;
  preview?: string;
  thoughts?: Thought[];
  updatedAt?: unknown;
  /** It is on its way to the cloud. */
  _pending?: true;
};

/** What an image holds in place of a text is for no reader. */
export const describeItem = ({ type, title, content }: BoardItem) =>
  title || (type === 'image' ? '图片' : content) || '未命名内容';
