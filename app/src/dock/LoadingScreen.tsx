import { launchIconDataUrl } from '../content/brand/launchIcon';

type LoadingScreenProps = { label: string };

/** Shown while a module loads. It appears with a delay, so that a quick module does not flicker. */
export function LoadingScreen({ label }: LoadingScreenProps) {
  return (
    <div role="status" aria-label={label} className="module-launch-screen">
      {['launch-screen__wordmark', 'launch-screen__sweep'].map((part) => (
        <div key={part} aria-hidden="true" className={part}>
          <span>T</span>
          <img className="launch-screen__icon" src={launchIconDataUrl} alt="" />
          <span>VRIN</span>
        </div>
      ))}
    </div>
  );
}
