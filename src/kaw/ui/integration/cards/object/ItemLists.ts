import type { ManagedObject } from '../../../base/ManagedObject.ts';
import type { ListBinding } from '../../../model/ListBinding.ts';
import type { ObjectItem } from './sections.ts';

/** The lists that the items of an object card are bound to. The app gets the entries that they show. */
export class ItemLists {
  private readonly owners = new Map<ObjectItem, { control: ManagedObject; name: string }>();

  bind(item: ObjectItem, control: ManagedObject, name: string, template: ManagedObject): void {
    const { path } = item.type === 'ComboBox' && item.item ? item.item : item;
    control.bindAggregation(name, { path: path || '/', template, templateShareable: false });
    this.owners.set(item, { control, name });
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
}

export default ItemLists;
