/** The logical events and the statuses through which the behaviours select and highlight data points. */

import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type { DetailRequest } from '../tooltip/types.ts';
import type { SelectionConditions } from './SelectionTree.ts';

/** A data point: its node, or its id. In big-data mode there are only ids. */
export type Target = Element | string;
export type Targets = Target | readonly Target[];

export interface SelectionRequest {
  targets: string | readonly string[];
  /** In place of the chart's selection mode. */
  mode?: string;
  ctrlKeyPressed?: boolean;
  /** Where several can be selected, targets that all are already leave the selection. */
  deselectable?: boolean;
  /** The targets leave the selection, whatever the mode. */
  deselection?: boolean;
  /** With false the chart's listeners are not told. */
  fireEvents?: boolean;
  /** The categories or series that the targets make up, by "categoryAxis", "categoryAxis2" or "series". */
  ctx?: Readonly<Record<string, SelectionConditions | null | undefined>> | null;
}

export interface HoverRequest {
  targets: Targets;
  byKeyboard?: boolean;
}

export interface ClearRequest {
  /** Every point is to look as one that is left out of a selection. */
  isGray?: boolean;
  rangeSelection?: boolean | 'clear';
}

export interface SelectionDetailRequest
  extends Pick<DetailRequest, 'point' | 'forceStyle' | 'isAnchored'> {
  targets: readonly string[];
}

declare module '../../../../framework/interaction/events.ts' {
  interface InteractionEvents {
    processSelection: SelectionRequest;
    processHighlight: { targets: string | readonly string[] };
    processUnhighlight: object;
    /** Shows the detail of the selection if the first target is part of it, else hides that. */
    processMultipleSelectionTooltip: SelectionDetailRequest;
    dispatchDataEvent: { targets: readonly string[]; isSelected: boolean };
    /** The plot has drawn the points that were scrolled into view. */
    reRenderComplete: object;

    selectDataPoint: { targets: Targets; disableAnimation?: boolean };
    deselectDataPoint: { targets: Targets; isAnyOtherSelected: boolean };
    hoverOnDataPoint: HoverRequest;
    unhoverOnDataPoint: HoverRequest;
    clearPlot: ClearRequest;
  }

  interface InteractionStatuses {
    /** Those that a label or a legend item under the pointer stands for. */
    highlightedDataPoints: readonly string[];
    hoveringDataPoint: Element | null;
    hoveredDataPointId: string;
    /** A click has just deselected the point under the pointer, so that has no tooltip. */
    isHoveringDeselectedDataPoint: boolean;
    hoveringLegend: boolean;
    /** The last hover that hit a bar in big-data mode. */
    hoveringOnPlotEvent: LogicalEvent<'hover'> | null;
    /** A band marks a range of time, from one value of the domain to the other. */
    rangeSelection: boolean;
    rangeDomain: readonly number[] | null;
  }
}
