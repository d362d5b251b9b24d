/** The pause that a busy server has asked for. The application decides how long it is, once for all requests. */

export type RetryAfterHandler = (error: Error) => PromiseLike<unknown> | null | undefined;

interface Reports {
  reportError(message: string, component: string, error: unknown): void;
}

const COMPONENT = 'kaw.ui.model.odata.v4.ODataModel';

export class RetryAfter {
  fnRetryAfter: RetryAfterHandler | null = null;
  /** All requests wait for it. */
  oRetryAfterPromise: Promise<unknown> | null = null;
  private readonly model: Reports;

  constructor(model: Reports) {
    this.model = model;
  }

  getOrCreate(error?: Error): Promise<unknown> | null {
    if (error && !this.oRetryAfterPromise && this.fnRetryAfter) {
      this.oRetryAfterPromise = this.begin(this.fnRetryAfter(error), error);
    }
    return this.oRetryAfterPromise;
  }

  /** A model that asks another one for its pauses gets none while that one has no handler. */
  private begin(
    given: PromiseLike<unknown> | null | undefined,
    error: Error,
  ): Promise<unknown> | null {
    if (typeof given?.then !== 'function') {
      return null;
    }
    const pause = Promise.resolve(given).finally(() => {
      this.oRetryAfterPromise = null;
    });
    pause.catch((reason) => {
      if (reason === error) {
        this.model.reportError(error.message, COMPONENT, error);
      } else if (typeof reason === 'object' && reason !== null) {
        // the application has told the user already
        reason.$reported = true;
      }
    });
    return pause;
  }
}
export default RetryAfter;
