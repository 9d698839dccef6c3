import { cloudClient } from '../../app/src/services/cloudClient';

/** Creates an account from within a page and signs in. */
export async function signUp(email = `${crypto.randomUUID()}@x.example`) {
  await cloudClient.auth.signUp({ email, password: 'correct horse' });
  const mails = await (await fetch('/outside/mails')).json();
  const { code } = mails.findLast(({ to }: { to: string }) => to === email);
  const { data } = await cloudClient.auth.verifyOtp({ email, token: code, type: 'signup' });
  return data.user;
}
