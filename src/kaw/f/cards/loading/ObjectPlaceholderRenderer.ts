/*
 * Draws the columns and rows that ObjectPlaceholder has worked out from its size. It reads the two
 * counts straight from the instance, and all columns get the same number of rows.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import blocks from './blocks.ts';
import type { ObjectPlaceholder } from './ObjectPlaceholder.ts';
import PlaceholderBaseRenderer from './PlaceholderBaseRenderer.ts';

const GROUP = 'kawFCardObjectPlaceholderGroup';

const ObjectPlaceholderRenderer = {
  ...PlaceholderBaseRenderer,
  CSS_CLASS_PLACEHOLDER: 'kawFCardContentObjectPlaceholder',

  renderContent(placeholder: ObjectPlaceholder, rm: RendererInterface): void {
    for (let column = 0; column < placeholder._columnCount; column++) {
      this.renderColumn(rm, placeholder._rowCount);
    }
  },

  renderColumn(rm: RendererInterface, rowCount: number): void {
    blocks.start(rm, 'kawFCardObjectPlaceholderColumn').openEnd();
    // Counts from 1 so that the last row equals rowCount. Three rows give six blocks, and only the
    // sixth is marked as last.
    for (let row = 1; row <= rowCount; row++) {
      this.renderRow(rm, 'First', false);
      this.renderRow(rm, 'Second', row === rowCount);
    }
    rm.close('div');
  },

  // The kind becomes part of the class name, as in kawFCardObjectPlaceholderGroupFirstRow.
  renderRow(rm: RendererInterface, kind: 'First' | 'Second', isLast: boolean): void {
    blocks.shimmer(rm, `${GROUP}${kind}Row`, isLast ? `${GROUP}LastRow` : '');
  },
};

export default ObjectPlaceholderRenderer;
