import assert from './assert.ts';
import config from './config.ts';
import Log from './Log.ts';

/**
 * Reports use that a future version refuses. Today it is logged with the prefix "[FUTURE FATAL] ";
 * with the option "xx-future" on, it throws already.
 */

export interface FutureOptions {
  /** Added to the message when it is logged, for hints that an exception doesn't need. */
  suffix?: string;
  cause?: unknown;
}

type Report = (message: string, options?: FutureOptions | unknown, ...details: unknown[]) => void;

let active: boolean | undefined;

const future = {
  /** Whether questionable use throws. Writing undefined or null restores the configured value. */
  get active(): boolean {
    if (active === undefined) {
      active = config.get({ name: 'kawUiXxFuture', type: config.Type.Boolean, external: true });
    }
    return active;
  },
  set active(value: boolean | null | undefined) {
    active = value === undefined || value === null ? undefined : !!value;
  },

  fatalThrows: reporter('fatal'),
  errorThrows: reporter('error'),
  warningThrows: reporter('warning'),

  assertThrows(condition: unknown, message: string | (() => string)): void {
    const text = () => (typeof message === 'function' ? message() : message);

    if (!condition && future.active) {
      throw new Error(text());
    }
    assert(condition, () => `[FUTURE FATAL] ${text()}`);
  },

  /** For asynchronous paths: rejects, or resolves and warns. */
  warningRejects(
    resolve: () => void,
    reject: (error: Error) => void,
    message: string,
    options?: FutureOptions | unknown,
    ...details: unknown[]
  ): void {
    if (future.active) {
      reject(refusal(message, options));
      return;
    }
    resolve();
    future.warningThrows(message, options, ...details);
  },
};

function reporter(level: 'fatal' | 'error' | 'warning'): Report {
  return (message, options, ...details) => {
    if (future.active) {
      throw refusal(message, options);
    }

    const { suffix, cause } = isOptions(options) ? options : { cause: options };
    const text = suffix ? `${message} ${suffix}` : message;
    // null keeps the place of the first detail, where others follow
    const isLeftOut = cause === undefined || (cause === null && details.length === 0);
    const all = isLeftOut ? details : [cause, ...details];
    Log[level](`[FUTURE FATAL] ${text}`, ...(all as [unknown, string]));
  };
}

function refusal(message: string, options: FutureOptions | unknown): Error {
  return isOptions(options) && options.cause
    ? new Error(message, { cause: options.cause })
    : new Error(message);
}

/** Callers without options may give a first detail in their place, an error for example. */
function isOptions(value: unknown): value is FutureOptions {
  const isRecord = typeof value === 'object' && value !== null && !(value instanceof Error);
  return isRecord && ('cause' in value || 'suffix' in value);
}

export default future;
