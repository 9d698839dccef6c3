import icon from '../../public/icon48.png?inline';
import type { Phone, PhoneColor, PhoneStack } from '../phone';
import type { Refusal } from './request';

declare const Color: Phone['Color'];
declare const Data: Phone['Data'];
declare const Font: Phone['Font'];
declare const Image: Phone['Image'];
declare const Size: Phone['Size'];

const color = (light: string, dark: string) => Color.dynamic(new Color(light), new Color(dark));

export const COLORS = {
  text: color('#1e293b', '#e7ecf4'),
  muted: color('#5d6c83', '#9aa8bd'),
  accent: color('#4f46e5', '#a5b0ff'),
  warning: color('#b45309', '#fcd34d'),
  child: color('#f5f3ef', '#1d2940'),
  paper: color('#fcfbf9', '#172136'),
};

export const WIDGET_REFRESH_MS = 3_600_000;

/** While one widget asks the cloud, others that start within this time do not ask as well. */
export const LEASE_MS = 60_000;

/** When a widget last asked the cloud, and how that went. Stored beside the list. */
export type WidgetCheck = {
  query?: string;
  etag?: string | null;
  nextCheckAt?: number;
  errorStatus?: number | null;
  failures?: number;
};

/** Plans the next request after a failure: each wait is longer, and at least what the cloud demands. */
export function planRetry(error: Refusal, { failures = 0 }: WidgetCheck) {
  const { status, retryAfter } = error;
  const backoff = 900_000 * 2 ** Math.min(failures, 5);
  const delay =
    retryAfter !== undefined
      ? Math.max(LEASE_MS, retryAfter * 1000)
      : status === 401 || status === 403
        ? 24 * WIDGET_REFRESH_MS
        : Math.min(6 * WIDGET_REFRESH_MS, backoff);
  return {
    nextCheckAt: Date.now() + delay,
    errorStatus: status ?? 503,
    failures: failures + 1,
  };
}

type Look = {
  size: number;
  color?: PhoneColor;
  weight?: keyof Phone['Font'];
  lines?: number;
};

export function addLine(
  stack: PhoneStack,
  text: string,
  { size, color = COLORS.text, weight = 'systemFont', lines = 1 }: Look,
) {
  const line = stack.addText(text);
  line.font = Font[weight](size);
  line.textColor = color;
  line.lineLimit = lines;
  line.minimumScaleFactor = 0.85;
}

export function addWidgetBrandIcon(header: PhoneStack) {
  try {
    const data = Data.fromBase64String(icon.slice(icon.indexOf(',') + 1));
    const image = data && Image.fromData(data);
    if (!image) return;
    header.addImage(image).imageSize = new Size(16, 16);
    header.addSpacer(6);
  } catch {
    // The icon is left out: the title beside it also says whose widget it is.
  }
}

/** Adds a centred message, for a widget that has nothing to list. */
export function addMessage(widget: PhoneStack, title: string, hint: string) {
  widget.addSpacer();
  for (const [text, look] of [
    [title, { size: 15, weight: 'semiboldSystemFont' }],
    [hint, { size: 12, color: COLORS.muted, lines: 2 }],
  ] as const) {
    const row = widget.addStack();
    row.addSpacer();
    addLine(row, text, look);
    row.addSpacer();
  }
}
