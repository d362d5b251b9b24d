/** The bound items of a content. Their numbers are the card's parameters "visibleItems" and "allItems". */
import type { AggregationBindingInfo } from '../../../base/bindingRecords.ts';
import type { ManagedObject } from '../../../base/ManagedObject.ts';
import { ManagedObjectWatcher } from '../../../base/ManagedObjectWatcher.ts';
import type { ListBinding } from '../../../model/ListBinding.ts';
import type { BaseContent } from '../BaseContent.ts';

export class ContentItems {
  private readonly content: BaseContent;
  private readonly watchers = new Map<string, ManagedObjectWatcher>();
  /** Whether the content is to show items of its data, also where it has none. */
  isList = false;
  /** The aggregation that was bound last. */
  private bound: { name: string; control: ManagedObject } | undefined;

  constructor(content: BaseContent) {
    this.content = content;
  }

  bind(name: string, control: ManagedObject, bindingInfo: AggregationBindingInfo): void {
    this.bound = { name, control };
    this.watch(name, control);
    control.bindAggregation(name, bindingInfo);
  }

  getBinding(): ListBinding | undefined {
    return this.bound?.control.getBinding(this.bound.name);
  }

  /** The number of entries in the data, shown or not. */
  getDataLength(): number {
    return this.getBinding()?.getLength() ?? 0;
  }

  /** Whether there is a list without entries. */
  isEmpty(): boolean {
    return this.isList && this.getDataLength() === 0;
  }

  /** Whether all entries are to be shown, and the card takes fewer from its data. */
  isCut(): boolean {
    const limit = this.content.getCardInstance().getModelSizeLimit();
    return !this.getBindingInfo()?.length && this.getDataLength() > limit;
  }

  getShownLength(): number {
    return Math.min(this.getDataLength(), this.getBindingInfo()?.length ?? Infinity);
  }

  /** Shows the first so many entries, or all. */
  setLimit(length: number | undefined): void {
    const info = this.getBindingInfo();
    if (this.bound && info && info.length !== length) {
      const { control, name } = this.bound;
      info.length = length;
      control.getMetadata().getAggregation(name)?.update(control, 'change');
    }
  }

  publishTotal(): void {
    if (this.bound) {
      const paginator = this.content.getCardInstance().getPaginator();
      this.publish('/allItems', paginator?.getTotalCount() ?? this.getDataLength());
    }
  }

  destroy(): void {
    for (const watcher of this.watchers.values()) {
      watcher.disconnect();
    }
    this.watchers.clear();
    this.bound = undefined;
  }

  private getBindingInfo(): AggregationBindingInfo | undefined {
    return this.bound?.control.getBindingInfo(this.bound.name);
  }

  private watch(name: string, control: ManagedObject): void {
    if (this.watchers.has(name)) {
      return;
    }
    const items = new Set<ManagedObject>();
    const watcher = new ManagedObjectWatcher(({ mutation, child }) => {
      if (mutation === 'remove') {
        items.delete(child);
      } else if (!child.isA('kaw.m.GroupHeaderListItem')) {
        items.add(child);
      }
      this.publish('/visibleItems', items.size);
    });
    watcher.observe(control, { aggregations: [name] });
    this.watchers.set(name, watcher);
    this.publish('/visibleItems', 0);
  }

  /** The value is there at once; its bindings follow once for all items. */
  private publish(path: string, count: number): void {
    this.content.getCardInstance().getModel('parameters')?.setProperty(path, count, null, true);
  }
}

export default ContentItems;
