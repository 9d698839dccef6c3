/*
 * Turns links to shows, episodes, tracks and playlists into the address and height of an embedded
 * player. The link is parsed once, its exact host selects the reader, and a path that this reader
 * doesn't match gives null.
 */
import {
  PODCAST_EMBED_ORIGIN,
  PODCAST_HOST,
  parseWebUrl,
  SPOTIFY_HOST,
  SPOTIFY_ORIGIN,
} from './mediaHosts';

export type AudioEmbed = {
  provider: 'Spotify' | 'Apple Podcasts';
  /** Set only for the streaming service. */
  type?: 'episode' | 'show' | 'track' | 'playlist';
  url: string;
  /** The height of the player in pixels. */
  height: number;
};

export function getAudioEmbed(link: unknown): AudioEmbed | null {
  const url = parseWebUrl(link);
  if (url?.hostname === SPOTIFY_HOST) return getSpotifyEmbed(url);
  return url?.hostname === PODCAST_HOST ? getPodcastEmbed(url) : null;
}

function getSpotifyEmbed({ pathname }: URL): AudioEmbed | null {
  // Without a match, `type` is undefined. The optional language prefix, as in
  // `/intl-de/track/4uLU6hMC`, is matched but not kept.
  const [, type, id] =
    pathname.match(/^(?:\/intl-[a-z]{2})?\/(episode|show|track|playlist)\/([a-zA-Z\d]+)\/?$/) ?? [];
  if (!type) return null;
  return {
    provider: 'Spotify',
    type: type as AudioEmbed['type'],
    url: `${SPOTIFY_ORIGIN}/embed/${type}/${id}`,
    height: type === 'track' || type === 'playlist' ? 86 : 232,
  };
}

function getPodcastEmbed({ pathname, searchParams }: URL): AudioEmbed | null {
  const episode = searchParams.get('i');
  if (!/^\/[a-z]{2}\/podcast\/(?:[^/]+\/)?id\d+\/?$/i.test(pathname)) return null;
  // Without `i`, the link stands for the whole show. An empty or non-numeric `i` refuses the link.
  if (episode !== null && !/^\d+$/.test(episode)) return null;
  return {
    provider: 'Apple Podcasts',
    url: PODCAST_EMBED_ORIGIN + pathname.replace(/\/$/, '') + (episode ? `?i=${episode}` : ''),
    height: 175,
  };
}
