/** What layouts and the modules that they place agree on, in pixels. */

import type { Box, Size } from '../../../../ui/dom/Geometry.ts';
import type { Charger } from '../BaseComposition.ts';
import type { SizedModule } from '../contract.ts';

/** Between which sizes a module can be drawn. A greatest length of 0 says that it needs no place. */
export interface PreferredSize {
  minWidth: number;
  maxWidth: number;
  minHeight: number;
  maxHeight: number;
}

/** Where a module stands in its container. */
export type Bounds = Box;

export type Edge = 'top' | 'bottom' | 'left' | 'right' | 'center';

export interface DockItem {
  module: SizedModule;
  position?: Edge;
  priority?: number;
  /** After a layout: whether there was room for it, and where it stands. */
  acceptable?: boolean;
  anchor?: { x: number; y: number };
  // biome-ignore lint/suspicious/noExplicitAny: modules tell one another more by it
  [member: string]: any;
}

/** Adjusts the least or the greatest size of an item. */
export type SizeFilter = (request: {
  edge: Edge;
  result: Partial<Size>;
  size: Size;
}) => Partial<Size>;

export interface DockSettings {
  // biome-ignore lint/suspicious/noExplicitAny: its caller knows what it sorts
  sort: (a: any, b: any) => number;
  edge: (item: DockItem) => Edge;
  value: (item: DockItem) => unknown;
  filter: (item: DockItem) => SizeFilter | undefined;
  size: (item: DockItem) => PreferredSize | undefined;
  width: number;
  height: number;
  /** Top, right, bottom, left. */
  padding: number[];
  /** Between what is docked at the top or the bottom, and what follows. */
  hgap: number;
  /** Likewise at the left or the right. */
  vgap: number;
  /** How far a size may be from what its module asks for. */
  tolerance: number;
  /** Called when sizes have been given, since modules may ask for others then. */
  rewire: Charger;
}
