/** The rows of a chart's tooltip, and the records with which it is asked for and shown. */
import type { Point } from '../../../../framework/interaction/events.ts';
import type { PropertyManager } from '../../../../framework/property/PropertyManager.ts';
import type { Alignment } from '../AlignToUtil.ts';

export type TooltipProperties = Pick<PropertyManager, 'get'>;

/** "infoMode" tells of a point that the pointer is over, "actionMode" of a selection. */
export type TooltipMode = 'infoMode' | 'actionMode';

/** In client coordinates. */
export interface TooltipPosition extends Point {
  /** Puts the tooltip beside an element, wherever the point is. */
  alignTo?: Alignment | Alignment[];
  offset?: Partial<Point>;
  /** The side of the point on which the tooltip of an area chart opens. */
  direction?: string;
}

/** The date of a time, and its time of day where that is told. */
export interface TimeText {
  day?: string;
  time?: string | null;
}

export interface TimeTexts {
  getFormatTimeValue(value: number | string): TimeText;
}

/** One field of a data point. */
export interface TooltipRow {
  id?: string;
  name?: string;
  type?: 'Dimension' | 'Measure';
  /** As the data has it; once formatted, a text or a `TimeText`. */
  value?: unknown;
  /** A measure that the data holds as a text. */
  strValue?: string | null;
  formatString?: string | string[];
  unit?: string;
  /** A member's display text, which comes with its raw value. */
  'value.d'?: string;
  'value.v'?: unknown;
  /** Of a value that is a share too. */
  bothValue?: { value: unknown; percentage?: number; primaryKey: 'value' | 'percentage' };
  /** The name that a style rule gives the field. */
  dataName?: string;
  /** The total at the end of a waterfall's period. */
  recap?: boolean;
  color?: string | null;
  /** The time of a data point. */
  bValueDate?: boolean;
  /** An end of the selected range. */
  bTimeRange?: boolean;
  /** Writes the time, unless a format string does. */
  timeAxis?: TimeTexts | null;
}

export interface TooltipRows extends Array<TooltipRow> {
  /** The places of the rows that hold times. */
  timeDimensions?: number[];
  /** The place, among the measures, of one that holds a time stamp. */
  timeMeasure?: number;
  rangeSelectionStage?: 'inLasso' | 'lassoEnd';
  /** Of an extended combination: how the point's series is drawn. Not enumerable. */
  seriesType?: unknown;
}

/** A data point: its node, its id where it has none, or its context. */
export type TooltipTarget = Element | string | number | { context: Record<string, unknown> };

export type TooltipColors = Record<
  | 'background'
  | 'border'
  | `${'dimension' | 'measure'}${'Label' | 'Value'}`
  | 'separationLine'
  | 'footerLabel'
  | 'closeButtonBackground'
  | 'closeButtonBorder',
  string | undefined
>;

/** What the popup is shown with. */
export interface TooltipRecord {
  /** Without rows only the number of selected points is shown. */
  data?: TooltipRows;
  /** Holds the popup. */
  container: HTMLElement;
  /** The container that the chart's user has given. */
  root?: HTMLElement;
  mode?: TooltipMode;
  position?: TooltipPosition;
  isAnchored?: boolean;
  /** CSS values by their names, which lie over the popup's own. */
  forceStyle?: Record<string, string>;
  selectedNumber?: number;
}

/** The data of the events that show and hide the tooltip. */
export interface DetailRequest {
  /** None for several points. */
  target?: Element | string | number | null;
  mode?: TooltipMode;
  point?: TooltipPosition;
  /** What the user did, which decides when the tooltip follows. Without one it does so at once. */
  action?: 'select' | 'deselect' | 'hover' | 'interrupt';
  isAnchored?: boolean;
  forceStyle?: Record<string, string>;
  /** The selected range is complete. */
  bLassoEnd?: boolean;
  /** Where tooltips are reported and not drawn: it is the one that follows the pointer. */
  type?: 'instantTooltip';
  originalEvent?: Event;
}

declare module '../../../../framework/interaction/events.ts' {
  interface InteractionEvents {
    showDetail: DetailRequest;
    hideDetail: DetailRequest;
    showTooltipHoverOnPlot: DetailRequest;
    hideTooltipHoverOnPlot: DetailRequest;
    showTooltipClickBigData: DetailRequest;
    hideTooltipClickBigData: DetailRequest;
    /** Answered in the status "tooltipData". */
    extractTooltipData: { target: TooltipTarget };
  }

  interface InteractionStatuses {
    /** Of the tooltip that is shown. */
    tooltipMode: TooltipMode | null;
    tooltipData: TooltipRows;
  }
}
