/** What the service's pages add to the names of their music. A run of blanks is tried only once. */
const ADDED = /(?<!\s)\s*-\s*(?:网易云音乐|NetEase Music|单曲|歌单|专辑|Album|电台)\s*$/i;

/** The page of a song without a name of its own calls it so. */
const SONG = '歌曲名';

/** The name of a piece of music, out of what its page is called. */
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
