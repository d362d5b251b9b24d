/**
 * What the user of a list has ticked and unticked in rows whose `selected` is bound one way. The data never hears of
 * it, so the rows would lose it when they move on to other entries, or take it along.
 */
import type { ClientModel } from '../../ui/model/ClientModel.ts';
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

  /** The row changes. Where its data changes it, that has the last word. */
  note(row: ListItemBase, selected: boolean, placing: ClientModel | undefined): void {
    const path = row.getBindingContextPath();
    if (!path || !isBoundOneWay(row)) {
      return;
    }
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
    return () => {
      this.ticks = new Map(saved);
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
    for (const row of rows.filter(isBoundOneWay)) {
      const tick = this.ticks.get(row.getBindingContextPath() ?? '');
      if (tick) {
        row.setSelected(tick.selected);
      } else {
        row.updateProperty('selected');
      }
    }
  }
}
export default OwnTicks;

function isBoundOneWay(row: ListItemBase): boolean {
  return row.isBound('selected') && !row.isSelectedBoundTwoWay();
}

function isSelectedInData(row: ListItemBase): boolean {
  try {
    return !!row.getBinding<PropertyBinding>('selected')?.getExternalValue();
  } catch {
    // the row was told so, and is not selected
    return false;
  }
}
