/*
 * Renders the still markup of a dice card and attaches no handler. The result block starts hidden
 * and empty, so a script has to find the parts by their ids and fill them.
 */
import { DicesIcon } from 'lucide-react';
import { Text } from '../../texts';

export function ActivityDice({ k }: { k: string }) {
  return (
    <div id="dice-card" className="dice" aria-live="polite">
      <DicesIcon id="dice-icon" />
      <div className="dice-words">
        <Text as="h4" id="dice-title" k={`${k}.question`} />
        <div id="dice-result" className="hidden">
          <strong id="result-text" />
          <p id="result-sub" />
        </div>
      </div>
      <button type="button" id="roll-btn" className="button">
        <Text k={`${k}.button`} />
      </button>
      <Text as="p" id="dice-hint" className="muted" k={`${k}.hint`} />
    </div>
  );
}
