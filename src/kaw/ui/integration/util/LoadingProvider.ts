/** Holds whether a part of a card is loading. A change has that part rendered again. */
import '../library.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { ManagedObject } from '../../base/ManagedObject.ts';

export class LoadingProvider extends ManagedObject {
  static {
    declareClass(this, 'kaw.ui.integration.util.LoadingProvider', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: { loading: { type: 'boolean', defaultValue: false } },
      },
    });
  }

  declare _awaitsPagination: boolean | undefined;

  constructor(...args: Arguments<LoadingProvider>) {
    super(...args);
  }

  /** Loading doesn't end while a page is awaited. */
  setLoading(loading: boolean): this {
    return loading || !this._awaitsPagination ? this.setProperty('loading', loading) : this;
  }

  setAwaitPagination(awaits: boolean): void {
    this._awaitsPagination = awaits;
  }

  getAwaitPagination(): boolean {
    return !!this._awaitsPagination;
  }
}

export default LoadingProvider;
