import type { Task } from './task';

/** The colours of sticky notes. A record stores one of these texts, or only its first class. */
const STICKY_COLORS = [
  'bg-blue-50 text-blue-800 dark:bg-blue-900/40 dark:text-blue-200 border border-blue-500/15',
  'bg-green-100 text-green-800 dark:bg-green-900/40 dark:text-green-200 border border-green-500/15',
  'bg-yellow-100 text-yellow-800 dark:bg-yellow-900/40 dark:text-yellow-200 border border-yellow-500/15',
  'bg-purple-100 text-purple-800 dark:bg-purple-900/40 dark:text-purple-200 border border-purple-500/15',
  'bg-rose-100 text-rose-800 dark:bg-rose-900/40 dark:text-rose-200 border border-rose-500/15',
  'bg-orange-100 text-orange-800 dark:bg-orange-900/40 dark:text-orange-200 border border-orange-500/15',
];

export function getRandomStickyStyle(
  includeRotation = false,
): Pick<Task, 'colorClass' | 'sizeClass' | 'rotation'> {
  const colorClass = STICKY_COLORS[Math.floor(Math.random() * STICKY_COLORS.length)];
  const look = { colorClass, sizeClass: 'text-base' };
  return includeRotation ? { ...look, rotation: Math.random() * 6 - 3 } : look;
}

/** The classes of a stored colour without its border, for a note that stands on a card. */
export function getTagColorClasses(
  colorClass: string | undefined,
  fallback = 'bg-slate-100 text-slate-700',
): string {
  const stored = colorClass?.trim();
  if (!stored) return fallback;
  const colors = STICKY_COLORS.find((set) => set.split(' ')[0] === stored) ?? stored;
  return colors
    .split(/\s+/)
    .filter((name) => !name.startsWith('border'))
    .join(' ');
}
