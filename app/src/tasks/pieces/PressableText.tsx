import type { ComponentProps } from 'react';

/**
 * The text beside a check box, in a row that opens when it is pressed. A browser sends a tap to the
 * nearest element that handles clicks itself. Without a handler here, this would be the check box,
 * whose enlarged target would also cover the first letter.
 */
export function PressableText({ className = '', ...props }: ComponentProps<'span'>) {
  // biome-ignore lint/a11y: the row around handles the click, and has a button for the keyboard.
  return <span onClick={() => {}} className={`relative ${className}`} {...props} />;
}
