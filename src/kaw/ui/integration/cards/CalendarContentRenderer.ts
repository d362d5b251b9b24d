/*
 * Writes the HTML of a calendar card: the calendar and its legend on the left, the appointments of
 * one day on the right. The content supplies the day, its appointments and how many may be shown.
 * Only the appointments picked from these are passed down, from the list to the row to the
 * appointment's own element. The accessible name of an appointment is a list of ids, so the
 * elements that carry those ids must be written in the same pass, under the same names.
 */
import type { CalendarAppointmentInCard as Appointment } from '../../../f/CalendarAppointmentInCard.ts';
import { DateFormat } from '../../core/format/DateFormat.ts';
import { InvisibleText } from '../../core/InvisibleText.ts';
import type { AccessibilityValues } from '../../core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import type { CalendarLegendItem } from '../../unified/CalendarLegendItem.ts';
import CalendarLegendRenderer from '../../unified/CalendarLegendRenderer.ts';
import CalendarUtils from '../../unified/calendar/CalendarUtils.ts';
import getText from '../../unified/getText.ts';
import cardText from '../util/cardText.ts';
import BaseContentRenderer from './BaseContentRenderer.ts';
import type { CalendarContent } from './CalendarContent.ts';
import dayAgenda from './calendar/dayAgenda.ts';

