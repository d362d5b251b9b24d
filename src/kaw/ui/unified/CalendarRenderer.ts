/** The renderers of derived calendars spread this and replace steps. */
import type { AccessibilityValues } from '../core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import type { Calendar } from './Calendar.ts';
import getText from './getText.ts';

/**
 * render reaches the other steps through `this`, so a step replaced in an object that spreads this
 * one is the step that runs. For the same reason render has to be called as a method of its
 * object.
 */
const CalendarRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, calendar: Calendar): void {
    rm.openStart('div', calendar).class('kawUiCal');
    rm.class(calendar._months.getAll().length > 1 ? 'kawUiCalMulti' : '');
    rm.class(calendar._getSecondaryCalendarType() ? 'kawUiCalSecType' : '');
    rm.class(calendar.getWidth() ? 'kawUiCalWidth' : '').style('width', calendar.getWidth());
    const tooltip = calendar.getTooltip_AsString();
    if (tooltip) {
      rm.attr('title', tooltip);
    }
    rm.accessibilityState(calendar, this.getAccessibilityValues()).openEnd();

    rm.renderControl(calendar.getAggregation('header'));
    rm.openStart('div', calendar.getId('content')).class('kawUiCalContent');
    rm.class(calendar._months.getColumns() === 1 ? 'kawUiCalContentSingle' : '').openEnd();
    this.renderContent(rm, calendar);
    rm.close('div');

    // The button needs a listener for `cancel`, and a calendar can still suppress it with its
    // flag. Type `button` keeps it from submitting a surrounding form, and tabindex -1 takes it
    // out of the tab order.
    if (!calendar._bSkipCancelButtonRendering && calendar.hasListeners('cancel')) {
      rm.openStart('button', calendar.getId('cancel')).class('kawUiCalCancel');
      rm.attr('type', 'button').attr('tabindex', '-1').openEnd();
      rm.text(this.getCancelText()).close('button');
    }
    this.renderCalContentAndArrowsOverlay(rm, calendar, calendar.getId());
    rm.close('div');
  },

  getAccessibilityValues(): AccessibilityValues {
    return { role: 'group', roledescription: getText('CALENDAR_DIALOG') };
  },

  getCancelText(): string {
    return getText('CALENDAR_CANCEL');
  },

  /** The header of a second month stands above that month. */
  renderContent(rm: RendererInterface, calendar: Calendar): void {
    // Mode 0 shows all months. In the other modes only the current view is written, so `others` is
    // empty and the loop below does nothing. With two months in mode 0 the order is first month,
    // second header, second month.
    const [first, ...others] =
      calendar._iMode === 0 ? calendar._months.getAll() : [calendar._getCurrentView()];
    rm.renderControl(first).renderControl(calendar.getAggregation('secondMonthHeader'));
    for (const month of others) {
      rm.renderControl(month);
    }
  },

  /** Covers the calendar while a derived one shows the pickers in a popup. */
  renderCalContentAndArrowsOverlay(rm: RendererInterface, calendar: Calendar, id: string): void {
    // Both conditions must hold: a popup for the pickers and a mode above 0. Otherwise the element
    // is still written, but with display `none`.
    const isCovered = calendar._getSucessorsPickerPopup() && calendar._iMode > 0;
    rm.openStart('div', `${id}-contentOver`).class('kawUiCalContentOver');
    rm.style('display', isCovered ? null : 'none')
      .openEnd()
      .close('div');
  },
};

export default CalendarRenderer;
