import type { ComponentProps } from 'react';
import { LocationOutline } from './LocationOutline';
import { islandOpenOutlinePath } from './outlinePaths';

type IslandShapeProps = ComponentProps<'div'> & {
  /** Gives the element the outline of the island, which hangs from the top of the screen. */
  attached?: boolean;
  'data-locating'?: boolean;
};

export function IslandShape({ attached, className = '', children, ...props }: IslandShapeProps) {
  return (
    <div className={`${attached ? 'island-attached ' : ''}${className}`} {...props}>
      {children}
      {attached && props['data-locating'] && (
        <LocationOutline className="island-location-outline" pathBuilder={islandOpenOutlinePath} />
      )}
    </div>
  );
}
