/*
 * Renders a tab and a panel for each breathing pattern in `CUES`, with `box` selected at first.
 * The pattern's name links a tab to its panel, as in `tab-box` and `content-box`, and no handler
 * is attached here. The cues on the orb come from one fixed part of the dictionary, the other
 * texts from below `k`.
 */
import { keysOf, Text } from '../../texts';

/** The words on the orb during one breath, by pattern. */
const CUES: Record<string, string[]> = {
  box: ['sec4'],
  '478': ['sec4', 'sec7', 'sec8'],
  sigh: ['fill_lungs', 'inhale_max', 'slow_empty'],
  coherent: ['sec5_5'],
};

/**
 * `Object.keys` lists a key like `478` before the others, so its tab and panel come first,
 * wherever it stands in `CUES`. A cue is also its React key, so a pattern must not name one twice.
 */
export function BreathPatterns({ k }: { k: string }) {
  return (
    <>
      <div className="tabs">
        {Object.keys(CUES).map((mode) => (
          <Text
            as="button"
            type="button"
            key={mode}
            id={`tab-${mode}`}
            className={`${mode === 'box' ? 'is-active' : ''} breath-${mode}`}
            aria-pressed={mode === 'box'}
            k={`${k}.tabs.${mode}`}
          />
        ))}
      </div>
      <div className="panels">
        {Object.entries(CUES).map(([mode, cues]) => (
          <div
            key={mode}
            id={`content-${mode}`}
            className={`panel breath breath-${mode} ${mode === 'box' ? 'is-shown' : ''}`}
          >
            <div className="orb" aria-hidden="true">
              {cues.map((cue) => (
                <Text key={cue} k={`breath_orb_page.hints.${cue}`} />
              ))}
            </div>
            <div>
              {keysOf(`${k}.${mode}`).map((name) => (
                <Text
                  as={name === 'title' ? 'h3' : 'p'}
                  key={name}
                  className={name === 'scenario' ? 'eyebrow' : name}
                  k={`${k}.${mode}.${name}`}
                />
              ))}
            </div>
          </div>
        ))}
      </div>
    </>
  );
}
