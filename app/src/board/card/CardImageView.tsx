/*
 * Draws the picture of a card in a frame of limited height, which opens the large preview when
 * clicked. The picture comes either from a storage path or directly from an address, and the
 * card's content decides which. While cards are being selected, the same picture stands in a plain
 * element instead of a button. An overlay covers it while the picture is pending.
 */
import { ImageIcon } from 'lucide-react';
import type { SyntheticEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { isStoragePath } from '../../records/card/isStoragePath';
import { useLongWait } from '../text/useLongWait';
import type { CardViewProps } from './CardContentView';
import { LazyImage } from './LazyImage';

export function CardImageView({ card }: CardViewProps) {
  const { t } = useTranslation();
  const { item, isSingleColumn } = card;

  // Puts a drawn notice in place of a picture whose address cannot be loaded. The markup has to be
  // encoded, since the # of its colours would otherwise end the data address. Stored pictures do
  // not get this handler.
  const showFailure = ({ currentTarget }: SyntheticEvent<HTMLImageElement>) => {
    const text = t('pasteBoard.item.imageLoadFailed');
    currentTarget.src = `data:image/svg+xml,${encodeURIComponent(
      `<svg xmlns="http://www.w3.org/2000/svg" width="200" height="200"><rect width="200" height="200" fill="#e2e8f0"/><text x="100" y="100" fill="#94a3b8" font-family="sans-serif" font-size="14" text-anchor="middle" dominant-baseline="middle">${text}</text></svg>`,
    )}`;
  };

  const isStored = isStoragePath(item.content);
  // The overlay has the loading stage as its key, so each new stage mounts it anew and its wait
  // starts over.
  const picture = (
    <>
      <LazyImage
        {...(isStored
          ? { storagePath: item.content }
          : { src: item.content, onError: showFailure })}
        alt={item.filename}
        draggable={false}
        className="max-h-[inherit]"
        placeholderClassName="aspect-4/3 min-h-55 w-full sm:min-h-65"
      />
      {item.isImagePending && <ImagePendingOverlay key={item.imageLoadingStage} />}
    </>
  );
  // Shared by the button and the plain element, so that the picture keeps its size when selecting
  // begins. The image inherits the height limit set here.
  const frame = `relative flex w-full justify-center overflow-hidden rounded-note bg-sunken [contain-intrinsic-size:320px_240px] [content-visibility:auto] ${
    isSingleColumn ? 'max-h-[85vh]' : 'max-h-[600px]'
  }`;

  return (
    <>
      {card.isSelectMode ? (
        // Not a button while cards are selected, so that a click on the picture selects the card.
        <div className={frame}>{picture}</div>
      ) : (
        <button
          type="button"
          aria-label={`${t('pasteBoard.item.viewFullSize')}${item.filename ? `: ${item.filename}` : ''}`}
          onClick={(event) => {
            // Keeps the click from also reaching handlers of the elements around the picture.
            event.stopPropagation();
            card.onShowImagePreview(item);
          }}
          className={`cursor-zoom-in touch-manipulation ${frame}`}
        >
          {picture}
        </button>
      )}
      {item.filename && item.filenameModified && (
        <p className="ph-no-capture mt-2 truncate font-medium text-note">{item.filename}</p>
      )}
    </>
  );
}

/** Covers a picture that is still being added to the board, but only if that takes long. */
function ImagePendingOverlay() {
  // Built of spans, as it can stand inside the button, and it lets clicks through to the picture
  // below.
  if (!useLongWait()) return null;
  return (
    <span
      role="status"
      data-image-pending
      className="pointer-events-none absolute inset-0 grid place-items-center bg-slate-950/28 backdrop-blur-[2px]"
    >
      <span className="absolute inset-0 bg-linear-to-r from-transparent via-white/15 to-transparent bg-size-[50%_100%] bg-no-repeat motion-safe:animate-[progress-sweep_2.4s_linear_infinite] motion-reduce:hidden" />
      <span className="relative grid size-16 place-items-center rounded-note bg-slate-950/70 text-white">
        <span className="absolute size-12 rounded-full border-2 border-white/20 border-t-white motion-safe:animate-spin" />
        <ImageIcon className="size-5" />
      </span>
    </span>
  );
}
