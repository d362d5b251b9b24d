/**
 * Where each visible row stands, and in which group. It is worked out once for all rows and kept until
 * rows come, go or hide, so that rendering a row costs the same in a list of any length.
 */
import type { GroupHeaderListItem } from '../GroupHeaderListItem.ts';
import type { ListBase } from '../ListBase.ts';
import type { ListItemBase } from '../ListItemBase.ts';

export interface Position {
  setsize: number;
  /** From 1. */
  posinset: number;
}

interface Place {
  /** Among the rows of its set, from 0. */
  index: number;
  header: GroupHeaderListItem | undefined;
}

interface Survey {
  places: Map<ListItemBase, Place>;
  groups: Map<ListItemBase, ListItemBase[]>;
  size: number;
}

export class ItemPositions {
  readonly _list: ListBase;
  _survey: Survey | undefined;

  constructor(list: ListBase) {
    this._list = list;
  }

  reset(): void {
    this._survey = undefined;
  }

  /** All rows, from top to bottom. */
  getShownOrder(): readonly ListItemBase[] {
    const rows = this._list._getRows();
    return this._list._isGrowingUpwards() ? [...rows].reverse() : rows;
  }

  /** A visible row; an index before the first or behind the last stands for the last. */
  getRowAt(index: number): ListItemBase | undefined {
    const rows = this._list.getVisibleItems();
    return rows[index] ?? rows.at(-1);
  }

  /** A list that loads as it scrolls counts the entries that it doesn't show yet, too. */
  getSize(): number {
    const list = this._list;
    const { size, groups } = this._getSurvey();
    const binding = list.getGrowing() && list.getGrowingScrollToLoad() && list._getItemsBinding();
    if (!binding) {
      return size;
    }
    return binding.getLength() + (binding.isGrouped() && this._doHeadersCount() ? groups.size : 0);
  }

  getPosition(row: ListItemBase): Position {
    const { index = -1, header } = this._getSurvey().places.get(row) ?? {};
    const isNested = header && this._list._hasNestedGrouping();
    return {
      setsize: isNested ? this.getRowsOf(header).length : this.getSize(),
      posinset: index + 1,
    };
  }

  getHeaderOf(row: ListItemBase): GroupHeaderListItem | undefined {
    return this._getSurvey().places.get(row)?.header;
  }

  getRowsOf(header: GroupHeaderListItem): readonly ListItemBase[] {
    return this._getSurvey().groups.get(header) ?? [];
  }

  getGroupCount(): number {
    return this._getSurvey().groups.size;
  }

  /** Brings the positions in the document up to date, where rows have come without a rendering of the others. */
  updateDocument(): void {
    for (const row of this._getSurvey().places.keys()) {
      const element = row.getDomRef();
      for (const [name, value] of Object.entries(this.getPosition(row))) {
        const written = element?.getAttribute(`aria-${name}`);
        if (written && written !== String(value)) {
          element?.setAttribute(`aria-${name}`, String(value));
        }
      }
    }
  }

  _doHeadersCount(): boolean {
    return !this._list._hasNestedGrouping() && !this._list._skipGroupHeaderFocus();
  }

  _getSurvey(): Survey {
    this._survey ??= this._takeSurvey();
    return this._survey;
  }

  _takeSurvey(): Survey {
    const survey: Survey = { places: new Map(), groups: new Map(), size: 0 };
    const isNested = this._list._hasNestedGrouping();
    const doHeadersCount = this._doHeadersCount();
    let header: GroupHeaderListItem | undefined;
    let members: ListItemBase[] = [];

    for (const row of this.getShownOrder().filter((each) => each.getVisible())) {
      if (row.isGroupHeader()) {
        header = row;
        members = [];
        survey.groups.set(row, members);
        if (doHeadersCount) {
          survey.places.set(row, { index: survey.size++, header: undefined });
        }
      } else {
        survey.places.set(row, {
          index: header && isNested ? members.length : survey.size,
          header,
        });
        members.push(row);
        survey.size += 1;
      }
    }
    return survey;
  }
}
export default ItemPositions;
