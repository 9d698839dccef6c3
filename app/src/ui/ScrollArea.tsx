import type { ComponentProps, ElementType } from 'react';

type ScrollAreaProps = ComponentProps<'section'> & {
  as?: ElementType;
  /** A module that scrolls in its own way marks its area as `managed`. */
  axis?: 'vertical' | 'managed';
};

export function ScrollArea({
  as: Element = 'div',
  axis = 'vertical',
  className = '',
  ...props
}: ScrollAreaProps) {
  return (
    <Element
      data-scroll-axis={axis}
      className={`shared-scroll-area custom-scrollbar ${className}`}
      {...props}
    />
  );
}
