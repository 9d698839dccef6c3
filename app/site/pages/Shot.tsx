import { SHOT_LANGUAGES, SHOT_THEMES, SHOTS, type ShotName } from '../shots';
import { Text } from '../texts';

type ShotProps = { name: ShotName; alt: string; className?: string };

/** A picture of the application in each theme and language. The browser loads only the one it shows. */
export function Shot({ name, alt, className = '' }: ShotProps) {
  const { width, height } = SHOTS[name];
  return (
    <div className={`shot ${className}`}>
      {SHOT_THEMES.flatMap((theme) =>
        SHOT_LANGUAGES.map((language) => (
          <Text
            key={theme + language}
            as="img"
            className={`shot-${theme} shot-${language}`}
            src={`/site/pictures/${name}-${theme}-${language}.webp`}
            loading="lazy"
            width={width}
            height={height}
            attr="alt"
            k={alt}
          />
        )),
      )}
    </div>
  );
}
