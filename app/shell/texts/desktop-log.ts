import { appendFileSync, mkdirSync } from 'node:fs';
import { dirname } from 'node:path';
import type { Clock } from '../runtime/desktopRuntime';

export type LogDesktop = (
  level: 'info' | 'warn' | 'error',
  message: string,
  meta?: object | null,
) => void;

/** Never throws: a line that can't be written to the file is still on the console. */
export function createDesktopLog(file: string, clock: Clock): LogDesktop {
  return (level, message, meta = null) => {
    try {
      const time = new Date(clock.now()).toISOString();
      mkdirSync(dirname(file), { recursive: true });
      appendFileSync(file, `${formatLine(time, level, message, meta)}\n`);
    } catch {}
    const print = level === 'info' ? console.log : console[level];
    print(message, meta ?? '');
  };
}

/** Puts each event on one line, even if its message has several. */
function formatLine(time: string, level: string, message: string, meta: object | null): string {
  const text = message.replace(/\s*[\r\n]\s*/g, ' ');
  return `[${time}] [${level.toUpperCase()}] ${text}${meta ? ` ${JSON.stringify(meta)}` : ''}`;
}
