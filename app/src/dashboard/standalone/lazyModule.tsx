import type { ComponentType } from 'react';
import { useTranslation } from 'react-i18next';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import { StandaloneReadySignal } from './StandaloneReadySignal';

/** Loads a module for a page. `onReady` is called when the module itself is rendered. */
export function lazyModule<Props extends object>(
  importer: () => Promise<{ default: ComponentType<Props> }>,
  name: string,
) {
  const load = async () => {
    const { default: Module } = await importer();
    return {
      default: ({ onReady, ...props }: Props & { onReady?: () => void }) => (
        <StandaloneReadySignal onReady={onReady}>
          <Module {...(props as Props)} />
        </StandaloneReadySignal>
      ),
    };
  };
  return lazyWithRetry(load, name, <Loading />);
}

/** Only for screen readers, since the static launch screen still covers the page. */
function Loading() {
  const { t } = useTranslation();
  return (
    <p role="status" data-loading className="grid h-full place-items-center text-muted">
      {t('common.loading')}
    </p>
  );
}
