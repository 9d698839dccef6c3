import type { ComponentProps, ElementType } from 'react';

type ScrollAreaProps = ComponentProps<'div'> & {
  as?: ElementType;
  /** In a `managed` area the module's own gestures decide when it scrolls. */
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
