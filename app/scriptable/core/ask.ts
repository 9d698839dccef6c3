import type { Phone, PhoneAlert } from '../phone';
import { run } from './run';

declare const Alert: Phone['Alert'];

type Question = {
  title: string;
  message?: string;
  /** The first one is the default. */
  actions: readonly (string | Destructive)[];
  cancel?: string;
  fields?: readonly Field[];
  /** Shows the choices as a sheet at the lower edge, for longer lists. */
  isSheet?: boolean;
};
type Destructive = { destructive: string };
type Field = { placeholder: string; value?: string; isSecret?: boolean };

/** Shows a dialog. Returns the chosen action and the texts of the fields, or null if cancelled. */
export async function ask({ title, message, actions, cancel, fields = [], isSheet }: Question) {
  const alert: PhoneAlert = new Alert();
  alert.title = title;
  if (message) alert.message = message;
  for (const { placeholder, value = '', isSecret } of fields) {
    if (isSecret) alert.addSecureTextField(placeholder, value);
    else alert.addTextField(placeholder, value);
  }
  for (const action of actions) {
    if (typeof action === 'string') alert.addAction(action);
    else alert.addDestructiveAction(action.destructive);
  }
  if (cancel) alert.addCancelAction(cancel);
  const place = await (isSheet ? alert.presentSheet() : alert.presentAlert());
  const chosen = actions[place];
  if (chosen === undefined) return null;
  return {
    place,
    action: typeof chosen === 'string' ? chosen : chosen.destructive,
    texts: fields.map((_field, index) => alert.textFieldValue(index)),
  };
}

export async function notice(message: string) {
  await ask({ title: run.title, message, actions: ['好'] });
}
