/**
 * What the user of a list has ticked and unticked in rows whose `selected` is bound one way. The data never hears of
 * it, so the rows would lose it when they move on to other entries, or take it along.
 */
import type { ClientModel } from '../../ui/model/ClientModel.ts';
import { CompositeBinding } from '../../ui/model/CompositeBinding.ts';
import { DataSnapshot } from '../../ui/model/DataSnapshot.ts';
import type { PropertyBinding } from '../../ui/model/PropertyBinding.ts';
import { EntryPlace } from '../../ui/model/support/EntryPlace.ts';
import type { ListItemBase } from '../ListItemBase.ts';

interface OwnTick {
  selected: boolean;
  /** Where paths are places. */
  place: EntryPlace | undefined;
}

export class OwnTicks {
  /** By the paths of their entries. */
  private ticks = new Map<string, OwnTick>();
  /** What the page had given to the ticks, as the room for which candidates were picked. */
  private task: DataSnapshot | undefined;

  /** The row changes. Where its data changes it, that has the last word. */
  note(row: ListItemBase, selected: boolean, placing: ClientModel | undefined): void {
    const path = row.getBindingContextPath();
    if (!path || !row.isSelectedBoundOneWay()) {
      return;
    }
    this.followTask(row);
    if (row.isPropertyBeingUpdated('selected')) {
      this.ticks.delete(path);
    } else {
      this.ticks.set(path, { selected, place: placing && new EntryPlace(path, placing) });
    }
  }

  clear(): void {
    this.ticks.clear();
  }

  /** Answers what brings back the ticks of this moment. */
  save(): () => void {
    const saved = new Map(this.ticks);
    const { task } = this;
    return () => {
      this.ticks = new Map(saved);
      this.task = task;
    };
  }

  /** Pages may write what is ticked into their data. From then on, the data alone tells, also of hidden entries. */
  forgetAgreed(rows: readonly ListItemBase[]): void {
    for (const row of rows) {
      const path = row.getBindingContextPath() ?? '';
      const tick = this.ticks.get(path);
      if (tick && tick.selected === isSelectedInData(row)) {
        this.ticks.delete(path);
      }
    }
  }

  /** A new entity gets another path when it is saved. */
  rename(former: string, path: string): void {
    const tick = this.ticks.get(former);
    if (tick) {
      this.ticks.delete(former);
      this.ticks.set(path, tick);
    }
  }

  /** Others may have come or gone before the entries. */
  followPlaces(model: ClientModel): void {
    const ticks = [...this.ticks.values()];
    this.ticks.clear();
    for (const tick of ticks) {
      const path = tick.place?.find(model);
      if (path !== undefined) {
        this.ticks.set(path, tick);
      }
    }
  }

  /** The rows have moved. Bindings tell nothing to those whose former entry had the same value. */
  show(rows: readonly ListItemBase[]): void {
    const bound = rows.filter((row) => row.isSelectedBoundOneWay());
    if (bound[0]) {
      this.followTask(bound[0]);
    }
    for (const row of bound) {
      const tick = this.ticks.get(row.getBindingContextPath() ?? '');
      if (tick) {
        row.setSelected(tick.selected);
      } else {
        row.updateProperty('selected');
      }
    }
  }

  /** For the next room the data alone tells again, also of entries that were ticked in a former search. */
  private followTask(row: ListItemBase): void {
    const values = readTask(row);
    if (!this.task?.isUpToDate(values)) {
      this.ticks.clear();
      this.task = new DataSnapshot(values);
    }
  }
}
export default OwnTicks;

/** The values behind `selected` that are not those of the entry. */
function readTask(row: ListItemBase): unknown[] {
  // there is none before its models have come
  const binding = row.getBinding<PropertyBinding>('selected');
  const parts =
    binding instanceof CompositeBinding ? binding.getBindings() : [binding ?? []].flat();
  const entry = row.getList()?._getContextOf(row);
  return parts
    .filter((part) => !part.isRelative() || part.getContext() !== entry)
    .map((part) => part.getValue());
}

function isSelectedInData(row: ListItemBase): boolean {
  try {
    return !!row.getBinding<PropertyBinding>('selected')?.getExternalValue();
  } catch {
    // the row was told so, and is not selected
    return false;
  }
}
