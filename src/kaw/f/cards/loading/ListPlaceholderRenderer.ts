/*
 * Repeats one outline of a list item: an optional icon, then rows for title and description,
 * attributes, chart and actions strip. All items look alike, as each is drawn from the same
 * properties. The calendar renderer spreads this object and calls renderRow on itself, so that
 * helper has to remain a member.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import blocks from './blocks.ts';
import type { ListPlaceholder } from './ListPlaceholder.ts';
import PlaceholderBaseRenderer from './PlaceholderBaseRenderer.ts';

const ROW = 'kawFCardListPlaceholderRow';

const ListPlaceholderRenderer = {
  ...PlaceholderBaseRenderer,
  CSS_CLASS_PLACEHOLDER: 'kawFCardContentListPlaceholder',

  renderContent(placeholder: ListPlaceholder, rm: RendererInterface): void {
    for (let index = 0; index < blocks.limit(placeholder.getMinItems()); index++) {
      blocks.start(rm, 'kawFCardListPlaceholderItem');
      rm.style('height', placeholder.getItemHeight()).openEnd();
      if (placeholder.getHasIcon()) {
        blocks.shimmer(rm, 'kawFCardListPlaceholderImg');
      }

      blocks.start(rm, 'kawFCardListPlaceholderRows').openEnd();
      this.renderTitleAndDescription(rm, placeholder);
      this.renderAttributes(rm, placeholder.getAttributesLength());
      if (placeholder.getHasChart()) {
        this.renderRow(rm);
      }
      if (placeholder.getHasActionsStrip()) {
        this.renderRow(rm);
      }
      rm.close('div').close('div');
    }
  },

  /** Above attributes, the two share one row. */
  renderTitleAndDescription(rm: RendererInterface, placeholder: ListPlaceholder): void {
    const hasDescription = placeholder.getHasDescription();
    // A description with three attributes gives one combined row, and with no attributes two plain
    // rows. Without a description there is one plain row.
    const isCombined = hasDescription && placeholder.getAttributesLength() > 0;

    this.renderRow(rm, isCombined);
    if (hasDescription && !isCombined) {
      this.renderRow(rm);
    }
  },

  /** Two blocks a row, and one in the last. */
  renderAttributes(rm: RendererInterface, count: number): void {
    // The check is needed because the formula alone would give one row for a count of 0. A count
    // of 3 gives two rows with 2 and 1 blocks, and a count of 4 gives three rows with 2, 2 and 1.
    const rows = count < 1 ? 0 : Math.floor(count / 2 + 1);
    for (let row = 1; row <= rows; row++) {
      blocks.start(rm, ROW).openEnd();
      blocks.shimmer(rm, 'kawFCardListPlaceholderAttr');
      if (row < rows) {
        blocks.shimmer(rm, 'kawFCardListPlaceholderAttr');
      }
      rm.close('div');
    }
  },

  // A combined row keeps the plain class and gets a second one for its different look.
  renderRow(rm: RendererInterface, isCombined = false): void {
    blocks.shimmer(rm, ROW, isCombined ? `${ROW}Combined` : '');
  },
};

export default ListPlaceholderRenderer;
