/*
 * Writes the scroller as a span with two buttons and a label area. The button ids are what the
 * scroller's onclick compares with, and the label area is what it focuses.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { DateRangeScroller } from './DateRangeScroller.ts';
import tooltipDescription from './daterange/tooltipDescription.ts';
import getText from './util/getText.ts';

const CLASS = 'kawSuiteUiCommonsDateRangeScroller';

const DateRangeScrollerRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, scroller: DateRangeScroller): void {
    // Focusable by script only; the label area below is the tab stop.
    rm.openStart('span', scroller).class(CLASS).attr('tabindex', '-1').openEnd();
    tooltipDescription.write(rm, scroller);
    writeButton(rm, scroller, 'decrement', 'PREV');
    writeButton(rm, scroller, 'increment', 'NEXT');

    rm.openStart('span', scroller.getId('labelarea')).attr('tabindex', '0');
    rm.accessibilityState(scroller, {
      role: 'list',
      live: 'assertive',
      describedby: tooltipDescription.idsOf(scroller),
    });
    rm.openEnd();
    rm.renderControl(scroller._oDateRangeLabel).close('span').close('span');
  },
};

export default DateRangeScrollerRenderer;

function writeButton(
  rm: RendererInterface,
  scroller: DateRangeScroller,
  direction: 'decrement' | 'increment',
  text: string,
): void {
  const arrow = direction === 'decrement' ? 'DecBtnArrow' : 'IncBtnArrow';
  rm.openStart('a').openEnd();
  // The id sits on the inner span, which makes that span the event target: 'decrement' gives the
  // suffix decrementScrollButton.
  rm.openStart('span', scroller.getId(`${direction}ScrollButton`));
  rm.attr('title', getText(`DATERANGESCROLLER_${text}_TEXT`));
  rm.class(`${CLASS}ScrollBtn`)
    .class(CLASS + arrow)
    .openEnd()
    .close('span')
    .close('a');
}
