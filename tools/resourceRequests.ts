import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

const sources = join(import.meta.dirname, '../src');

/**
 * Answers requests for the runtime's own data files from the sources, where tests and tools run
 * without the platform's network. Any other URL gets status 404.
 */
export function answerResourceRequests(): void {
  (globalThis as any).XMLHttpRequest = ResourceRequest;
}

class ResourceRequest {
  status = 0;
  statusText = '';
  responseText = '';
  responseURL = '';
  withCredentials = false;
  onload?: () => void;
  onloadend?: () => void;
  private isAsync = true;

  open(_method: string, url: string, isAsync = true): void {
    this.responseURL = url;
    this.isAsync = isAsync;
  }

  setRequestHeader(): void {}

  getResponseHeader(): null {
    return null;
  }

  abort(): void {}

  send(): void {
    const path = /kaw\/[^?#]*/.exec(this.responseURL)?.[0];
    const file = join(sources, path ?? '');

    this.status = path && existsSync(file) ? 200 : 404;
    this.statusText = this.status === 200 ? 'OK' : 'Not Found';
    this.responseText = this.status === 200 ? readFileSync(file, 'utf8') : '';
    if (this.isAsync) {
      queueMicrotask(() => {
        this.onload?.();
        this.onloadend?.();
      });
    }
  }
}
