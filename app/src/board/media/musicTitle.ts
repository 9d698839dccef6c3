import { MUSIC_LABEL } from '../../records/media/mediaHosts';

/**
 * An ending that the music service adds to its pages' titles. The lookbehind keeps the search fast in a
 * long run of blanks.
 */
const ADDED = new RegExp(`(?<!\\s)\\s*-\\s*${MUSIC_LABEL}\\s*$`, 'i');

/** The service writes this word before the names of songs. */
const SONG = '歌曲名';

/** Takes the name of a piece of music out of the title of its page. */
export function getMusicTitle(pageTitle: string, artist?: string): string {
  const title = pageTitle.replace(ADDED, '').replace(ADDED, '').trim();
  const [, name] = title.match(/^歌曲名\s*《([^》]+)》/) ?? [];
  if (name) return name;
  const ending = ` - ${artist}`;
  return artist && title.endsWith(ending) ? title.slice(0, -ending.length) : title;
}

export function getMusicArtist(artist = ''): string {
  return artist.includes(SONG) ? '' : artist;
}
