import { ImageIcon } from 'lucide-react';
import { useLongWait } from './useLongWait';

/**
 * Fills the place of a picture that takes long to load. For a quick one nothing is shown, since that
 * would flicker.
 */
export function ImageSkeleton({ className = 'min-h-55 sm:min-h-65' }: { className?: string }) {
  if (!useLongWait()) return null;
  return (
    <span
      aria-hidden="true"
      data-image-skeleton
      className={`relative grid w-full place-items-center overflow-hidden rounded-inner bg-linear-to-br from-accent-soft via-sunken to-clay-soft ${className}`}
    >
      <span className="absolute inset-0 bg-linear-to-r from-transparent via-surface/60 to-transparent bg-size-[50%_100%] bg-no-repeat motion-safe:animate-[progress-sweep_1.6s_linear_infinite] motion-reduce:hidden" />
      <span className="grid size-10 place-items-center rounded-full bg-surface/70 text-faint motion-safe:animate-pulse">
        <ImageIcon className="size-4" />
      </span>
    </span>
  );
}
