import uid from '../../../../../base/util/uid.ts';
import type { ReadParameters } from '../entities/Reading.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { RequestHandle } from './types.ts';

/**
 * The reads of a binding, of which only the latest one counts. One that is given up can't always be
 * aborted, so its answer may come all the same.
 */
export class LatestRead {
  private readonly model: ODataModel;
  private id: string | undefined;
  private handle: RequestHandle | undefined;

  constructor(model: ODataModel) {
    this.model = model;
  }

  isRunning(): boolean {
    return this.id !== undefined;
  }

  start(path: string, { success, error, ...parameters }: ReadParameters): void {
    const id = uid();
    const onlyLatest =
      <Arguments extends unknown[]>(callback?: (...args: Arguments) => void) =>
      (...args: Arguments) => {
        if (this.id === id) {
          this.id = undefined;
          callback?.(...args);
        }
      };
    this.id = id;
    this.handle = this.model.read(path, {
      ...parameters,
      success: onlyLatest(success),
      error: onlyLatest(error),
    });
  }

  abort(): void {
    if (this.id !== undefined) {
      // while the server is too busy, nobody knows what becomes of requests
      if (!this.model.pRetryAfter) {
        this.handle?.abort();
      }
      this.id = undefined;
    }
  }
}
export default LatestRead;
