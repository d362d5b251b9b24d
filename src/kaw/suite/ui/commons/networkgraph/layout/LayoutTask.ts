import { BaseObject } from '../../../../../ui/base/BaseObject.ts';
import { declareClass } from '../../../../../ui/base/declareClass.ts';

type Resolve = (value?: unknown) => void;
type Executor = (resolve: Resolve, reject: Resolve, task: LayoutTask) => void;

/**
 * One run of a layout: a promise that can be called off. `then` and `catch` answer the task itself, so that
 * whoever has chained on it can still end it.
 */
export class LayoutTask extends BaseObject {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.layout.LayoutTask');
  }

  _bTerminated = false;
  _oPromise: Promise<unknown>;

  constructor(executor: Executor) {
    super();
    this._oPromise = new Promise((resolve, reject) => executor(resolve, reject, this));
  }

  // biome-ignore lint/suspicious/noThenProperty: it is a promise
  // biome-ignore lint/suspicious/noExplicitAny: as promises have it
  then(onFulfilled?: (value: any) => unknown, onRejected?: (reason: any) => unknown): this {
    this._oPromise = this._oPromise.then(onFulfilled, onRejected);
    return this;
  }

  // biome-ignore lint/suspicious/noExplicitAny: as promises have it
  catch(onRejected: (reason: any) => unknown): this {
    this._oPromise = this._oPromise.catch(onRejected);
    return this;
  }

  /** Layouts that find their task called off write nothing. */
  terminate(): this {
    this._bTerminated = true;
    return this;
  }

  isTerminated(): boolean {
    return this._bTerminated;
  }
}
export default LayoutTask;
