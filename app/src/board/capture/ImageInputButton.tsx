import { ImageIcon } from 'lucide-react';
import { useRef, useState } from 'react';
import { composerSendButtonClass } from '../../ui/ComposerInput';
import { isImageFile } from './capturedContent';

type ImageInputButtonProps = { label: string; onAddImage?: (file: File) => Promise<void> };

/** Chooses pictures from the device. They come one after the other, in the order of the choice. */
export function ImageInputButton({ label, onAddImage }: ImageInputButtonProps) {
  const input = useRef<HTMLInputElement>(null);
  const [isBusy, setBusy] = useState(false);
  if (!onAddImage) return null;

  const add = async (files: readonly File[]) => {
    setBusy(true);
    try {
      for (const file of files) await onAddImage(file);
    } finally {
      setBusy(false);
    }
  };

  return (
    <>
      <input
        ref={input}
        type="file"
        accept="image/*,.heic,.heif"
        multiple
        hidden
        aria-label={label}
        onChange={({ target }) => {
          const files = [...(target.files ?? [])].filter(isImageFile);
          // The same picture can then be chosen again.
          target.value = '';
          void add(files);
        }}
      />
      <button
        type="button"
        aria-label={label}
        title={label}
        disabled={isBusy}
        onClick={() => input.current?.click()}
        className={`${composerSendButtonClass} bg-transparent text-muted`}
      >
        <ImageIcon className="size-4" />
      </button>
    </>
  );
}
