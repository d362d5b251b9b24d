/** Binds appointments, special dates and legend entries to the data. Each binding owns its template. */
import { CalendarAppointmentInCard } from '../../../../f/CalendarAppointmentInCard.ts';
import type { ManagedObject } from '../../../base/ManagedObject.ts';
import { Filter } from '../../../model/Filter.ts';
import { CalendarLegendItem } from '../../../unified/CalendarLegendItem.ts';
import { SpecialDateItem } from '../../../unified/SpecialDateItem.ts';
import applyManifestValues from '../../util/applyManifestValues.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import { DataFeed } from '../../util/DataFeed.ts';
import type { CalendarContent } from '../CalendarContent.ts';
import type {
  AppointmentSection,
  DatesSection,
  LegendItemSection,
  Repeated,
  SpecialDateSection,
} from './sections.ts';
import toLimit from './toLimit.ts';

/**
 * The keys are aggregations of the legend, the values what an entry's `category` has to contain to
 * get there. An entry with "calendar, appointment" passes both filters and stands in both lists.
 */
const LEGEND_CATEGORIES = { items: 'calendar', appointmentItems: 'appointment' };

const bindSections = {
  appointments(
    content: CalendarContent,
    { path, template = {} }: Repeated<AppointmentSection>,
  ): void {
    const { title, text, type, icon, actions } = template;
    // The formatter is fetched at each formatting, not when the binding is made. Without one the
    // icon has no source.
    const formatSrc = (source: string) => content.getIconFormatter()?.formatSrc(source);
    const appointment = applyManifestValues(new CalendarAppointmentInCard(), {
      title,
      text,
      type,
      ...datesOf(template),
      icon: BindingHelper.formattedProperty(icon?.src, formatSrc),
    });
    // Goes onto the template before `bind`, which hands it to the aggregation or destroys it.
    content.getActions()?.attach({
      area: 'ContentItem',
      actions,
      control: content,
      actionControl: appointment,
      enabledPropertyName: 'clickable',
      enabledPropertyValue: true,
      disabledPropertyValue: false,
    });
    bind(content, content, 'appointments', path, appointment);
  },

  specialDates(
    content: CalendarContent,
    { path, template = {} }: Repeated<SpecialDateSection>,
  ): void {
    // The dates come last, so that their bindings with `toLimit` replace the plain ones of the
    // template.
    const item = applyManifestValues(new SpecialDateItem(), { ...template, ...datesOf(template) });
    bind(content, content._oCalendar, 'specialDates', path, item);
  },

  legend(content: CalendarContent, { path, template = {} }: Repeated<LegendItemSection>): void {
    for (const [name, category] of Object.entries(LEGEND_CATEGORIES)) {
      // Each round needs an item of its own: `bind` gives the template to one aggregation or
      // destroys it, so a second round could not use it again.
      const item = applyManifestValues(new CalendarLegendItem(), {
        text: template.text,
        type: template.type,
      });
      bind(content, content._oLegend, name, path, item, [
        new Filter('category', 'Contains', category),
      ]);
    }
  },
};

export default bindSections;

function datesOf({ startDate, endDate }: DatesSection) {
  return {
    startDate: BindingHelper.formattedProperty(startDate, toLimit),
    endDate: BindingHelper.formattedProperty(endDate, toLimit),
  };
}

/** Not through the base content, which would count all appointments as the card's visible items. */
function bind(
  content: CalendarContent,
  target: ManagedObject,
  name: string,
  ownPath: string | undefined,
  template: ManagedObject,
  filters: Filter[] = [],
): void {
  // An empty path in the section counts as none and falls back to the items path of the content.
  // That one may itself be '', the content's own context, so only undefined means that there is
  // nothing to bind.
  const path = ownPath
    ? DataFeed.pathOf({ path: ownPath }, content.getCardInstance())
    : content._data.getItemsPath();
  if (path === undefined) {
    // No binding takes the template over here, so nothing else would destroy it.
    template.destroy();
  } else {
    target.bindAggregation(name, { path, template, templateShareable: false, filters });
  }
}
