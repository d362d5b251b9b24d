/** Makes the rows of a growing list; those of the first page ahead of time, while its data is on its way. */
import { ManagedObjectWatcher } from '../../ui/base/ManagedObjectWatcher.ts';
import type { Context } from '../../ui/model/Context.ts';
import type { ListBase } from '../ListBase.ts';
import type { ListItemBase } from '../ListItemBase.ts';

const MAX_SIZE = 100;

export class ItemsPool {
  readonly _list: ListBase;
  readonly _aItemsPool: ListItemBase[] = [];
  /** Copies of a template whose cells have changed since are of no use. */
  readonly _oObserver = new ManagedObjectWatcher(() => this.clear());

  constructor(list: ListBase) {
    this._list = list;
  }

  /** Only copies of a template can be made without their context. */
  fill(count: number): void {
    const template = this._list.getBindingInfo('items')?.template;
    if (!template || this._aItemsPool.length > 0) {
      return;
    }
    while (this._aItemsPool.length < Math.min(count, MAX_SIZE)) {
      this._aItemsPool.push(this._create());
    }
    if (template.getMetadata().getAggregation('cells')) {
      this._oObserver.observe(template, { aggregations: ['cells'] });
    }
  }

  take(context: Context): ListItemBase {
    const row = this._aItemsPool.shift() ?? this._create(context);
    return row.setBindingContext(context, this._list.getBindingInfo('items')?.model);
  }

  clear(): void {
    this._oObserver.disconnect();
    for (const row of this._aItemsPool.splice(0)) {
      row.destroy();
    }
  }

  _create(context?: Context): ListItemBase {
    const id = this._list.getMetadata().uid('clone');
    return this._list.getBindingInfo('items')!.factory!(id, context!) as ListItemBase;
  }
}
export default ItemsPool;