const CalendarContentRenderer = {
  ...BaseContentRenderer,

  // Both columns are written by hand around controls that the content owns, so each `openStart`
  // here needs its `close`.
  renderContent(rm: RendererInterface, content: CalendarContent): void {
    const id = content.getId();
    const ofDay = content._getAppointmentsOfDay();
    // The full list is kept beside the picked one, as the comparison of their lengths decides on
    // the button below.
    const visible = dayAgenda.pickVisible(ofDay, content._getDay(), content._countVisible(ofDay));

    rm.openStart('div', `${id}card-group`).class('kawFCalCard').attr('role', 'group');
    rm.attr('aria-label', cardText('CARDS_CALENDAR')).openEnd();
    rm.openStart('div', `${id}card-layout`).class('kawFCalCardLayout').openEnd();

    rm.openStart('div', `${id}left-side`).class('kawFCalCardLeftSide').openEnd();
    rm.renderControl(content._oCalendar);
    rm.openStart('div', `${id}card-legend`).attr('aria-label', cardText('CARDS_CALENDAR_LEGEND'));
    rm.openEnd().renderControl(content._oLegend).close('div');
    renderText(rm, 'kawFCalCardLineSeparator', '');
    rm.close('div');

    rm.openStart('div', `${id}right-side`).class('kawFCalCardRightSide').openEnd();
    this.renderAppointments(rm, content, visible);
    // With 5 appointments of which 3 are visible the button is rendered; with 3 of 3 it is not.
    if (ofDay.length > visible.length) {
      rm.renderControl(content.getAggregation('_moreButton'));
    }
    // These close the right side, the layout and the group, in this order.
    rm.close('div').close('div').close('div');
  },

  renderAppointments(
    rm: RendererInterface,
    content: CalendarContent,
    visible: Appointment[],
  ): void {
    rm.openStart('div', `${content.getId()}appointments-list`).class('kawFCalCardAppList');
    rm.attr('role', 'list').attr('aria-label', cardText('CARDS_CALENDAR_APPOINTMENTS')).openEnd();
    // While the day is not known yet, the list stays empty without a text, so that the card does
    // not claim a free day too early. An empty text of the content gives way to the default one.
    if (visible.length === 0 && content._isDayKnown()) {
      const text = content.getNoAppointmentsText() || cardText('CARDS_CALENDAR_NO_APPOINTMENTS');
      renderText(rm, 'kawFCalCardNoItemsText', text);
    }
    // The current appointment is sought among the visible ones and compared by identity, so a
    // current one that was not picked marks no row.
    const current = dayAgenda.findCurrent(visible, content._getDay());
    for (const appointment of visible) {
      this.renderAppointment(rm, content, appointment, appointment === current);
    }
    rm.close('div');
  },

  renderAppointment(
    rm: RendererInterface,
    content: CalendarContent,
    appointment: Appointment,
    isCurrent: boolean,
  ): void {
    // The times are asked for in relation to the shown day, whereas the hidden description gives
    // the full start and end dates.
    const day = content._getDay().toLocalJSDate();
    const { start, end } = appointment._getDateRangeIntersectionText(
      day,
      content.getUse12HourFormat(),
    );

    rm.openStart('div').class('kawUiCalendarAppContainer').attr('role', 'listitem');
    rm.class(isCurrent ? 'kawUiCalendarAppCurrent' : '').openEnd();
    rm.openStart('div').class('kawUiCalendarAppContainerLeft').openEnd();
    renderText(rm, 'kawUiCalendarAppStart', start);
    renderText(rm, 'kawUiCalendarAppEnd', end);
    rm.close('div');
    rm.openStart('div').class('kawUiCalendarAppContainerRight').openEnd();
    this._renderAppointment(rm, appointment);
    rm.close('div');
    // Written beside the appointment's element but in the same list item; `getAccProps` refers to
    // it by its id.
    this.renderAdditionalAriaLabel(rm, content, appointment);
    rm.close('div');
  },

  /** As the appointment's own element, so that taps and keys reach it. */
  _renderAppointment(rm: RendererInterface, appointment: Appointment): void {
    const type = appointment.getType();
    const lines = linesOf(appointment);

    rm.openStart('div', appointment).class('kawUiCalendarApp');
    // Only a clickable appointment can be reached with the Tab key.
    if (appointment.getClickable()) {
      rm.attr('tabindex', '0');
    } else {
      rm.class('kawUiCalendarAppDisabled');
    }
    // The type becomes part of the class: "Type01" gives "kawUiCalendarAppType01", while "None"
    // adds nothing.
    rm.class(type === 'None' ? '' : `kawUiCalendarApp${type}`);
    // Covers a title alone, a text alone, and neither of them.
    rm.class(lines.length < 2 ? 'kawUiCalendarAppOneLine' : '');
    rm.accessibilityState(appointment, this.getAccProps(appointment)).openEnd();

    rm.openStart('div').class('kawUiCalendarAppCont').openEnd();
    if (appointment.getIcon()) {
      const attributes = { id: appointment.getId('Icon'), role: 'img', title: null };
      rm.icon(appointment.getIcon(), 'kawUiCalendarAppIcon', attributes);
    }
    rm.openStart('div').class('kawUiCalendarAppTitleWrapper').openEnd();
    // The name of a line serves both as the suffix of its id and as the end of its class, such as
    // "kawUiCalendarAppTitle".
    for (const [name, text] of lines) {
      rm.openStart('span', appointment.getId(name)).class(`kawUiCalendarApp${name}`).openEnd();
      rm.text(text).close('span');
    }
    rm.close('div').close('div').close('div');
  },

  // The order of the ids is the order of reading. A selected appointment with a title and no text
  // gets four: the static word for an appointment, its description, its title, and the static word
  // for being selected. The selection is thus told by the label, and `selected` itself is null.
  getAccProps(appointment: Appointment): AccessibilityValues {
    const ids = [
      staticId('APPOINTMENT'),
      appointment.getId('Descr'),
      ...linesOf(appointment).map(([name]) => appointment.getId(name)),
      ...(appointment.getSelected() ? [staticId('APPOINTMENT_SELECTED')] : []),
    ];
    return { labelledby: { value: ids.join(' '), append: true }, selected: null };
  },

  renderAdditionalAriaLabel(
    rm: RendererInterface,
    content: CalendarContent,
    appointment: Appointment,
  ): void {
    const time = CalendarUtils._getLocaleData().getTimePattern('medium');
    // The quotes keep "at" a literal word; without them its letters would be read as pattern
    // symbols.
    const format = DateFormat.getDateTimeInstance({ pattern: `EEEE dd/MM/yyyy 'at' ${time}` });
    const tell = (key: string, date: Date | null) =>
      date && `${getText(key)}: ${format.format(date)}`;
    const type = appointment.getType();
    // A missing date yields null and the type "None" yields false, and both are filtered out
    // below. With only a start date, the text is that one part without any "; ".
    const parts = [
      tell('CALENDAR_START_TIME', appointment.getStartDate()),
      tell('CALENDAR_END_TIME', appointment.getEndDate()),
      type !== 'None' && this.getAriaTextForType(type, content._oLegend.getAppointmentItems()),
    ];
    rm.openStart('span', appointment.getId('Descr')).class('kawUiInvisibleText').openEnd();
    rm.text(parts.filter(Boolean).join('; ')).close('span');
  },

  // The first legend item of this type lends its text, so the reader hears what the legend shows.
  // Without such an item, or if its text is empty, the general name of the type is used.
  getAriaTextForType(type: string, legendItems: CalendarLegendItem[]): string | undefined {
    const named = legendItems.find((item) => item.getType() === type);
    return named?.getText() || CalendarLegendRenderer.getTypeAriaText(type);
  },
};

export default CalendarContentRenderer;

/**
 * Title comes before text, and an empty one is left out. Rendering and labelling both go by this
 * list, so the label names no line that was not written.
 */
function linesOf(appointment: Appointment): [name: string, text: string][] {
  const lines = { Title: appointment.getTitle(), Text: appointment.getText() };
  return Object.entries(lines).filter(([, text]) => text);
}

/**
 * The div is written for an empty text too, which is how the separator line is made.
 */
function renderText(rm: RendererInterface, styleClass: string, text: string): void {
  rm.openStart('div').class(styleClass).openEnd().text(text).close('div');
}

function staticId(key: string): string {
  return InvisibleText.getStaticId('kaw.ui.unified', key);
}
