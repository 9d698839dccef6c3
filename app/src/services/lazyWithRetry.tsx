import { type ComponentType, memo, type ReactNode, useLayoutEffect, useState } from 'react';
import { markReload, removeReloadMark } from '../storage/reloadMarks';
import { ComponentSkeleton } from '../ui/ComponentSkeleton';
import { afterFirstScreen } from './afterFirstScreen';
import { withTextsAndStyles } from './i18n';
import { importWhenOnline, isLoadFailure } from './importWhenOnline';

/**
 * A screen that loads when it is first shown. After an update the old page asks for files that are
 * gone: reloading it once brings the new ones.
 */
export function lazyWithRetry<Props extends object>(
  importer: () => Promise<{ default: ComponentType<Props> }>,
  name: string,
  Placeholder: ReactNode | ((props: Props) => ReactNode) = <ComponentSkeleton />,
  /** What the first screen consists of has its texts already. What is late keeps out of its way. */
  order?: 'first' | 'late',
) {
  let loading: ReturnType<typeof importer> | undefined;
  let loaded: Awaited<typeof loading>;

  // React's own `lazy` keeps a placeholder for 300 ms at least, however soon the screen is there.
  const Screen = (props: Props) => {
    const [screen, show] = useState(loaded);
    useLayoutEffect(() => {
      if (screen) return;
      loading ??= load();
      loading.then(show, (error) => {
        // Thrown while React renders, it reaches the boundary around the screen.
        show(() => {
          throw error;
        });
      });
    }, [screen]);
    if (screen) return <screen.default {...props} />;
    return typeof Placeholder === 'function' ? <Placeholder {...props} /> : Placeholder;
  };

  return Object.assign(memo(Screen), {
    /** The first showing then needs no placeholder. Should this fail, that one tries again. */
    async preload() {
      loaded = await importScreen().catch(() => undefined);
    },
  });

  async function importScreen() {
    if (order === 'first') return importer();
    if (order === 'late') await afterFirstScreen;
    return withTextsAndStyles(importer());
  }

  async function load() {
    try {
      // Offline, a reload would take away what still works.
      loaded = await importWhenOnline(importScreen);
      removeReloadMark(name);
      return loaded;
    } catch (error) {
      if (!isLoadFailure(error) || !markReload(name)) {
        loading = undefined;
        throw error;
      }
      location.reload();
      // The reload replaces the page, so nothing is shown meanwhile.
      return new Promise<never>(() => {});
    }
  }
}
