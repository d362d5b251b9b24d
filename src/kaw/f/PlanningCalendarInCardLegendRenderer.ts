/*
 * Renders the days up to the limit, fills what room is left with appointments, and ends with a
 * link that counts the rest.
 */
import PlanningCalendarLegendRenderer from '../m/PlanningCalendarLegendRenderer.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { PlanningCalendarInCardLegend as Legend } from './PlanningCalendarInCardLegend.ts';

/** One run of entries without headings: days first, then appointments. */
const PlanningCalendarInCardLegendRenderer = {
  ...PlanningCalendarLegendRenderer,

  renderItemsHeader(): void {},

  renderAdditionalContent(): void {},

  defineItemsLength(legend: Legend, count: number): number {
    return Math.min(count, legend.getVisibleLegendItemsCount());
  },

  renderAdditionalItems(rm: RendererInterface, legend: Legend): void {
    const items = legend.getAppointmentItems();
    // Negative where the days alone exceed the limit: with a limit of 2 and 3 days it is -1. No
    // appointment is shown then, and 4 appointments give 4 - -1 = 5 hidden entries, the third day
    // included.
    const room = legend.getVisibleLegendItemsCount() - legend.getItems().length;
    for (const item of items.slice(0, Math.max(room, 0))) {
      this.renderAppointmentItem(rm, legend, item);
    }
    if (items.length > room) {
      const more = legend._getMoreItemsText(items.length - room);
      this.renderLegendItem(rm, 'kawUiCalLegMoreText', more, []);
    }
  },
};

export default PlanningCalendarInCardLegendRenderer;
