/** What a colour legend lays out and draws. Lengths are pixels. */
import type { DimensionValue } from '../../../framework/chartmodel/types.ts';
import type { ShapeOptions } from '../../../framework/common/mark/drawGraph.ts';
import type { LegendItem } from '../../../framework/scale/legend/types.ts';
import type { Point, Size } from '../contracts.ts';

/** The room that a legend is offered. A missing maximum is the size itself. */
export interface Offer extends Size {
  maxWidth?: number;
  maxHeight?: number;
}

/** A name, or the members that name a series. The callback rewrites their joined text. */
export type ItemValue = string | (DimensionValue[] & { callback?(text: string): string });

/** What an item shows. */
export interface Entry
  extends Pick<
    LegendItem,
    'shape' | 'cls' | 'pattern' | 'lineColor' | 'lineType' | 'seriesShape' | 'bulletClass'
  > {
  id: number;
  val: ItemValue;
  /** The lines of a wrapped label are a list. */
  text: string | string[];
  ctx: LegendItem['context'];
  color?: string;
  isSemantic?: boolean;
}

/** An entry with its place. It is the datum of the item's group. */
export interface DomainItem extends Entry {
  textSize: { width: number };
  line: number;
  labelWidth: number;
  itemWidth: number;
  colIndex: number;
  rowIndex: number;
  pos: Point;
}

/** The sizes that all items share. Offsets are from an item's own origin. */
export interface ItemMetrics {
  eachRowHeight: number;
  /** Of every item where all are equally wide, and of the widest at the side of the chart. */
  eachItemWidth: number;
  /** The width of an item besides its label. */
  miscWidth: number;
  paddingWidth: number;
  maxTextWidth: number;
  minTextWidth: number;
  ellipsisItemWidth: number;
  textHeight: number;
  markerSize: number;
  markerMarginRight: number;
  textX: number;
  textY: number;
  shapeX: number;
  shapeY: number;
  postRenderX: number;
  postRenderY: number;
  /** Of all labels together. */
  lines: number;
  maxRowCount: number;
  availableLabelCount: number;
}

export interface ContentDomain extends Required<Offer>, ItemMetrics {
  items: DomainItem[];
  /** How many lines a label may have. */
  wrap: number;
  /** How many items were taken from the scale. */
  len: number;
  /** The last item of a rule before those of the series, or -1; and the gap behind it. */
  _intervalIndex: number;
  _intervalLen: number;
  columnCount: number;
  rowCount: number;
  /** How many of the items have room, and where the dots stand for the others. */
  shownCount: number;
  overflowAt: Point | null;
  /** From the left end of the shown items to their right end. */
  extent: number;
}

export interface SymbolOptions extends ShapeOptions {
  lineColor?: string;
  lineWidth?: number;
  lineType?: string;
  seriesShape?: string;
}

export interface ItemInfo {
  eventLayerWidth: number;
  /** The room for the label. */
  expectedWidth: number;
  shapeOptions: SymbolOptions;
}
