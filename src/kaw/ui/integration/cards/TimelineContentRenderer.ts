/*
 * Estimates the height of a timeline card from its minimum item count and a fixed height for each
 * entry.
 */
import BaseListContentRenderer from './BaseListContentRenderer.ts';
import type { TimelineContent, TimelineSection } from './TimelineContent.ts';

const TimelineContentRenderer = {
  ...BaseListContentRenderer,

  getMinHeight(section: TimelineSection, content: TimelineContent): string {
    const count = content._getMinItems();
    // Only null leads to the default; a count of 0 gives "0rem".
    return count === null
      ? this.DEFAULT_MIN_HEIGHT
      : `${count * this.getItemMinHeight(section)}rem`;
  },

  /** In rem. */
  getItemMinHeight(section: TimelineSection | undefined): number {
    if (!section?.item) {
      return 0;
    }
    // Four entries take 28rem with pictures and 22.5rem without.
    return section.item.ownerImage ? 7 : 5.625;
  },
};

export default TimelineContentRenderer;
