/*
 * Fills the frame of the base renderer with the entries of a timeline. With a template, each has a
 * marker with a line to the next entry, and beside it three text rows of different widths; without
 * one, only the empty boxes are drawn.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import blocks from './blocks.ts';
import PlaceholderBaseRenderer from './PlaceholderBaseRenderer.ts';
import type { TimelinePlaceholder } from './TimelinePlaceholder.ts';

/** In percent. */
const ROW_WIDTHS = [100, 40, 60];

const TimelinePlaceholderRenderer = {
  ...PlaceholderBaseRenderer,
  CSS_CLASS_PLACEHOLDER: 'kawFCardContentTimelinePlaceholder',

  renderContent(placeholder: TimelinePlaceholder, rm: RendererInterface): void {
    // May be 0, and then the loop below draws nothing.
    const count = blocks.limit(placeholder.getMinItems());
    const hasTemplate = !!placeholder.getItem();

    for (let index = 0; index < count; index++) {
      blocks.start(rm, 'kawFCardTimelinePlaceholderItem');
      rm.style('height', placeholder.getItemHeight()).openEnd();
      if (hasTemplate) {
        // The last entry is the one at count - 1, after the limit: of 500 items, that is index 99.
        renderNavigation(rm, index === count - 1);
      }

      blocks.start(rm, 'kawFCardTimelinePlaceholderRows').openEnd();
      for (const width of hasTemplate ? ROW_WIDTHS : []) {
        this.renderRow(rm, width);
      }
      rm.close('div').close('div');
    }
  },

  renderRow(rm: RendererInterface, width: number): void {
    // The width reaches the element only as part of a class name, such as
    // kawFCardTimelinePlaceholderRow40, so a new number in ROW_WIDTHS needs a style of that name.
    blocks.shimmer(rm, 'kawFCardTimelinePlaceholderRow', `kawFCardTimelinePlaceholderRow${width}`);
  },
};

function renderNavigation(rm: RendererInterface, isLast: boolean): void {
  blocks.start(rm, 'kawFCardTimelineNavGroup').openEnd();
  blocks.shimmer(rm, 'kawFCardTimelinePlaceholderImg');
  // The line leads to the next entry, so the last one goes without.
  if (!isLast) {
    blocks.shimmer(rm, 'kawFCardTimelinePlaceholderLine');
  }
  rm.close('div');
}

export default TimelinePlaceholderRenderer;
