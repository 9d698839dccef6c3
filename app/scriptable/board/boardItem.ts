export type Thought = { content?: string };

/** A card of the board. The short list for a widget brings only `id`, `title` and `preview`. */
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
  /** Being sent to the cloud, which does not have it yet. */
  _pending?: true;
};

/** The content of an image is data, so the image has only its title. */
export const describeItem = ({ type, title, content }: BoardItem) =>
  title || (type === 'image' ? '图片' : content) || '未命名内容';
