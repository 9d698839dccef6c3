/*
 * Supplies react-markdown with the components that draw a card's text: styled tags for most
 * elements, and special ones for links, pictures, checkboxes and numbered lists. What is the same
 * for all cards is built once when the module loads, and the factory adds what depends on the
 * card, such as heading sizes and callbacks. Contexts carry what an element can't learn from its
 * own props: the task line around a checkbox, and whether a picture stands inside a link.
 */
import {
  type ComponentProps,
  createContext,
  createElement,
  type JSX,
  type MouseEvent,
  useContext,
} from 'react';
import type { Components, ExtraProps } from 'react-markdown';
import type { BoardItemId } from '../../records/card/boardItem';
import { isStoragePath } from '../../records/card/isStoragePath';
import {
  parseBoardReferenceUrl,
  parseTaskReferenceUrl,
} from '../../records/reference/referenceLinks';
import { BoardReferenceLink } from '../../references/chips/BoardReferenceLink';
import { TaskReferenceLink } from '../../references/chips/TaskReferenceLink';
import { Checkbox } from '../../ui/Checkbox';
import { sanitizeExternalUrl } from '../../utils/urlUtils';
import type { ImageItem } from '../cardProps';
import { MarkdownListItem } from './MarkdownListItem';
import { TaskLineContext } from './MarkdownSource';
import { SecureImage } from './SecureImage';

type MarkdownOptions = {
  itemId: BoardItemId;
  /** Uses larger headings, for wide cards. */
  useEnhancedTypography?: boolean;
  codeTextClass?: string;
  onShowImagePreview: (image: ImageItem) => void;
  /**
   * `text` is what stands behind the checkbox, as it was written, and `line` counts from 1. Without
   * this function no checkbox can be ticked.
   */
  onToggleTask?: (itemId: BoardItemId, text: string, checked: boolean, line: number) => void;
};

/**
 * Creates the components for the parts of a text. Call this once for each card, since React mounts
 * everything anew when its component changes.
 */
export function createMarkdownComponents({
  itemId,
  useEnhancedTypography = false,
  codeTextClass = 'text-[12px]',
  onShowImagePreview,
  onToggleTask,
}: MarkdownOptions): Components {
  return {
    ...(useEnhancedTypography ? LARGE_HEADINGS : SMALL_HEADINGS),
    ...BLOCKS,
    li: MarkdownListItem,
    p: MarkdownParagraph,
    a: MarkdownLink,
    img: ({ src, alt }) => (
      <MarkdownImage source={String(src ?? '')} alt={alt} onShow={onShowImagePreview} />
    ),
    code: styled('code', `${CODE} ${codeTextClass}`),
    // `node` is the element in the syntax tree, which must not end up as an attribute in the page.
    input: ({ node: _, ...input }) => {
      // Read before the early return, since React needs the same hooks in each render.
      const task = useContext(TaskLineContext);
      if (input.type !== 'checkbox') return <input {...input} />;
      return (
        <Checkbox
          checked={input.checked}
          disabled={!onToggleTask || !task}
          ariaLabelledBy={task?.labelId}
          className="h-lh"
          onChange={(event) => {
            event.stopPropagation();
            // The state passed on is the one from the rendered text, before this click: ticking an
            // open task passes `false`.
            if (task) onToggleTask?.(itemId, task.text, input.checked === true, task.line);
          }}
        />
      );
    },
  };
}

/** Keeps spaces and line breaks as they were written. */
export function MarkdownParagraph({ node: _, ...paragraph }: ComponentProps<'p'> & ExtraProps) {
  // The props come last, so a class among them would replace these classes instead of adding to
  // them.
  return <p className="my-1.5 whitespace-pre-wrap wrap-anywhere" {...paragraph} />;
}

function MarkdownLink({ node, href, children }: ComponentProps<'a'> & ExtraProps) {
  // References to boards and tasks are tried first, and just what is neither goes on as an
  // external address. Both chips get the link's words as plain text, so `[**Plan** B](…)` arrives
  // as `Plan B`.
  if (parseBoardReferenceUrl(href)) {
    return <BoardReferenceLink href={href ?? ''} fallbackTitle={joinText(node)} />;
  }
  const taskId = parseTaskReferenceUrl(href);
  if (taskId) {
    return (
      <TaskReferenceLink id={taskId} href={href} showDetail={false}>
        {joinText(node)}
      </TaskReferenceLink>
    );
  }
  const address = sanitizeExternalUrl(href);
  // Without a usable address the words stay readable, but nothing can be clicked.
  if (!address) return <span className="text-muted">{children}</span>;
  return (
    <a
      href={address}
      target="_blank"
      rel="noopener noreferrer"
      className="wrap-anywhere text-accent-ink underline decoration-accent-ink/40 underline-offset-3 hover:decoration-current"
    >
      <InsideLink value={true}>{children}</InsideLink>
    </a>
  );
}

/**
 * Set by `MarkdownLink` around its content and read by `MarkdownImage`, however deep the picture
 * is nested. It stays false for pictures outside a link.
 */
const InsideLink = createContext(false);

type MarkdownImageProps = {
  source: string;
  alt?: string;
  onShow: MarkdownOptions['onShowImagePreview'];
};

