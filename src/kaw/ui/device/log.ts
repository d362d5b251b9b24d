/**
 * The device module's own log. It speaks before the framework's logging is there, so it writes to the
 * console itself.
 */

type Level = 'error' | 'warn' | 'info' | 'debug';

function log(level: Level, message: string, component = 'DEVICE'): void {
  const now = new Date();
  const date = [now.getFullYear(), now.getMonth() + 1, now.getDate()].map(twoDigits).join('-');
  const time = [now.getHours(), now.getMinutes(), now.getSeconds()].map(twoDigits).join(':');

  console[level](`${date} ${time} ${windowName()}${message} - ${component}`);
}

function twoDigits(value: number): string {
  return String(value).padStart(2, '0');
}

/** Empty for the top window; several frames may write to one console. */
function windowName(): string {
  return window.top === window ? '' : `[${window.location.pathname.split('/').pop()}] `;
}

export default log;
