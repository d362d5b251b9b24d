/**
 * Which entries of a list are selected. This is the one record of it: rows move on to other entries and come and go, and
 * get their state from here each time. Only where their `selected` is bound does the data tell it, and this repeats that;
 * but data that is bound one way never hears of what the user ticks, so that counts here until the data changes it.
 */
import type { ClientModel } from '../../ui/model/ClientModel.ts';
import type { Context } from '../../ui/model/Context.ts';
import { DataSnapshot } from '../../ui/model/DataSnapshot.ts';
import type { PropertyBinding } from '../../ui/model/PropertyBinding.ts';
import { EntryPlace } from '../../ui/model/support/EntryPlace.ts';
import type { ListItemBase } from '../ListItemBase.ts';
import selectedBindings from './selectedBindings.ts';

/** Some models keep a selection of their own, and know what is still to be saved or deleted. */
export interface SelectableContext extends Context {
  isSelected?(): boolean;
  setSelected?(selected: boolean): void;
  isTransient?(): boolean | undefined;
  isDeleted?(): boolean;
}

interface Mark {
  selected: boolean;
  /** It was made in the list. All others only repeat what the data says. */
  isOwn: boolean;
  /** Where paths are places: where the entry is when others have come or gone. */
  place: EntryPlace | undefined;
  /** It gets another path when it is saved. */
  newEntity: SelectableContext | undefined;
}

export class SelectedEntries {
  /** By path, in the order of their selection. An entry without one is as its data says, or else not selected. */
  private marks = new Map<string, Mark>();
  /** What the page had given to the ticks, as the room for which candidates were picked. */
  private task: DataSnapshot | undefined;

  getPaths(): string[] {
    return [...this.marks].flatMap(([path, { selected }]) => (selected ? path : []));
  }

  isSelected(path: string): boolean {
    return !!this.marks.get(path)?.selected;
  }

  /** What was made of the entry in the list, whatever its data says. */
  getOwn(path: string): boolean | undefined {
    const mark = this.marks.get(path);
    return mark?.isOwn ? mark.selected : undefined;
  }

  set(context: SelectableContext, selected: boolean, isOwn: boolean, placing?: ClientModel): void {
    const path = context.getPath();
    if (this.marks.get(path)?.selected === selected) {
      return;
    }
    this.marks.delete(path);
    if (selected || isOwn) {
      const place = placing && new EntryPlace(path, placing);
      const newEntity = context.isTransient?.() ? context : undefined;
      this.marks.set(path, { selected, isOwn, place, newEntity });
    }
  }

  deselectAll(): void {
    for (const [path, mark] of this.marks) {
      this.marks.set(path, { ...mark, selected: false, isOwn: true });
    }
  }

  keepOnly(path: string | undefined): void {
    for (const other of this.marks.keys()) {
      if (other !== path) {
        this.marks.delete(other);
      }
    }
  }

  copy(): SelectedEntries {
    const copy = new SelectedEntries();
    copy.marks = new Map(this.marks);
    copy.task = this.task;
    return copy;
  }

  // following the data

  followSaved(): void {
    for (const [path, mark] of this.marks) {
      const present = mark.newEntity?.getPath() ?? path;
      if (present !== path) {
        this.marks.delete(path);
        this.marks.set(present, mark);
      }
    }
  }

  followPlaces(model: ClientModel): void {
    const marks = [...this.marks.values()];
    this.marks.clear();
    for (const mark of marks) {
      const path = mark.place?.find(model);
      if (path !== undefined) {
        this.marks.set(path, mark);
      }
    }
  }

  /** For the next room the data alone tells again, also of entries that were ticked in a former search. */
  followTask(row: ListItemBase): void {
    const values = readTask(row);
    if (!this.task?.isUpToDate(values)) {
      this.leaveToData();
      this.task = new DataSnapshot(values);
    }
  }

  /** Pages may write what is ticked into their data. From then on, the data alone tells, also of hidden entries. */
  leaveAgreed(rows: readonly ListItemBase[]): void {
    for (const row of rows.filter((each) => each.isSelectedBoundOneWay())) {
      const path = row.getBindingContextPath() ?? '';
      if (this.getOwn(path) === isSelectedInData(row)) {
        this.leaveToData([path]);
      }
    }
  }

  leaveToData(paths: Iterable<string> = this.marks.keys()): void {
    for (const path of paths) {
      const mark = this.marks.get(path);
      if (mark?.selected) {
        this.marks.set(path, { ...mark, isOwn: false });
      } else {
        this.marks.delete(path);
      }
    }
  }
}
export default SelectedEntries;

/** The values behind `selected` that are not those of the entry. */
function readTask(row: ListItemBase): unknown[] {
  const entry = row.getList()?._getContextOf(row);
  return selectedBindings(row)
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
