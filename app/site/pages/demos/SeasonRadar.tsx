/*
 * Renders a month with a dial for the place in the cycle, and tabbed advice for each season. Both
 * components take their seasons from `SEASONS`, whose order is also the order of the tabs, panels,
 * icons and arcs. Both start in winter, the calendar on day 1, and neither attaches a handler: ids
 * and data attributes mark the parts that may change.
 */
import { CloudRainIcon, SproutIcon, SunIcon, WindIcon } from 'lucide-react';
import { getAngle, SEASONS, type Season } from '../../demos/seasons';
import { keysOf, Text } from '../../texts';

/**
 * Needs an icon for each season in `SEASONS`, since the dial looks them up by name.
 */
const ICONS = { winter: CloudRainIcon, spring: SproutIcon, summer: SunIcon, autumn: WindIcon };
const NAMES = Object.keys(SEASONS) as Season[];
const DAYS = 31;
/**
 * Five full weeks. The cells after day 31 are fillers that count from 1 again: cell 32 shows 1 and
 * cell 35 shows 4.
 */
const CELLS = 35;

/** A calendar month. A press on a day shows its place in the cycle. */
export function SeasonRadar({ k }: { k: string }) {
  // A `pathLength` of 360 lets the dashes of the ring be measured in degrees. Each arc is 4
  // degrees shorter than its season and begins 2 degrees late, which leaves a gap at both ends: a
  // season from 0 to 90 is drawn from 2 to 88. The space of 360 after the dash keeps it from
  // repeating. The pressed day, marker, icon and words must all agree on day 1.
  return (
    <div className="radar">
      <div id="calendar-grid">
        {Array.from({ length: CELLS }, (_, index) => index + 1).map((day) =>
          day <= DAYS ? (
            <button
              type="button"
              key={day}
              data-day={day}
              aria-pressed={day === 1}
              className={day === 1 ? 'season-winter' : ''}
            >
              {day}
            </button>
          ) : (
            <span key={day} aria-hidden="true">
              {day - DAYS}
            </span>
          ),
        )}
      </div>
      <div className="radar-dial">
        <svg id="radar-ring" viewBox="0 0 200 200" aria-hidden="true">
          {NAMES.map((season) => (
            <circle
              key={season}
              cx="100"
              cy="100"
              r="88"
              pathLength={360}
              stroke={SEASONS[season].color}
              strokeDasharray={`${SEASONS[season].width - 4} 360`}
              strokeDashoffset={-SEASONS[season].start - 2}
            />
          ))}
        </svg>
        <div id="radar-marker" style={{ rotate: `${getAngle(1)}deg` }} />
        <div className="radar-words" aria-live="polite">
          <span id="radar-icon">
            {NAMES.map((season) => {
              // JSX needs a capitalized variable here, as it takes a lowercase name for an HTML
              // tag.
              const Icon = ICONS[season];
              // All icons are in the page from the start, so showing another one only takes moving
              // the `hidden` class.
              return (
                <Icon
                  key={season}
                  data-season={season}
                  className={season === 'winter' ? '' : 'hidden'}
                />
              );
            })}
          </span>
          <Text as="strong" id="radar-title" className="season-winter" k={`${k}.winter.name`} />
          <Text as="p" id="radar-desc" k={`${k}.winter.desc`} />
          <small id="radar-day">Day 1</small>
        </div>
      </div>
    </div>
  );
}

/** Advice for each part of the cycle, behind tabs. */
export function SeasonAdvice({ k }: { k: string }) {
  // The ids `tab-` and `content-` plus the season tie a tab to its panel. The advice list is as
  // long as the dictionary makes it.
  return (
    <>
      <div className="tabs">
        {NAMES.map((season) => (
          <Text
            as="button"
            type="button"
            key={season}
            id={`tab-${season}`}
            className={`season-${season} ${season === 'winter' ? 'is-active' : ''}`}
            aria-pressed={season === 'winter'}
            k={`${k}.tabs.${season}`}
          />
        ))}
      </div>
      <div className="panels">
        {NAMES.map((season) => (
          <div
            key={season}
            id={`content-${season}`}
            className={`panel season-${season} ${season === 'winter' ? 'is-shown' : ''}`}
          >
            <Text as="h3" k={`${k}.${season}.title`} />
            <p className="muted">
              <Text k={`${k}.${season}.phase`} /> · <Text k={`${k}.${season}.days`} />
            </p>
            <Text as="p" k={`${k}.${season}.desc`} />
            <ul className="points">
              {keysOf(`${k}.${season}.advice`).map((name) => (
                <Text as="li" key={name} k={`${k}.${season}.advice.${name}`} />
              ))}
            </ul>
          </div>
        ))}
      </div>
    </>
  );
}
