import type { ManagedObject } from '../../../base/ManagedObject.ts';
import type { ListBinding } from '../../../model/ListBinding.ts';
import { DataFeed } from '../../util/DataFeed.ts';
import type { ObjectContent } from '../ObjectContent.ts';
import type { ObjectItem } from './sections.ts';

interface ListOwner {
  control: ManagedObject;
  /** Of the aggregation. */
  name: string;
  path: string;
}

/** The lists that the items of an object card are bound to. The app gets the entries that they show. */
export class ItemLists {
  private readonly content: ObjectContent;
  private readonly owners = new Map<ObjectItem, ListOwner>();

  constructor(content: ObjectContent) {
    this.content = content;
  }

  bind(item: ObjectItem, control: ManagedObject, name: string, template: ManagedObject): void {
    const path = this.pathOf(item);
    control.bindAggregation(name, { path, template, templateShareable: false });
    this.owners.set(item, { control, name, path });
  }

  /** A path may name a filter, whose value is read only once. */
  followPaths(): void {
    for (const [item, { control, name, path }] of this.owners) {
      const template = control.getBindingInfo(name)?.template;
      if (template && path !== this.pathOf(item)) {
        this.bind(item, control, name, template.clone());
      }
    }
  }

  /** Whether the data has more entries for one of them than that. */
  exceed(limit: number): boolean {
    return [...this.owners.values()].some(
      ({ control, name }) => (control.getBinding<ListBinding>(name)?.getLength() ?? 0) > limit,
    );
  }

  /** The path of each entry, with the name of its model where that has one. */
  getEntryPaths(item: ObjectItem): string[] {
    const owner = this.owners.get(item);
    const model = owner?.control.getBindingInfo(owner.name)?.model;
    const entries =
      owner?.control.getMetadata().getAggregation(owner.name)?.get(owner.control) ?? [];
    return entries.map(
      (entry: ManagedObject) =>
        (model ? `${model}>` : '') + entry.getBindingContext(model)?.getPath(),
    );
  }

  private pathOf(item: ObjectItem): string {
    const section = item.type === 'ComboBox' && item.item ? item.item : item;
    return DataFeed.pathOf(section, this.content.getCardInstance());
  }
}

export default ItemLists;
