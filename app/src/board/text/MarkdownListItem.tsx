import {
  Children,
  type ComponentProps,
  isValidElement,
  type ReactElement,
  type ReactNode,
  useContext,
  useId,
} from 'react';
import type { ExtraProps } from 'react-markdown';
import { MarkdownSource, TaskLineContext } from './MarkdownSource';

/** An item of a list. A checkbox stands beside the item's text, and nested lists below both. */
export function MarkdownListItem({
  node,
  className = '',
  value,
  children,
}: ComponentProps<'li'> & ExtraProps) {
  const source = useContext(MarkdownSource);
  const labelId = useId();
  const { line = 1, offset = 0 } = node?.position?.start ?? {};
  const place = line + source.linesBefore;

  const parts = Children.toArray(children).flatMap(unwrapBox);
  const box = parts.find((part) => isElement(part, 'input'));
  if (!box) {
    return (
      <li value={value} data-task-line={place} className={`wrap-anywhere [&>p]:my-0 ${className}`}>
        {children}
      </li>
    );
  }
  const isList = (part: ReactNode) => isElement(part, 'ul', 'ol');
  // The line as it was written, since the rendered text lacks the marks of bold words and links.
  const text = source.text.slice(offset).match(/^\S+\s+\[.\]([^\r\n]*)/)?.[1] ?? '';
  return (
    <li data-task-line={place} className={`-ms-5 list-none ${className}`}>
      <div className="flex items-start gap-1">
        <TaskLineContext value={{ text: text.trim(), line: place, labelId }}>{box}</TaskLineContext>
        <div id={labelId} className="min-w-0 flex-1 wrap-anywhere coarse:py-2.5 [&>p]:my-0">
          {parts.filter((part) => part !== box && !isList(part))}
        </div>
      </div>
      <div className="ps-6">{parts.filter(isList)}</div>
    </li>
  );
}

/** In a list with empty lines between the items, the checkbox is part of the item's first paragraph. */
function unwrapBox(part: ReactNode): ReactNode[] {
  if (!isElement(part, 'p')) return [part];
  const inner = Children.toArray(part.props.children);
  return inner.some((child) => isElement(child, 'input')) ? inner : [part];
}

function isElement(
  part: ReactNode,
  ...names: string[]
): part is ReactElement<ExtraProps & { children?: ReactNode }> {
  if (!isValidElement<ExtraProps>(part)) return false;
  return names.includes(part.props.node?.tagName ?? '');
}
