import type { ComponentProps } from 'react';

/**
 * The text beside a check box, in a row that opens when it is pressed. Browsers lead a finger to the
 * nearest element that answers a press itself, which would be the check box, and its enlarged target
 * would lie over the first letter.
 */
export function PressableText({ className = '', ...props }: ComponentProps<'span'>) {
  // biome-ignore lint/a11y: the row does what a press means, and has a button for the keyboard.
  return <span onClick={() => {}} className={`relative ${className}`} {...props} />;
}
