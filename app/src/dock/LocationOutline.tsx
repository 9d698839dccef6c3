import { useLayoutEffect, useRef, useState } from 'react';

type LocationOutlineProps = {
  className: string;
  pathBuilder: (width: number, height: number) => string;
};

/** A light that runs around its container for a moment, to show the user where the dock is. */
export function LocationOutline({ className, pathBuilder }: LocationOutlineProps) {
  const svg = useRef<SVGSVGElement>(null);
  const [size, setSize] = useState({ width: 0, height: 0 });
  useLayoutEffect(() => {
    const element = svg.current;
    if (!element) return;
    // `clientWidth` ignores transforms, unlike `getBoundingClientRect`.
    const measure = () => setSize({ width: element.clientWidth, height: element.clientHeight });
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, []);

  const path = pathBuilder(size.width, size.height);
  return (
    <svg ref={svg} aria-hidden="true" className={`location-outline ${className}`}>
      <path className="island-location-trail" pathLength={1} d={path} />
      <path className="island-location-core" pathLength={1} d={path} />
    </svg>
  );
}