function MarkdownImage({ source, alt = '', onShow }: MarkdownImageProps) {
  const isLink = useContext(InsideLink);
  const looks = 'max-w-full rounded-note';
  const image = isStoragePath(source) ? (
    <SecureImage storagePath={source} alt={alt} className={looks} />
  ) : (
    <img
      // With an empty `src`, some browsers would load the page itself once more.
      src={source || undefined}
      alt={alt}
      className={looks}
      referrerPolicy="no-referrer"
      loading="lazy"
    />
  );
  // A click on a picture inside a link opens the link, not the picture.
  if (isLink || !source) return image;
  // The click must not also reach handlers around the picture, such as those of the card.
  const show = (event: MouseEvent) => {
    event.stopPropagation();
    // For a picture of the account, `content` is its storage path, not the temporary address that
    // `SecureImage` requested.
    onShow({ type: 'image', content: source, filename: alt || 'image' });
  };
  return (
    <button
      type="button"
      onClick={show}
      className="my-2 block max-w-full cursor-zoom-in rounded-note"
    >
      {image}
    </button>
  );
}

type Node = NonNullable<ExtraProps['node']>['children'][number];

/**
 * Collects the texts below a node in their order and drops the formatting. A missing node, or one
 * with neither text nor children, gives an empty string.
 */
function joinText(node: Node | undefined): string {
  if (node?.type === 'text') return node.value;
  return node && 'children' in node ? node.children.map(joinText).join('') : '';
}

/**
 * Each call returns a new component type, so calling it during a render would mount the element
 * anew each time. Classes that the renderer has set itself are kept behind the given ones.
 */
function styled<Tag extends keyof JSX.IntrinsicElements>(tag: Tag, classes: string) {
  return ({ node: _, ...props }: JSX.IntrinsicElements[Tag] & ExtraProps) =>
    createElement(tag, { ...props, className: `${classes} ${props.className ?? ''}` });
}

function createHeadings(sizes: readonly string[]): Components {
  // There are five weights for six levels: the sixth finds none and becomes medium and muted. This
  // tells `h6` from `h5`, which has the same size in both sets.
  const weights = ['font-bold', 'font-bold', 'font-bold', 'font-semibold', 'font-semibold'];
  const looks = sizes.map(
    (size, place) =>
      `mt-3 mb-1 leading-snug wrap-anywhere first:mt-0 ${size} ${weights[place] ?? 'font-medium text-muted'}`,
  );
  const [h1 = '', h2 = '', h3 = '', h4 = '', h5 = '', h6 = ''] = looks;
  return {
    h1: styled('h1', h1),
    h2: styled('h2', h2),
    h3: styled('h3', h3),
    h4: styled('h4', h4),
    h5: styled('h5', h5),
    h6: styled('h6', h6),
  };
}

const LARGE_HEADINGS = createHeadings([
  'text-[24px]',
  'text-[20px]',
  'text-[18px]',
  'text-[16px]',
  'text-[14px]',
  'text-[14px]',
]);
/**
 * From `h3` down the size stays the same, so just weight and colour still differ.
 */
const SMALL_HEADINGS = createHeadings([
  'text-[16px]',
  'text-[14px]',
  'text-[12px]',
  'text-[12px]',
  'text-[12px]',
  'text-[12px]',
]);

const CODE = 'wrap-anywhere rounded-md bg-sunken px-1 py-0.5 font-mono text-accent-ink';

/**
 * Shared by both kinds of lists. Lists nested in an item get smaller margins.
 */
const LIST = 'my-1.5 ps-5 space-y-0.5 marker:text-faint [li_&]:my-0.5';

const NumberedList = styled('ol', `${LIST} list-decimal`);

const BLOCKS: Components = {
  ul: styled('ul', `${LIST} list-disc`),
  ol: (list) => {
    // Line ends between the items are text nodes in the tree and must not be counted as items.
    const items = list.node?.children.filter((child) => child.type === 'element') ?? [];
    // An item has its own `value` where `showHiddenWords` kept the written numbers. Otherwise the
    // numbers count on from `start`: a list from 3 with three items gives 3, 4 and 5.
    const numbers = items.map(({ properties }, place) =>
      Number(properties.value ?? (list.start ?? 1) + place),
    );
    // The numbers stand before the text, where the card's edge would cut off a long one, such as a year.
    const inset = `max(20px, ${String(Math.max(...numbers)).length + 1}ch)`;
    // For items 2023 and 2024 the inset is `max(20px, 5ch)`: four digits and one more for the dot.
    // As an inline style it wins over the `ps-5` in `LIST`.
    return <NumberedList {...list} style={{ paddingInlineStart: inset }} />;
  },
  strong: styled('strong', 'font-bold'),
  em: styled('em', 'italic'),
  del: styled('del', 'text-muted line-through'),
  blockquote: styled('blockquote', 'my-2 border-s-2 border-line-strong ps-3 text-muted italic'),
  hr: styled('hr', 'my-3 border-line-strong'),
  pre: styled(
    'pre',
    'my-2 rounded-note bg-sunken p-3 leading-normal whitespace-pre-wrap wrap-anywhere *:block *:bg-transparent *:p-0 *:text-ink',
  ),
  // The fixed layout shares the card's width evenly among the columns, and long words wrap in
  // their cells instead of widening the table.
  table: ({ node: _, ...table }) => (
    <div className="my-2 overflow-hidden">
      <table className="w-full table-fixed border-collapse text-hint" {...table} />
    </div>
  ),
  thead: styled('thead', 'bg-sunken'),
  th: styled('th', 'border border-line-strong px-2 py-1 text-start font-semibold wrap-anywhere'),
  td: styled('td', 'border border-line-strong px-2 py-1 align-top wrap-anywhere'),
};
