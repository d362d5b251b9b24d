import Log from '../../../../base/Log.ts';
import Level from './Level.ts';
import type { Layout, LogEvent } from './layouts.ts';
import layouts from './layouts.ts';

/** Where the engine's log events go. */

export interface Appender {
  /** The lowest level that it takes. */
  threshold: number;
  /** An appender with this own member takes the detailed levels whatever its threshold is. */
  profiling?: unknown;
  doAppend(time: number, level: number, message: string, extra?: unknown): void;
}

/** Hands events to the runtime's own log, whose level for "kaw.viz" decides what is written. */
class RuntimeLogAppender implements Appender {
  threshold: number = Level.TRACE;

  doAppend(_time: number, level: number, message: string, extra?: unknown): void {
    const write = (['trace', 'debug', 'info', 'warning', 'error'] as const)[level - Level.TRACE];
    Log[write](message, extra, 'kaw.viz');
  }
}

class ConsoleAppender implements Appender {
  threshold: number = Level.INFO;
  layout: Layout = new layouts.DefaultLayout();

  doAppend(time: number, level: number, message: string, extra?: unknown): void {
    const write = (['debug', 'debug', 'info', 'warn', 'error'] as const)[level - Level.TRACE];
    console[write](this.layout.format([{ time, level, message, extra }]));
  }
}

/** Writes into the given element, or into one of its own at the end of the page. */
class DivAppender implements Appender {
  threshold: number = Level.INFO;
  layout: Layout = new layouts.HTMLLayout();
  private _element?: Element;

  constructor(element?: Element) {
    this._element = element;
  }

  doAppend(time: number, level: number, message: string, extra?: unknown): void {
    const text = this.layout.format([{ time, level, message, extra }]);
    this._element ??= document.body.appendChild(document.createElement('div'));

    if (this.layout.contentType === 'text/html') {
      this._element.insertAdjacentHTML('beforeend', text);
    } else {
      this._element.append(`${text}\n`);
    }
  }
}

/** Posts events in batches, one post at a time. A batch that fails is not sent again. */
class AjaxAppender implements Appender {
  loggingUrl: string;
  isInProgress = false;
  threshold: number = Level.INFO;
  bufferSize = 20;
  timeout = 2000;
  loggingEventMap: LogEvent[] = [];
  layout: Layout = new layouts.JSONLayout();
  httpRequest: XMLHttpRequest | null = null;
  timer: ReturnType<typeof setTimeout> | null = null;

  constructor(loggingUrl: string) {
    this.loggingUrl = loggingUrl;
  }

  doAppend(time: number, level: number, message: string, extra?: unknown): void {
    this.loggingEventMap.push({ time, level, message, extra });
    this._postFullBatch();
  }

  private _postFullBatch(): void {
    if (this.isInProgress || this.loggingEventMap.length < Math.max(this.bufferSize, 1)) {
      return;
    }
    const request = new XMLHttpRequest();
    const timer = setTimeout(() => request.abort(), this.timeout);
    const setPost = (isInProgress: boolean) => {
      this.isInProgress = isInProgress;
      this.httpRequest = isInProgress ? request : null;
      this.timer = isInProgress ? timer : null;
    };

    request.onloadend = () => {
      clearTimeout(timer);
      setPost(false);
      this._postFullBatch();
    };
    request.open('POST', this.loggingUrl);
    request.setRequestHeader('Content-Type', this.layout.contentType);
    setPost(true);
    request.send(this.layout.format(this.loggingEventMap.splice(0)));
  }
}

export default { RuntimeLogAppender, ConsoleAppender, DivAppender, AjaxAppender };
