import { LoaderCircleIcon } from 'lucide-react';
import { type ComponentProps, type ReactNode, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { cloudClient } from '../../services/cloudClient';
import { useOnlineStatus } from '../../services/useOnlineStatus';
import { Button } from '../../ui/Button';
import { useAuth } from './useAuth';

type AuthFormProps = {
  title: string;
  /** The account's address, shown below the title. */
  email?: string | false;
  /** The fields, with the button that sends them. */
  fields?: ReactNode;
  onSubmit: () => void;
  children?: ReactNode;
};

/** The frame of the account's forms. It shows messages and errors, and blocks the form while a request runs. */
export function AuthForm({ title, email, fields, onSubmit, children }: AuthFormProps) {
  const isBlocked = useIsBlocked();
  const sender = useRef<Element>(null);
  useEffect(() => {
    // A blocked field loses the focus. It gets it back afterwards, so that the user can correct a mistake.
    if (isBlocked || document.activeElement !== document.body) return;
    if (sender.current instanceof HTMLElement) sender.current.focus();
  }, [isBlocked]);
  return (
    <form
      className="flex flex-col gap-4"
      onSubmit={(event) => {
        event.preventDefault();
        sender.current = document.activeElement;
        if (!isBlocked) onSubmit();
      }}
    >
      <div className="text-center">
        <h3 className="text-balance font-semibold text-lg">{title}</h3>
        {email && <p className="mt-1 text-muted text-note wrap-anywhere">{email}</p>}
      </div>
      {fields && (
        <fieldset disabled={isBlocked} className="flex min-w-0 flex-col gap-4">
          {fields}
        </fieldset>
      )}
      <Notice />
      {children && (
        <fieldset disabled={isBlocked} className="flex flex-wrap justify-center gap-x-4">
          {children}
        </fieldset>
      )}
    </form>
  );
}

/** Nothing can be sent while a request runs, without a connection or without a backend. */
export function useIsBlocked(): boolean {
  const { loading } = useAuth();
  const isOnline = useOnlineStatus();
  return loading || !isOnline || cloudClient.localOnly === true;
}

export function SubmitButton({ children, ...props }: ComponentProps<'button'>) {
  const { loading } = useAuth();
  return (
    <Button type="submit" {...props}>
      {loading && <LoaderCircleIcon aria-hidden="true" className="motion-safe:animate-spin" />}
      {children}
    </Button>
  );
}

export function LinkButton(props: ComponentProps<'button'>) {
  return (
    <button
      type="button"
      className="press min-h-8 rounded-lg font-medium text-accent-ink text-note tabular-nums underline-offset-3 enabled:hover:underline disabled:opacity-40 coarse:min-h-11"
      {...props}
    />
  );
}

function Notice() {
  const { t } = useTranslation();
  const { error, successMsg } = useAuth();
  const isOnline = useOnlineStatus();
  return (
    <div aria-live="polite" aria-atomic="true" className="text-center text-note empty:-mt-4">
      {cloudClient.localOnly ? (
        t('data.sync.localOnly')
      ) : !isOnline ? (
        t('data.sync.offlineLocal')
      ) : error ? (
        <p role="alert" className="text-danger-ink">
          {t(error)}
        </p>
      ) : (
        successMsg
      )}
    </div>
  );
}
