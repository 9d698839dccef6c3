/*
 * Offers a file picker for images, and a helper that reads a file into a data URL.
 */
import { ImageIcon } from 'lucide-react';
import { composerSendButtonClass } from '../../ui/ComposerInput';

/** As it is: pictures for cards are made smaller when they are captured, and these will be too. */
export function compressImage(file: File): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    // A data URL is a string, but the type of result also allows an ArrayBuffer or null.
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
}

type ImageInputButtonProps = { label: string; onAddImage: (file: File) => Promise<void> };

export function ImageInputButton({ label, onAddImage }: ImageInputButtonProps) {
  return (
    <label className={`${composerSendButtonClass} bg-transparent text-muted`} title={label}>
      <input
        type="file"
        accept="image/*"
        multiple
        aria-label={label}
        className="sr-only"
        onChange={async ({ target }) => {
          // One at a time, so that several pictures are added in their order in the list.
          for (const file of target.files ?? []) await onAddImage(file);
        }}
      />
      <ImageIcon className="size-4" />
    </label>
  );
}
