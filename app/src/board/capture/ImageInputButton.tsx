import { ImageIcon } from 'lucide-react';
import { useRef, useState } from 'react';
import { composerSendButtonClass } from '../../ui/ComposerInput';
import { isImageFile } from './capturedContent';
import { type AddImage, addImages } from './pendingImages';

type ImageInputButtonProps = { label: string; onAddImage?: AddImage };

/** Lets the user choose pictures from the device, and adds them one after the other in that order. */
export function ImageInputButton({ label, onAddImage }: ImageInputButtonProps) {
  const input = useRef<HTMLInputElement>(null);
  const [isBusy, setBusy] = useState(false);
  if (!onAddImage) return null;

  const add = async (files: readonly File[]) => {
    setBusy(true);
    try {
      await addImages(files, onAddImage);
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
          // Otherwise choosing the same picture again would cause no event.
          target.value = '';
          void add(files);
        }}
      />
      <button
        type="button"
        aria-label={label}
        title={label}
        disabled={isBusy}
        onClick={(event) => {
          // The user goes on writing there, and this button would lose the focus while it is disabled.
          event.currentTarget.form?.querySelector<HTMLElement>('[data-board-mention]')?.focus();
          input.current?.click();
        }}
        className={`${composerSendButtonClass} bg-transparent text-muted`}
      >
        <ImageIcon className="size-4" />
      </button>
    </>
  );
}
