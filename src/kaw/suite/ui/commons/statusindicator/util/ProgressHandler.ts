/**
 * Wraps one piece of work in a promise that the work itself settles through the handle it is
 * given. The first start calls the work at once, inside the promise's constructor. Cancelling only
 * sets a flag: the promise stays open until the work, having asked isCanceled, calls finish or
 * stop.
 */
interface Handle<Result> {
  finish(): void;
  stop(result: Result): void;
  isCanceled(): boolean;
}

/** One run of something that takes time. Whoever does the work asks whether it is still wanted. */
export class ProgressHandler<Result = unknown> {
  private readonly _progress: (handle: Handle<Result>) => void;
  private _run: Promise<Result | undefined> | undefined;
  private _resolve: ((result?: Result) => void) | undefined;
  private _isInProgress = false;
  private _isCanceled = false;

  constructor(progress: (handle: Handle<Result>) => void) {
    this._progress = progress;
  }

  /** Runs once; further calls answer the same run. */
  start(): Promise<Result | undefined> {
    this._run ??= new Promise((resolve) => {
      this._resolve = resolve;
      this._isInProgress = true;
      this._progress({
        finish: () => this.finish(),
        stop: (result) => this.stop(result),
        isCanceled: () => this.isCanceled(),
      });
    });
    return this._run;
  }

  finish(): void {
    this._end();
  }

  stop(result: Result): void {
    this._end(result);
  }

  cancel(): void {
    this._isCanceled = true;
  }

  isCanceled(): boolean {
    return this._isCanceled;
  }

  isInProgress(): boolean {
    return this._isInProgress;
  }

  /**
   * Dropping the resolver makes the first end count: after stop(5), a later finish() leaves the
   * answer at 5.
   */
  private _end(result?: Result): void {
    this._isInProgress = false;
    this._resolve?.(result);
    this._resolve = undefined;
  }
}
export default ProgressHandler;
