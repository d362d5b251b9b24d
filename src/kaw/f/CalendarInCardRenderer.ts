/*
 * Adapts the inherited calendar renderer to a card by replacing its accessibility values, its
 * cancel text and its content, which here is the current view alone. The entries after the spread
 * win over the inherited ones of the same name.
 */
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import CalendarRenderer from '../ui/unified/CalendarRenderer.ts';
import type { CalendarInCard } from './CalendarInCard.ts';
import getText from './getText.ts';

const CalendarInCardRenderer = {
  ...CalendarRenderer,

  /** The card names the calendar. */
  getAccessibilityValues(): AccessibilityValues {
    return { labelledby: { value: '', append: false } };
  },

  getCancelText(): string {
    return getText('CALENDAR_CANCEL');
  },

  renderContent(rm: RendererInterface, calendar: CalendarInCard): void {
    rm.renderControl(calendar._getCurrentView());
  },
};

export default CalendarInCardRenderer;
