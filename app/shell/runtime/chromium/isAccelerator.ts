const MODIFIER =
  /^(command|cmd|control|ctrl|commandorcontrol|cmdorctrl|alt|option|altgr|shift|super|meta)$/;
const KEY =
  /^([!-~]|f([1-9]|1\d|2[0-4])|plus|space|tab|capslock|numlock|scrolllock|backspace|delete|insert|return|enter|up|down|left|right|home|end|pageup|pagedown|escape|esc|volumeup|volumedown|volumemute|medianexttrack|mediaprevioustrack|mediastop|mediaplaypause|printscreen|num(\d|dec|add|sub|mult|div))$/;

/** Whether the text names a shortcut: any modifiers, and one key at the end. */
export function isAccelerator(text: string): boolean {
  const parts = text.toLowerCase().split('+');
  const key = parts.pop() ?? '';
  return KEY.test(key) && parts.every((part) => MODIFIER.test(part));
}
