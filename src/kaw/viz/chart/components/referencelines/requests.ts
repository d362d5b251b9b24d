/*
 * Typed contract between a plot and its reference line drawing. A request carries the target
 * selection, the visible size and the axis handlers, while its props carry the line settings and
 * the scaled size. The keys of `line` are matched with the handlers' ids, which ties each list of
 * lines to an axis.
 */
import type DataModel from '../../../framework/chartmodel/DataModel.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import type PropertyManager from '../../../framework/property/PropertyManager.ts';
import type { Point, Size } from '../contracts.ts';
import type BasePlot from '../plots/BasePlot.ts';
import type { AxisHandler } from '../plots/handlers/AxisHandler.ts';
import type { DefaultStyle, LineSettings } from './types.ts';

/** What a plot hands to the renderer of its reference lines. */

export interface ReferenceLineSettings {
  defaultStyle?: DefaultStyle;
  /** By the id of their axis. */
  line?: Record<string, (LineSettings | null)[] | null | undefined> | null;
}

export interface ReferenceLineProps {
  referenceLine: ReferenceLineSettings;
  /**
   * Pixels added once a share of realSize is taken, which brings a position into the visible width
   * and height.
   */
  offset: Point;
  realSize: Size;
  textAnchor: string | null;
  ellipsisOptions: { reverseDots: boolean; needRealLength: boolean };
  [axisColor: `${string}Color`]: string | undefined;
}

export interface ReferenceLineRequest extends Size {
  dataModel: DataModel | undefined;
  xHandlers: readonly AxisHandler[];
  yHandlers: readonly AxisHandler[];
  props: ReferenceLineProps;
  selection: Selection;
  isPercentage: boolean;
  originalProps: PropertyManager;
  plotInstance: BasePlot;
  clipPath: SVGClipPathElement | undefined;
}
