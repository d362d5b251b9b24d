/*
 * Extends the renderer of the info tile so that the footer and its tooltip are built from the unit
 * and the footer by one helper, and so read the same.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import InfoTileRenderer from './InfoTileRenderer.ts';
import type { NumericTile } from './NumericTile.ts';
import footerText from './tiles/footerText.ts';

const NumericTileRenderer = InfoTileRenderer.extend('kaw.suite.ui.commons.NumericTileRenderer', {
  renderFooterText(rm: RendererInterface, tile: NumericTile): void {
    rm.text(footerText(tile.getUnit(), tile.getFooter()));
  },

  renderFooterTooltip(rm: RendererInterface, tile: NumericTile): void {
    rm.attr('title', footerText(tile.getUnit(), tile.getFooter()));
  },
});

export default NumericTileRenderer;
