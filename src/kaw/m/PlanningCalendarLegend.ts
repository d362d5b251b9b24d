/*
 * Extends a calendar legend with a second list of entries for appointments, with headings that
 * fall back to standard texts. The static lookup uses the same two lists to turn the type of an
 * appointment or a day into the text that the legend shows for it.
 */
import './library.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { CalendarAppointment } from '../ui/unified/CalendarAppointment.ts';
import { CalendarLegend } from '../ui/unified/CalendarLegend.ts';
import type { CalendarLegendItem } from '../ui/unified/CalendarLegendItem.ts';
import PlanningCalendarLegendRenderer from './PlanningCalendarLegendRenderer.ts';
import getText from './shared/getText.ts';

/** A legend that explains the types of appointments beside those of days. */
export class PlanningCalendarLegend extends CalendarLegend {
  static {
    declareClass(this, 'kaw.m.PlanningCalendarLegend', {
      metadata: {
        library: 'kaw.m',
        properties: {
          /** Without it a standard text; the empty text leaves the heading out. */
          itemsHeader: { type: 'string', defaultValue: null },
          appointmentItemsHeader: { type: 'string', defaultValue: null },
          columnWidth: { type: 'kaw.ui.core.CSSSize', defaultValue: 'auto' },
        },
        aggregations: {
          appointmentItems: {
            type: 'kaw.ui.unified.CalendarLegendItem',
            singularName: 'appointmentItem',
          },
        },
      },
      renderer: PlanningCalendarLegendRenderer,
    });
  }

  constructor(...args: Arguments<PlanningCalendarLegend>) {
    super(...args);
  }

  /** What the legend calls the type of an appointment or a day; else the type itself. */
  static findLegendItemForItem(
    legend: PlanningCalendarLegend | null | undefined,
    item: CalendarAppointment | { type: string },
  ): string {
    // The kind of item decides which list is searched, so the same type may have one text for
    // appointments and another for days.
    const [type, entries] =
      item instanceof CalendarAppointment
        ? [item.getType(), legend?.getAppointmentItems()]
        : [item.type, legend?.getItems()];
    // If an appointment has the type 'A' and an entry for it says 'Meeting', the result is
    // 'Meeting'; without a legend or a matching entry it is 'A'. Of several entries with the same
    // type the first counts, and an entry with an empty text yields the empty text.
    return entries?.find((entry) => entry.getType() === type)?.getText() ?? type;
  }

  override init(): void {
    super.init();
    this.addStyleClass('kawMPlanCalLegend');
  }

  _getItemsHeader(): string {
    // `??` and not `||`, which would replace an empty heading by the standard text and make it
    // impossible to leave the heading out.
    return this.getItemsHeader() ?? getText('PLANNING_CALENDAR_LEGEND_ITEMS_HEADER');
  }

  _getAppointmentItemsHeader(): string {
    return (
      this.getAppointmentItemsHeader() ??
      getText('PLANNING_CALENDAR_LEGEND_APPOINTMENT_ITEMS_HEADER')
    );
  }

  _getAllItems(): CalendarLegendItem[] {
    // The order is standard entries, appointments, then days. The result is a new array, so
    // changing it does not alter the legend.
    return [...this._getStandardEntries(), ...this.getAppointmentItems(), ...this.getItems()];
  }
}

export default PlanningCalendarLegend;
