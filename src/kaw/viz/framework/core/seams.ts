/** What the chart application asks of the parts that it does not make itself. */

import type { Box, Size } from '../../../ui/dom/Geometry.ts';
import type { ChartBinding, FeedTable } from '../binding/types.ts';
import type Selection from '../common/svg/Selection.ts';
import type EventDispatch from '../common/util/EventDispatch.ts';
import type { StatusChange } from '../common/util/StatusConstants.ts';
import type { ExportOptions } from './options.ts';
import type Runtime from './Runtime.ts';

/**
 * One chart type, as a provider of the service "kaw.viz.impls". A module may be given by its id; it
 * is then loaded when the type is first used.
 */
export interface ChartTypeService {
  view: ViewClass | string;
  plot?: unknown;
  bindings: FeedTable | string;
  renderType: string;
  /** Names the binding chain and the scales. One that contains "extension" is not built in. */
  family: string;
  /** The key of its display name. */
  name?: string;
  vender?: string;
}

export interface ViewOptions {
  chartType: string;
  renderType: string;
  bindings?: readonly ChartBinding[];
}

/** Its constructor declares the chart type's properties; the user's values are written afterwards. */
export type ViewClass = new (runtime: Runtime, options: ViewOptions) => View;

/** The view of a flow's charts, with the flow's id. */
export type FlowViewClass = ViewClass & { id: string };

/** A part of a chart, with the parts that it holds. */
export interface ViewPart {
  getDispatch?(): EventDispatch;
  getChild?(name: string): { module: ViewPart } | undefined;
  readonly _children?: ReadonlyMap<string, { module: ViewPart }>;
  /** Where its children lie in it. */
  readonly _layoutResult?: Record<string, Box> | null;

  propertyZone?(): unknown;
  feedingZone?(): Zone[];
  _getDataRange?(start: number, end: number): unknown;
  getZoomer?(): ZoomRules;
}

/** Whether and how far a plot may be zoomed. */
export interface ZoomRules {
  enabled(): boolean;
  /** Both are 1 in a direction in which it may not. */
  limits(): Record<'x' | 'y', { min: number; max: number }>;
}

/** The root of what a chart draws. */
export interface View extends ViewPart {
  /** Set once it has fired "initialized". */
  readonly _initialized: boolean;
  readonly _renderType?: string;
  readonly _customerDispatch?: EventDispatch;
  readonly _customerColorPalette?: readonly string[] | null;

  getDispatch(): EventDispatch;
  setSize(size: Size): unknown;
  /** The data model and the runtime scales; an extension chart gets its raw data and the bindings. */
  // biome-ignore lint/suspicious/noExplicitAny: each kind of view knows which of them it gets
  setRawData(data: any): unknown;
  render(root: Selection, options?: RenderReasons): void;
  /** Fires the events that end a render; called in its place when there is no room to draw in. */
  _dispatchInitialized(): void;
  destroy(): void;

  /** "SVG" unless it says "DIV" or "BorderDIVFlow". */
  renderTo?(): string;
  /** Whether a hover over a legend item or an axis label leaves the data points as they are. */
  isDisableSyncHightlight?(): boolean;
  changes?(changes: ChangeSet): void;
  statusChanged?(status: StatusChange): void;
  supportExportToContentType?(type: string): boolean;
  exportContent?(options: ExportOptions & { type: string }): string | undefined;
}

export interface RenderReasons {
  isSizeChanged?: boolean;
  dataChanged?: boolean;
  propertiesChanged?: boolean;
}

export interface ChangeSet {
  dataChanged: boolean;
  bindingChanged: boolean;
  scalesChanged: boolean;
  propertiesChanged: boolean;
  sizeChanged: boolean;
}

/** An area of the drawn chart, as polygons of corner points. */
export interface Zone {
  name: string;
  bound: (readonly [x: number, y: number])[][];
  feedDef?: FeedTable;
}
