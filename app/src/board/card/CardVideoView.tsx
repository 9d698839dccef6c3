/*
 * Shows a video link as a frame with one of three contents, with the title and link below. While
 * the video floats, the frame holds a notice; while a YouTube title is being looked up, a play
 * button; otherwise the site's player. Moving the video goes through the board: `float` reports
 * it, and the card changes when `floatingVideo` comes back with its id.
 */
import { ArrowUpRightIcon, PlayIcon } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useTouchDevice } from '../../hooks/useTouchDevice';
import type { VideoLink } from '../../records/card/linkMetadata';
import { buildVideoCoverUrl } from '../../records/media/videoLinks';
import { GLOBAL_VIDEO_PLACEHOLDER_TITLE } from '../../records/media/videoMetadata';
import { Button } from '../../ui/Button';
import { BilibiliPlayer } from '../media/BilibiliPlayer';
import { YouTubePlayer } from '../media/YouTubePlayer';
import { ExternalLink } from '../text/ExternalLink';
import type { CardViewProps } from './CardContentView';
import { filledText, getVideoCover, getVideoTitle, isCardMetadataResolving } from './cardMetadata';
import { FloatButton } from './FloatButton';
import { MarqueeText } from './MarqueeText';
import { ResolvingNote } from './ResolvingNote';

export function CardVideoView({ card, facts, video }: CardViewProps & { video: VideoLink }) {
  const { t } = useTranslation();
  const { item, mediaPlayState: isPlaying = false } = card;
  const { type, id } = video;
  const link = facts.externalLink ?? '';
  const isYouTube = type === 'youtube';
  const isTouchDevice = useTouchDevice();
  /**
   * Whether the user has pressed play while the title was being looked up. The video then starts
   * without it.
   */
  const [isWanted, setWanted] = useState(false);
  // Compares the id of the video, not of the card. The reset that follows runs during rendering,
  // which React permits for a component's own state; its condition keeps it from looping.
  const isFloating = card.floatingVideo?.id === id;
  // A video that comes back from the floating player does not start by itself.
  if (isFloating && isWanted) setWanted(false);
  // After a failed attempt to find the title, the video is shown without it.
  const isResolving =
    isYouTube &&
    !isWanted &&
    !item.metadata?.lastFetchAttemptAt &&
    isCardMetadataResolving(item, facts, t('media.netease.brand'));

  // The two values are opposites: a playing video is handed over with `shouldPlay` true and the
  // pause flag false, a resting one with false and true.
  const float = () => {
    const { content, id: itemId } = item;
    card.setFloatingVideo({ type, id, content, shouldPlay: isPlaying, itemId });
    card.setIsPausedVideo(!isPlaying);
  };
  // Both players take the same props, so the choice is made once here.
  const Player = isYouTube ? YouTubePlayer : BilibiliPlayer;
  let stage: ReactNode;
  // Floating is checked first, so a video in the floating player shows the notice even if its
  // title is still unknown.
  if (isFloating) {
    stage = (
      <Notice>
        {t('pasteBoard.item.playingInFloatSimple')}
        <Button
          look="plain"
          onClick={() => card.setFloatingVideo(null)}
          className="min-h-8 px-3 text-hint"
        >
          {t('pasteBoard.item.restore')}
        </Button>
      </Notice>
    );
  } else if (isResolving) {
    // Pressing play sets `isWanted`, which ends `isResolving`. The next render mounts the player,
    // and `autoStart` passes the press on to it.
    stage = (
      <Notice>
        <button
          type="button"
          aria-label={t('common.play')}
          onClick={() => setWanted(true)}
          className="press grid size-11 place-items-center rounded-full bg-white/15 hover:bg-white/25"
        >
          <PlayIcon className="size-5 fill-current" />
        </button>
        {GLOBAL_VIDEO_PLACEHOLDER_TITLE}
        {card.isRefreshingMetadata && (
          <span className="text-hint text-white/70">{t('pasteBoard.metadata.resolvingVideo')}</span>
        )}
      </Notice>
    );
  } else {
    // The player is mounted anew after floating, so it gets the stored progress as `initialTime`.
    // It starts by itself only if the user pressed play during the lookup, and not on touch
    // devices. A YouTube cover follows from the id alone, so it is there before any metadata;
    // other covers come from the item.
    stage = (
      <Player
        videoId={id}
        cover={isYouTube ? buildVideoCoverUrl(id) : getVideoCover(item)}
        title={filledText(item.metadata?.title)}
        initialTime={card.videoProgressTime}
        autoplay={false}
        autoStart={isWanted && !isTouchDevice}
        onProgress={(progress) => card.onVideoProgress(id, progress)}
        onPlayStateChange={(isPlaying) => card.onMediaPlayStateChange(item.id, isPlaying)}
      />
    );
  }

  // The button for floating is left out during the lookup. The line below shows the link until
  // there is a title.
  return (
    <>
      <div
        className={`relative mx-auto aspect-video w-full max-w-144 overflow-hidden rounded-note ${
          // The site's player shows nothing if it is lower than this.
          isYouTube ? 'min-h-50' : ''
        }`}
      >
        {stage}
        {!isResolving && <FloatButton onFloat={float} className="start-2" />}
      </div>
      <ExternalLink
        href={link}
        className="analytics-card-title board-video-source ph-no-capture mt-2 flex items-center gap-1.5 font-semibold text-note"
      >
        <span className="min-w-0 grow">
          <MarqueeText>{getVideoTitle(item) ?? link}</MarqueeText>
        </span>
        <ArrowUpRightIcon className="size-4 shrink-0 text-faint" />
      </ExternalLink>
      <ResolvingNote card={card} facts={facts} />
    </>
  );
}

/**
 * Fills the frame completely, so the card keeps its height when the notice and the player take
 * turns.
 */
function Notice({ children }: { children: ReactNode }) {
  return (
    <div className="flex size-full flex-col items-center justify-center gap-2 bg-slate-900 text-note text-white">
      {children}
    </div>
  );
}
