/** What the chart popover is told: the selection of a chart, and the actions to offer for it. */
import type { PartColors } from '../../../chart/behavior/config/tooltip/buildEventGraphicInfo.ts';
import type { PointEntries, PointEntry } from '../common/utils/FormatDataUtil.ts';

export interface TooltipDataRow extends PointEntry {
  name?: string;
  /** The text to show for a dimension's member. */
  'value.d'?: string;
}

export interface LineInfo {
  lineColor?: string;
  lineType?: string;
}

export interface Stroke {
  visible?: boolean;
  color?: string;
}

export interface ContentData {
  /** Dimensions, then measures. Missing where no single point is meant. */
  val?: (TooltipDataRow[] & PointEntries) | null;
  /** A record where the point has a colour for each of its parts. */
  color?: string | PartColors;
  shape?: string;
  /** How the series is drawn, such as "line". */
  type?: string;
  lineInfo?: LineInfo;
  stroke?: Stroke;
  pattern?: string;
  selectByTimeAxisGroup?: boolean;
  isTimeSeries?: boolean;
}

export interface ChartPopoverOptions {
  data: ContentData;
  selectedValues: number;
  /** The node of the data point; none where that lies outside the visible plot. */
  target?: Element | null;
  /** Of the pointer, where the details follow it. */
  point?: { x: number; y: number };
  timeTooltipData?: TooltipDataRow[];
}

export interface SubActionItem {
  text?: string;
  press?(): void;
}

export interface ChartPopoverActionItem extends SubActionItem {
  /** "action", or "navigation" for one that leads to its children. Others are left out. */
  type: string;
  children?: SubActionItem[];
}
