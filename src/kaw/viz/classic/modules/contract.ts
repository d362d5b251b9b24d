/** What the engine's modules and those who put them together agree on. */

import type { Size } from '../../../ui/dom/Geometry.ts';
import type { Point } from '../../chart/components/contracts.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { LabelColumn, NamedPoint } from '../data/types.ts';
import type { ModuleManifest, ModuleNode, PropertyDefinitions } from '../manifests/types.ts';
import type Manager from '../style/Manager.ts';
import type { ContinuousScale } from '../svg/continuousScale.ts';
import type { Dispatcher } from '../svg/createDispatcher.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import type { OrdinalScale } from '../svg/ordinalScale.ts';
import type { Charger } from './BaseComposition.ts';
import type { Direction } from './plot/directions.ts';
import type { PinchStart } from './plot/PlotGestures.ts';
import type { PropertyZone } from './util/propertyZone.ts';
import type { ViewAngles } from './XYZContainer.ts';

/** What a module finds of its chart. Containers add to it for the modules that they hold. */
export interface ModuleContext {
  /** The styles of the module's own parts. */
  styleManager?: Manager;
  /** Ends what was made for this context; what it has of its parent goes on. */
  destroy?(): void;
  // biome-ignore lint/suspicious/noExplicitAny: each module gives those below it what they need
  [name: string]: any;
}

/** Reads without an argument. With one it writes, and answers the module. */
export interface Accessor<Value, Given = Value, Self = Module> {
  (): Value;
  (value: Given): Self;
}

/** What a module shows: an adapter of the chart's data, or records that its container has made. */
// biome-ignore lint/suspicious/noExplicitAny: each module knows the form of its data
export type ModuleData = any;

/**
 * A module as its parent drives it. All but the drawing is optional, so ask for an operation before
 * you call it, or take a module of a kind that has it. One whose name comes from elsewhere, such as a
 * manifest, is looked up in `operationsOf`.
 */
export interface Module {
  /** Draws into the selection, in the way that further arguments say. */
  // biome-ignore lint/suspicious/noExplicitAny: each module knows in which ways it is drawn
  (selection?: any, ...how: any[]): unknown;
  /** Its name in its parent. */
  alias?: string;

  // What it is set up with
  /** The module with its children, as the chart type declares it. */
  config?: Accessor<ModuleNode | null, ModuleNode>;
  properties?: Accessor<PropertyTree, PropertyTree | null | undefined>;
  /** Of a module that shows others than it has been given. */
  getProperties?(): PropertyTree | undefined;
  /** What it shows. One of many charts is also given the data of all. */
  data?: { (): ModuleData; (data: ModuleData, whole?: unknown): Module };
  /** The element that it is drawn into. */
  parent?: Accessor<NodeSelection | null, NodeSelection | undefined>;
  /** The element around the chart. */
  container?: Accessor<Element | null, Element>;
  chartType?: Accessor<string>;
  /** Whom it tells that it needs another size. */
  recharge?: Accessor<Charger>;

  // Its size, in pixels
  width?: Accessor<number>;
  height?: Accessor<number>;
  size?: Accessor<Size>;
  /** How much the chart has for all of its modules. */
  room?(size: Size): void;
  // biome-ignore lint/suspicious/noExplicitAny: a size, and what else the container of the module reads
  getPreferredSize?(): any;
  /** Gives what it holds its place, before others ask for that. */
  arrange?(): void;

  // What it holds, drives and tells
  /** By name. A place can hold several of a kind. */
  modules?(): Record<string, Module | Module[]>;
  /** What a controller, a behaviour or a label works on. */
  // biome-ignore lint/suspicious/noExplicitAny: a module of the kind that it works on
  module?: Accessor<any>;
  /** Joins what it holds anew, after the data has changed. */
  refresh?(): unknown;
  dispatch?(): Dispatcher;
  /** Where its parts are on the screen. */
  getPropertyZone?(): PropertyZone[];
  selectedPropertyZone?(...given: unknown[]): unknown;
  destroy?(): void;

  // Of plots
  setRawData?(adapter: unknown): unknown;
  primaryScale?: Accessor<ContinuousScale>;
  secondScale?: Accessor<ContinuousScale>;
  categoryScale?: Accessor<OrdinalScale>;
  /** What stands along a category axis, where that is not the data as it is. */
  categoryColumns?(axis: number): readonly LabelColumn[] | null;
  /** Of one of two value axes, by which one sees whose numbers it bears. */
  axisColor?(axis: number): string | undefined;
  direction?: Direction;
  isPercentage?(): boolean;
  isAtRest?(): boolean;
  /**
   * Between the mark of a point and its label, which has the size. Null hides the label; without an
   * answer it goes where others do.
   */
  // biome-ignore lint/suspicious/noExplicitAny: a data point of the module
  labelShift?(point: any, label: Size): Point | null | undefined;
  getDataOfDataPoint?(node?: Element | null): NamedPoint | null | undefined;
  applyFormatConditions?(rules: unknown, selection: NodeSelection | null, data: unknown): void;
  highlight?(nodes: Element | readonly Element[], isHover?: boolean): void;
  unhighlight?(
    nodes: Element | readonly Element[],
    isStillSelected?: boolean,
    isNoneSelected?: boolean,
  ): void;
  clear?(isGray?: boolean): void;

  // Of plots that fingers move, and of what tells them
  isZoomed?(): boolean;
  panStart?(point: Point): void;
  panMove?(point: Point): void;
  panEnd?(): void;
  pinchBegan?(start: PinchStart): void;
  pinch?(step: { scale: number }): void;
  pinchEnd?(): void;
  /** From where a box in space is seen. */
  rotate?: Accessor<ViewAngles>;
  rotateEnd?(): void;

  // Of what stands beside the plot
  /** Writes the labels of a plot that has been drawn. */
  showLabel?(event?: { eventSource?: string } | null): void;
  highlightLegendItem?(item: Element): void;
  infoForSizeLegend?(): { space: number };

  // Of the interaction
  setChartType?(chartType: string): void;
  setRootNode?(root: NodeSelection): void;
  runDecoration?(name?: string, ...given: unknown[]): void;
}

/** A module that is known to have these operations. */
export type ModuleWith<Operation extends keyof Module> = Module & {
  [Name in Operation]-?: NonNullable<Module[Name]>;
};

/** One that takes a place in a layout. */
export type SizedModule = ModuleWith<'width' | 'height' | 'size'>;

/** One that makes other modules, and hands them their shares of the data and the properties. */
export type ContainerModule = SizedModule &
  ModuleWith<'parent' | 'config' | 'data' | 'properties' | 'modules'>;

/** The registered manifest as a module finds it. */
export interface ResolvedModuleManifest extends ModuleManifest {
  /** The default values as a new tree. */
  props(_?: null): PropertyTree;
  /**
   * A new module. It gets a context of its own within the given one, whose styles stand under the
   * class name. With true for the class name it shares the given context.
   */
  execute(
    context?: ModuleContext | null,
    className?: string | true | null,
    nodeName?: string | null,
    extras?: Readonly<Record<string, unknown>> | null,
  ): Module;
  properties?: PropertyDefinitions;
}

/** A class, or a function that answers the module. */
export type ModuleFactory =
  | (new (
      manifest: ResolvedModuleManifest,
      context: ModuleContext,
    ) => object)
  | ((manifest: ResolvedModuleManifest, context: ModuleContext) => object);
