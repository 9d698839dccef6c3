import { type ComponentType, memo, type ReactNode, useLayoutEffect, useState } from 'react';
import { markReload, removeReloadMark } from '../storage/reloadMarks';
import { ComponentSkeleton } from '../ui/ComponentSkeleton';
import { afterFirstScreen } from './afterFirstScreen';
import { withTextsAndStyles } from './i18n';
import { importWhenOnline, isLoadFailure } from './importWhenOnline';

/**
 * A component that loads when it is first shown. After an update, the files of the old page are
 * gone. Reloading the page once loads the new ones.
 */
export function lazyWithRetry<Props extends object>(
  importer: () => Promise<{ default: ComponentType<Props> }>,
  name: string,
  Placeholder: ReactNode | ((props: Props) => ReactNode) = <ComponentSkeleton />,
  /** `first`: part of the first screen, which has its texts already. `late`: loads after that screen. */
  order?: 'first' | 'late',
) {
  let loading: ReturnType<typeof importer> | undefined;
  let loaded: Awaited<typeof loading>;

  // React's own `lazy` shows a placeholder for at least 300 ms, even if the component loads sooner.
  const Screen = (props: Props) => {
    const [screen, show] = useState(loaded);
    useLayoutEffect(() => {
      if (screen) return;
      loading ??= load();
      loading.then(show, (error) => {
        // An error thrown during rendering reaches the boundary around the component.
        show(() => {
          throw error;
        });
      });
    }, [screen]);
    if (screen) return <screen.default {...props} />;
    return typeof Placeholder === 'function' ? <Placeholder {...props} /> : Placeholder;
  };

  return Object.assign(memo(Screen), {
    /** Loads the component in advance. After a failure, it is loaded when it is shown. */
    async preload() {
      loaded = await importScreen().catch(() => undefined);
    },
  });

  async function importScreen() {
    if (order === 'first') return importer();
    if (order === 'late') await afterFirstScreen();
    return withTextsAndStyles(importer());
  }

  async function load() {
    try {
      // Waits for a connection, since a reload without one would lose the page that still works.
      loaded = await importWhenOnline(importScreen);
      removeReloadMark(name);
      return loaded;
    } catch (error) {
      if (!isLoadFailure(error) || !markReload(name)) {
        loading = undefined;
        throw error;
      }
      location.reload();
      // Never resolves, as the page is about to be replaced.
      return new Promise<never>(() => {});
    }
  }
}
