/*
 * Adds headings and a second list, the appointment items, to what the spread-in calendar legend
 * renderer writes. The day entries, which are items plus standard items, decide whether a heading
 * or a dividing line is needed. The methods reach each other and the inherited ones through
 * `this`, so they have to be called on the renderer object.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { CalendarLegendItem } from '../ui/unified/CalendarLegendItem.ts';
import CalendarLegendRenderer from '../ui/unified/CalendarLegendRenderer.ts';
import type { PlanningCalendarLegend } from './PlanningCalendarLegend.ts';

const CIRCLE = ['kawUiUnifiedLegendSquareColor', 'kawMPlanCalLegendAppCircle'];

const PlanningCalendarLegendRenderer = {
  ...CalendarLegendRenderer,

  renderItemsHeader(rm: RendererInterface, legend: PlanningCalendarLegend): void {
    if (legend._getItemsHeader() && hasDayEntries(legend)) {
      renderHeading(rm, legend._getItemsHeader());
    }
  },

  renderAppointmentsItemsHeader(rm: RendererInterface, legend: PlanningCalendarLegend): void {
    // Without appointments there is nothing to head or to divide, whatever header text is set.
    if (legend.getAppointmentItems().length === 0) {
      return;
    }
    if (legend._getAppointmentItemsHeader()) {
      renderHeading(rm, legend._getAppointmentItemsHeader());
    } else if (hasDayEntries(legend)) {
      // With no header text, a bare line still keeps the appointments apart from the day entries
      // above.
      renderSeparator(rm);
    }
  },

  renderAdditionalContent(rm: RendererInterface, legend: PlanningCalendarLegend): void {
    this.renderAppointmentsItemsHeader(rm, legend);
    // Leaves its element open for the items; the `close` at the end of this method matches it.
    this.openItems(rm, legend);
    legend.getAppointmentItems().forEach((item, index, items) => {
      // Positions count from 1, so the first of three items gets 1 and 3.
      this.renderAppointmentItem(rm, legend, item, index + 1, items.length);
    });
    rm.close('div');
  },

  renderAppointmentItem(
    rm: RendererInterface,
    legend: PlanningCalendarLegend,
    item: CalendarLegendItem,
    position?: number,
    count?: number,
  ): void {
    const typeClass = this.getTypeClass(legend._getItemType(item, legend.getAppointmentItems()));
    this.renderLegendItem(rm, typeClass, item, CIRCLE, position, count);
  },
};

export default PlanningCalendarLegendRenderer;

function hasDayEntries(legend: PlanningCalendarLegend): boolean {
  return legend.getItems().length + legend.getStandardItems().length > 0;
}

function renderHeading(rm: RendererInterface, text: string): void {
  rm.openStart('div').class('kawMPlanCalLegendHeader').attr('role', 'listitem');
  rm.attr('aria-level', '3').openEnd().text(text).close('div');
  renderSeparator(rm);
}

function renderSeparator(rm: RendererInterface): void {
  rm.openStart('div').attr('role', 'listitem').openEnd().voidStart('hr').voidEnd().close('div');
}
