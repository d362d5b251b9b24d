/** The native console takes one text per message, so arguments are joined before they reach it. */

const outputs = ['log', 'info', 'warn', 'error', 'debug', 'trace'] as const;

/** Joins console arguments into one text, with nothing between them. */
export function concat(...args: unknown[]): string {
  return args.map(toText).join('');
}

/** An app without a console gets one that keeps silent. */
export function createConsole(native: Partial<Console> = {}): Console {
  const console: Console = Object.create(native);

  for (const name of outputs) {
    const write = native[name] ?? native.log;
    console[name] = (...args: unknown[]) => write?.call(native, concat(...args));
  }
  console.assert = (condition?: boolean, ...args: unknown[]) => {
    if (!condition) {
      console.error('Assertion failed: ', ...args);
    }
  };
  return console;
}

/** Of an error, the app's log is the only place where its stack can be seen. */
function toText(value: unknown): string {
  try {
    const text = String(value);
    const stack = value instanceof Error ? value.stack : undefined;
    return stack && !stack.includes(text) ? `${text}\n${stack}` : (stack ?? text);
  } catch {
    return Object.prototype.toString.call(value);
  }
}
