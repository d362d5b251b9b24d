/** The events that the keyboard and the screen reader answer, and the statuses that hold the focus. */
import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import type Selection from '../../../../framework/common/svg/Selection.ts';
import type { ElementId } from '../../../components/accessibility/types.ts';
import type { ZoneNumber } from './Zones.ts';

export interface ChartNodesData {
  /** Gets the focus, and names what describes the chart. */
  rootContainer: Selection;
  rootElement: Selection;
  /** Begins every id that is written into the chart. */
  chartAppId: string;
}

declare module '../../../../framework/interaction/events.ts' {
  interface InteractionEvents {
    /** The chart has been drawn, and may get the focus. */
    focusOnChart: ChartNodesData;
  }

  interface InteractionStatuses {
    tabOrder: ZoneNumber;
    /** These are held, since a plot that scrolls takes nodes out of the document and back. */
    focusMarks: readonly Element[];
    describedElement: SVGElement;
    keyArrowHoveredDataPoint: Element | null;
    /** By its members the point is found again in new data. */
    keyboardFocusedPoint: { id: string; members: DataContext };
    keyArrowHoveredCategoryLabel: Element | null;
    keyArrowHoveredCategory2Label: Element | null;
    keyArrowHoveredTimeLabel: Element | null;
    keyArrowHoveredLegendLabel: Element | null;
    hoveredCategoryLabelId: ElementId | null;
    hoveredCategory2LabelId: ElementId | null;
    hoveredTimeLabelId: ElementId | null;
    hoveredLegendLabelId: ElementId | null;
    hoveredRadarLabelId: ElementId | null;
  }
}
