/** How the items of a colour legend come to their places. */

import type { Size } from '../../../../../ui/dom/Geometry.ts';

export interface Point {
  x: number;
  y: number;
}

/** In pixels; all follow the height of the text. */
export interface Lengths {
  text: number;
  /** From one item to that below it. */
  row: number;
  /** From the start of an item to its text. */
  textStart: number;
  /** Between items side by side. */
  gap: number;
}

/** Items that follow each other and share their outer members. */
export interface ItemGroup {
  /** These members, outermost first. Without levels there is one group, which has none. */
  subgroup: readonly string[];
  count: number;
}

export interface Items {
  groups: readonly ItemGroup[];
  /** Of the text of an item. */
  widthOf(index: number): number;
}

export interface ItemPlace extends Point {
  textWidth: number;
}

export interface Header extends Point {
  subgroup: readonly string[];
  width: number;
}

export interface Arrangement extends Size {
  /** Of the items that show, from the first. */
  places: ItemPlace[];
  headers: Header[];
  /** Stand for the items that do not show. */
  dots?: Point;
}
