/** The records by which a caller makes, changes and saves a chart. */

import type { ChartBinding } from '../binding/types.ts';
import type { Listener } from '../common/util/EventDispatch.ts';

/** Properties by the names along their paths; what a leaf holds is its reader's business. */
// biome-ignore lint/suspicious/noExplicitAny: each property has values of its own kind
export type PropertyTree = Record<string, any>;

/** The scale of one feed. Its further members belong to the kind of scale. */
export interface ScaleDefinition {
  feed: string;
  // biome-ignore lint/suspicious/noExplicitAny: each kind of scale has settings of its own
  [setting: string]: any;
}

export interface LevelOption {
  /** Only "user" is known: values are set and read at the user's level. */
  level?: string;
  /** Clears the user's level first. */
  replace?: boolean;
  /** False stores the values and leaves drawing them to the next update. */
  isRender?: boolean;
}

export interface ChartSize {
  width?: number | string;
  height?: number | string;
  /** Whether the chart follows the size of its container. */
  auto?: boolean;
  /** False keeps a chart from being drawn while its container is hidden. */
  invisibleRender?: boolean;
}

export interface Customizations {
  /** Null removes the chart's customization; without the member only its properties change. */
  id?: string | null;
  version?: string | null;
  customOverlayProperties?: PropertyTree | null;
  customRendererProperties?: Record<string, PropertyTree> | null;
  customInteractionProperties?: PropertyTree | null;
}

/** A public dataset, or whatever an extension chart takes as its raw data. */
// biome-ignore lint/suspicious/noExplicitAny: an extension chart takes what its author likes
export type ChartDataset = any;

export interface ChartUpdate {
  data?: ChartDataset;
  bindings?: readonly ChartBinding[];
  properties?: PropertyTree;
  propertiesOption?: LevelOption;
  scales?: readonly (ScaleDefinition | null)[];
  scalesOption?: LevelOption;
  template?: string | null;
  sharedRuntimeScales?: readonly unknown[];
  customizations?: Customizations | null;
  /** The migration reads these two; a chart never changes its type. */
  type?: string;
  version?: string;
}

export interface ChartOptions extends ChartUpdate {
  type: string;
  container?: HTMLElement;
  /** The older name of `properties`. */
  options?: PropertyTree;
  size?: ChartSize;
  /** Listeners that hear the first drawing too. */
  events?: Record<string, { fn?: Listener | null; scope?: unknown }>;
  /** The chart does not watch its container's size. */
  disableIntervalSizeCheck?: boolean;
  /** The data model and the scales are built, and nothing is drawn. */
  bNoRender?: boolean;
  /**
   * The chart is only wanted as markup: it puts nothing into the document and has no behaviour. Its nodes
   * are no real elements, so this is not for extensions, customizations or custom renderers.
   */
  isSketch?: boolean;
}

export interface ExportOptions {
  /** For a saved chart: the dataset is written without its values. */
  emptyDataset?: boolean;
  /** For a picture: its size, where that is not the chart's. */
  width?: number;
  height?: number;
}

export interface SavedChart {
  type: string;
  data: { type?: 'Crosstable' | 'FlatTable'; val: unknown; info?: unknown };
  properties: PropertyTree;
  customizations?: Customizations;
  bindings?: readonly ChartBinding[];
  scales: ScaleDefinition[];
  size: ChartSize;
  template?: string;
  bundleVersion?: string;
  version?: string;
}
