/*
 * Deals a new card at once if no tile is lit, and otherwise asks in a popover first. Both answers
 * close the popover through `finish`, and the one that confirms deals before that.
 */
import { RefreshCwIcon } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '../../../ui/Button';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { Popover } from '../../../ui/Popover';

type NewCardButtonProps = {
  /** Some tiles are lit. A new card would discard that, so the button asks first. */
  hasProgress: boolean;
  disabled: boolean;
  onDeal: () => void;
};

export function NewCardButton({ hasProgress, disabled, onDeal }: NewCardButtonProps) {
  const { t } = useTranslation();
  const [isAsking, ask] = useState(false);
  const button = useRef<HTMLButtonElement>(null);
  // The pressed answer disappears with the popover, so the focus returns to the button that opened
  // it. When the popover closes itself, just the flag is reset and the focus is not moved from
  // here.
  const finish = () => {
    ask(false);
    button.current?.focus();
  };

  return (
    <>
      <ModuleHeaderButton
        ref={button}
        title={t('energyBingo.replace')}
        disabled={disabled}
        aria-expanded={isAsking}
        onClick={() => (hasProgress ? ask(!isAsking) : onDeal())}
      >
        <RefreshCwIcon aria-hidden />
      </ModuleHeaderButton>
      {isAsking && button.current && (
        <Popover
          label={t('energyBingo.replace')}
          trigger={button.current}
          onClose={() => ask(false)}
          className="w-80 p-4"
        >
          <NewCardQuestion
            onKeep={finish}
            onDeal={() => {
              onDeal();
              finish();
            }}
          />
        </Popover>
      )}
    </>
  );
}

/**
 * A component of its own, so that its effect runs each time the question opens.
 */
function NewCardQuestion({ onKeep, onDeal }: { onKeep: () => void; onDeal: () => void }) {
  const { t } = useTranslation();
  const keep = useRef<HTMLButtonElement>(null);
  // The focus starts on the button that keeps the card, so pressing Enter straight away discards
  // nothing.
  useEffect(() => keep.current?.focus(), []);
  return (
    <>
      <p className="text-balance">{t('energyBingo.confirm')}</p>
      <div className="mt-3 flex flex-wrap gap-2">
        <Button ref={keep} look="plain" onClick={onKeep}>
          {t('energyBingo.keep')}
        </Button>
        <Button onClick={onDeal}>{t('energyBingo.replace')}</Button>
      </div>
    </>
  );
}
