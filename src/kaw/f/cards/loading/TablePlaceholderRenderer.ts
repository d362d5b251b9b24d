/*
 * Fills the frame of the base renderer with rows of equal height, one for the header and one for
 * each item, and puts a shimmering block into each for every column.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import blocks from './blocks.ts';
import PlaceholderBaseRenderer from './PlaceholderBaseRenderer.ts';
import type { TablePlaceholder } from './TablePlaceholder.ts';

const TablePlaceholderRenderer = {
  ...PlaceholderBaseRenderer,
  CSS_CLASS_PLACEHOLDER: 'kawFCardContentTablePlaceholder',

  renderContent(placeholder: TablePlaceholder, rm: RendererInterface): void {
    // A single column gets no cell: 1 becomes 0, while 3 stays 3.
    const cells = placeholder.getColumns() > 1 ? placeholder.getColumns() : 0;
    // The header is added after the limit, so 500 items give 101 rows and 0 items give 1.
    const rowsWithHeader = blocks.limit(placeholder.getMinItems()) + 1;

    for (let row = 0; row < rowsWithHeader; row++) {
      blocks.start(rm, 'kawFCardTablePlaceholderItem');
      rm.style('height', placeholder.getItemHeight()).openEnd();
      blocks.start(rm, 'kawFCardTablePlaceholderRows').openEnd();
      for (let cell = 0; cell < cells; cell++) {
        blocks.shimmer(rm, 'kawFCardTablePlaceholderColumns');
      }
      rm.close('div').close('div');
    }
  },
};

export default TablePlaceholderRenderer;
