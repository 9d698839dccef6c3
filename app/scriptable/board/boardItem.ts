export type Thought = { content?: string };

/** Those of a widget have an id, a title and a preview alone. */
export type BoardItem = {
  id: number | string;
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

export const describeItem = ({ title, content }: BoardItem) => title || content || '未命名内容';
