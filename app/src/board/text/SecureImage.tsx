/*
 * Turns a storage path into a temporary address and shows the picture, a placeholder or an error
 * note. The state holds just the last answer, with the path and circumstances it was requested
 * for. Each render derives from these whether the answer still counts and whether a request is
 * due, and storing a matching answer ends the asking. Failures travel as part of the answer, not
 * as exceptions.
 */
import { ImageOffIcon } from 'lucide-react';
import {
  type ComponentProps,
  type SyntheticEvent,
  useContext,
  useEffect,
  useEffectEvent,
  useState,
} from 'react';
import { useTranslation } from 'react-i18next';
import { usePageHidden } from '../../hooks/usePageHidden';
import { importWhenOnline } from '../../services/importWhenOnline';
import { useOnlineStatus } from '../../services/useOnlineStatus';
import { AuthContext } from '../../sync/account/useAuth';
import { ImageSkeleton } from './ImageSkeleton';

type SecureImageProps = Omit<ComponentProps<'img'>, 'src' | 'onError'> & {
  storagePath: string;
  onError?: (problem: unknown | SyntheticEvent<HTMLImageElement>) => void;
  showLoading?: boolean;
};

type Answer = { path: string; address?: string; error?: unknown };
type Asked = Answer & { circumstances: string };

/**
 * Shows a picture of the user's account. Its address is valid only for a while, so it is requested each
 * time.
 */
export function SecureImage({
  storagePath,
  alt = 'Secure Image',
  onError,
  showLoading = true,
  ...image
}: SecureImageProps) {
  const { t } = useTranslation();
  const isHidden = usePageHidden();
  const userId = useContext(AuthContext)?.user?.id;
  const isOnline = useOnlineStatus();
  const [last, setLast] = useState<Asked>();
  // After a sign-in, or when the connection is back, a failed picture is requested again.
  const circumstances = `${userId} ${isOnline}`;
  // A failure stored under `undefined true` is outdated once the circumstances read `u1 true`. An
  // address that was found is kept through such changes.
  const isOutdated = last?.error && last.circumstances !== circumstances;
  const answer = last?.path === storagePath && !isOutdated ? last : undefined;
  const isAsking = Boolean(storagePath) && !answer;

  // As an effect event it calls the latest `onError`, and a new function from the parent starts no
  // new request.
  const report = useEffectEvent((error: unknown) => {
    console.warn('Failed to load secure image:', error);
    onError?.(error);
  });

  useEffect(() => {
    // The address is valid only for a while, so a hidden page requests none.
    if (!isAsking || isHidden) return;
    // An answer that arrives after the path or circumstances changed, or after unmounting, must
    // not replace the newer state.
    let isGone = false;
    askForAddress(storagePath).then((found) => {
      if (isGone) return;
      setLast({ ...found, circumstances });
      if (found.error) report(found.error);
    });
    return () => {
      isGone = true;
    };
  }, [storagePath, isAsking, isHidden, circumstances]);

  if (answer?.error) {
    return (
      <span className="flex items-center justify-center gap-2 rounded-inner bg-sunken p-4 text-hint text-muted">
        <ImageOffIcon className="size-4" />
        {t('pasteBoard.item.imageError')}
      </span>
    );
  }
  // An empty path is never requested and shows nothing.
  if (!answer) return isAsking && showLoading && <ImageSkeleton key={storagePath} />;
  return (
    <img
      referrerPolicy="no-referrer"
      loading="lazy"
      {...image}
      src={answer.address}
      alt={alt}
      onError={onError}
    />
  );
}

async function askForAddress(path: string): Promise<Answer> {
  try {
    const { getSignedImageUrl } = await importWhenOnline(
      () => import('../../services/cloudImages'),
    );
    const { signedUrl, error } = await getSignedImageUrl(path);
    // The fallback keeps `error` truthy, which the checks above rely on to recognise a failure.
    return signedUrl ? { path, address: signedUrl } : { path, error: error || 'no_address' };
  } catch (error) {
    return { path, error };
  }
}
