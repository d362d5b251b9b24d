/*
 * Reads the controls of a calendar back into a static configuration. Each appointment, special
 * date and legend entry resolves its template from the manifest at its own binding context, the
 * rest of the section at the content. It covers what the bindings have created by the time of the
 * call, so the data has to be applied before.
 */
import type { Element } from '../../../core/Element.ts';
import type { DateRangeItem } from '../../../unified/DateRangeItem.ts';
import type { StaticConfiguration } from '../../manifest.ts';
import BindingResolver from '../../util/BindingResolver.ts';
import Utils from '../../util/Utils.ts';
import type { CalendarContent } from '../CalendarContent.ts';
import type { DatesSection } from './sections.ts';

/** What the native app draws: all appointments of the day, the special dates of the month, the legend. */
function describeCalendar(content: CalendarContent): StaticConfiguration {
  // The templates stay out of `section`, as their relative paths hold for an entry and not for the
  // content.
  const { item, specialDate, legendItem, data, ...section } = content.getParsedConfiguration();
  const { _oCalendar: calendar, _oLegend: legend } = content;
  const { date, maxItems, maxLegendItems, noItemsText, moreItems } = resolve(section, content);

  const items = content._getAppointmentsOfDay().map((appointment) => {
    const entry = withDates(item?.template, appointment);
    return entry.icon?.src
      ? { ...entry, icon: { ...entry.icon, src: appointment.getIcon() } }
      : entry;
  });
  const month = calendar._months.getShown();
  // An overlap is enough: 28 January to 3 February is in February too. Without an end the range is
  // one day, without a start it is left out.
  const isInMonth = (range: DateRangeItem) => {
    const { start, end = start } = range._getDays();
    return start && end && !start.isAfter(month.end) && !end.isBefore(month.start);
  };

  // `items` is not cut at `maxItems`, but `moreItems` comes only beyond it: with 2, a third
  // appointment brings it.
  return {
    items,
    specialDates: calendar
      .getSpecialDates()
      .filter(isInMonth)
      .map((range) => withDates(specialDate?.template, range)),
    legendItems: [...legend.getItems(), ...legend.getAppointmentItems()].map((entry) =>
      resolve(legendItem?.template ?? {}, entry),
    ),
    date: content._getSelectedDate()?.toISOString() ?? date,
    maxItems,
    maxLegendItems,
    noItemsText,
    ...(items.length > (Utils.toCount(maxItems) ?? Infinity) && { moreItems }),
  };
}

export default describeCalendar;

/** At the element's own entry of the data. */
function resolve<Part>(part: Part, element: Element): Part {
  return BindingResolver.resolveValue(part, element, element.getBindingContext()?.getPath(), true);
}

function withDates<Template extends DatesSection>(
  template: Template | undefined,
  range: DateRangeItem,
) {
  const resolved: Partial<Template> = resolve(template ?? {}, range);
  // These override the template's own dates, as `toLimit` may have moved them to the calendar's
  // first or last day.
  return {
    ...resolved,
    startDate: range.getStartDate()?.toISOString(),
    endDate: range.getEndDate()?.toISOString(),
  };
}
