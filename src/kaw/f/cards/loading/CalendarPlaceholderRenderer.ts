/*
 * Draws a left side with a shimmering calendar block and the legend, and then a right side with
 * the appointments. Both lists repeat their items up to a count passed through blocks.limit, and
 * the templates decide what an item contains. Plain rows come from the list renderer, whose
 * members are spread in.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import blocks from './blocks.ts';
import type { CalendarPlaceholder } from './CalendarPlaceholder.ts';
import ListPlaceholderRenderer from './ListPlaceholderRenderer.ts';

/**
 * Taken from the list renderer by name, because the property of the same name on this renderer
 * holds the calendar's class.
 */
const LIST = ListPlaceholderRenderer.CSS_CLASS_PLACEHOLDER;

const CalendarPlaceholderRenderer = {
  ...ListPlaceholderRenderer,
  CSS_CLASS_PLACEHOLDER: 'kawFCardContentCalendarPlaceholder',

  // The left side stays open until the legend is drawn, while the calendar block inside it is
  // closed at once.
  renderContent(placeholder: CalendarPlaceholder, rm: RendererInterface): void {
    openPart(rm, 'kawFCalCardPlaceholderLeftSide');
    openPart(rm, 'kawFCardContentCalendarPartPlaceholder', blocks.SHIMMER).close('div');
    this.renderLegend(placeholder, rm);
    rm.close('div');
    this.renderAppointments(placeholder, rm);
  },

  renderLegend(placeholder: CalendarPlaceholder, rm: RendererInterface): void {
    openPart(rm, LIST, 'kawFCardContentLegendItemsListPlaceholder');
    for (let index = 0; index < blocks.limit(placeholder.getMaxLegendItems()); index++) {
      blocks.start(rm, 'kawFCardListPlaceholderLegendItem', 'kawFCardListPlaceholderItem');
      rm.style('height', placeholder.getItemHeight()).openEnd();
      // Without a template the item remains an empty box of the given height.
      if (placeholder.getLegendItem()) {
        blocks.shimmer(rm, 'kawFCardListPlaceholderImg');
        blocks.start(rm, 'kawFCardListPlaceholderRows').openEnd();
        this.renderRow(rm);
        rm.close('div');
      }
      rm.close('div');
    }
    rm.close('div');
  },

  // The block for the times is drawn for every item, whatever the template holds. A template with
  // a title but no text adds one row to it, and no template at all adds none.
  renderAppointments(placeholder: CalendarPlaceholder, rm: RendererInterface): void {
    const item = placeholder.getItem();

    openPart(rm, LIST, 'kawFCardContentItemsListPlaceholder', 'kawFCalCardPlaceholderRightSide');
    for (let index = 0; index < blocks.limit(placeholder.getMinItems()); index++) {
      blocks.start(rm, 'kawFCardListPlaceholderItem');
      rm.style('height', placeholder.getItemHeight()).openEnd();
      blocks.shimmer(rm, 'kawFCardListPlaceholderFromTo');
      blocks.start(rm, 'kawFCardListPlaceholderRows').openEnd();
      if (item?.title) {
        this.renderRow(rm);
      }
      if (item?.text) {
        this.renderTextRow(rm);
      }
      rm.close('div').close('div');
    }
    rm.close('div');
  },

  renderTextRow(rm: RendererInterface): void {
    blocks.shimmer(rm, 'kawFCardListPlaceholderRow', 'kawFCardListPlaceholderTextRow');
  },
};

/**
 * Opens an element that can take the keyboard focus. It is left open, so each call needs a
 * matching close('div').
 */
function openPart(rm: RendererInterface, ...classes: string[]): RendererInterface {
  return blocks
    .start(rm, ...classes)
    .attr('tabindex', '0')
    .openEnd();
}

export default CalendarPlaceholderRenderer;
