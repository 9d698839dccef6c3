import type { ComponentProps, ElementType } from 'react';

type ScrollAreaProps = ComponentProps<'section'> & {
  as?: ElementType;
  /** `managed` marks the area of a module that does its own scrolling. */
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
