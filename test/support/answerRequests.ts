/** What a server answers: the text of a file, or an error status. */
export type Answer = string | number;

export interface SentRequest {
  /** Relative to the document where possible. */
  url: string;
  async: boolean;
  headers: Record<string, string>;
}

/**
 * Answers all requests from the given record of URLs, which a test may change at any time; what is
 * not in it doesn't exist. The result lists the requests in the order in which they are sent.
 */
export function answerRequests(answers: Record<string, Answer>): SentRequest[] {
  const sent: SentRequest[] = [];

  (globalThis as any).XMLHttpRequest = class {
    status = 0;
    statusText = '';
    responseText = '';
    responseURL = '';
    onload?: () => void;
    onloadend?: () => void;
    request!: SentRequest;

    open(_method: string, url: string, async = true): void {
      const { href } = new URL(url, document.baseURI);
      this.request = { url: href.replace(document.baseURI, ''), async, headers: {} };
    }

    setRequestHeader(name: string, value: string): void {
      this.request.headers[name] = value;
    }

    getResponseHeader(): null {
      return null;
    }

    send(): void {
      sent.push(this.request);
      const answer = answers[this.request.url] ?? 404;

      this.status = typeof answer === 'number' ? answer : 200;
      this.responseText = typeof answer === 'number' ? '' : answer;
      if (this.request.async) {
        setTimeout(() => {
          this.onload?.();
          this.onloadend?.();
        }, 0);
      }
    }
  };
  return sent;
}
