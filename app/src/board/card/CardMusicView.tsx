/*
 * Shows a piece of music in its card, or a notice in its place while the floating player has it.
 * The card does not keep track of this itself: `float` hands the piece to the board, and the
 * notice appears once `floatingMusic` comes back with the same id. Restoring sets it to null, and
 * the player is mounted again.
 */
import { MusicIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { useTouchDevice } from '../../hooks/useTouchDevice';
import { buildMusicPageUrl, type MusicPiece } from '../../records/media/musicLinks';
import { Button } from '../../ui/Button';
import type { BoardCardProps } from '../cardProps';
import { NetEasePlayer } from '../media/NetEasePlayer';
import { ExternalLink } from '../text/ExternalLink';
import { filledText } from './cardMetadata';
import { FloatButton } from './FloatButton';

type CardMusicViewProps = { card: BoardCardProps; piece: MusicPiece };

export function CardMusicView({ card, piece }: CardMusicViewProps) {
  const { t } = useTranslation();
  const isTouchDevice = useTouchDevice();
  const { item, floatingMusic, mediaPlayState: isPlaying = false } = card;
  const { id, type } = piece;
  // Goes to the floating player and to the one in the card alike, so both show the same cover,
  // title and artist.
  const known = {
    cover: filledText(item.metadata?.icon),
    title: filledText(item.metadata?.title),
    artist: filledText(item.metadata?.artist),
  };
  const page = buildMusicPageUrl(piece);
  // These types get the tall notice. It has to match the height of the player it replaces, or the
  // cards below would jump: type 0 leads to 520 pixels, type 2 to 86.
  const isList = type === 0 || type === 1 || type === 3;

  // `autoplay` carries the current state over, so music that is playing goes on and silent music
  // stays silent.
  const float = () => {
    card.setFloatingMusic({
      provider: 'netease',
      itemId: item.id,
      id,
      type,
      ...known,
      autoplay: isPlaying,
    });
    card.setIsPausedVideo(false);
  };

  // The comparison goes by the id of the piece and not by `itemId`, so another card with the same
  // piece shows the notice too. `String` is needed because `id` is a string and `===` does not
  // convert.
  return (
    <>
      {floatingMusic?.provider === 'netease' && String(floatingMusic.id) === id ? (
        <div
          className={`flex flex-wrap items-center justify-center gap-3 rounded-note border border-line bg-sunken p-3 text-muted text-note ${isList ? 'h-130 flex-col' : 'h-21.5'}`}
        >
          <MusicIcon className="size-4" />
          {t('pasteBoard.item.playingInFloat')}
          <Button
            look="plain"
            onClick={() => card.setFloatingMusic(null)}
            className="min-h-8 px-3 text-hint"
          >
            {t('pasteBoard.item.restore')}
          </Button>
        </div>
      ) : (
        <div className="relative">
          <NetEasePlayer
            id={id}
            type={type}
            {...known}
            autoStart={false}
            onPlayStateChange={(isPlaying) => card.onMediaPlayStateChange(item.id, isPlaying)}
          >
            {/* In the right corner, since the cover in the left one starts the music. */}
            {!isTouchDevice && <FloatButton onFloat={float} className="end-2" />}
          </NetEasePlayer>
        </div>
      )}
      <ExternalLink
        href={page}
        className="quiet ms-auto mt-1 block w-fit text-hint text-muted hover:text-ink"
      >
        {t('pasteBoard.item.openOnNetEase')}
      </ExternalLink>
    </>
  );
}
