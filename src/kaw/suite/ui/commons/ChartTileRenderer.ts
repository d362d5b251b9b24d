/*
 * Replaces two parts of the info tile's renderer, the content and the description, and inherits
 * the rest. Description and unit become separate elements, because ChartTile finds them by their
 * ids to measure and shift them.
 */
import renderTextPart from '../../../m/shared/renderTextPart.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { ChartTile } from './ChartTile.ts';
import InfoTileRenderer from './InfoTileRenderer.ts';

const ChartTileRenderer = InfoTileRenderer.extend('kaw.suite.ui.commons.ChartTileRenderer', {
  renderContent(rm: RendererInterface, tile: ChartTile): void {
    rm.openStart('div', tile.getId('content')).class('kawSuiteCmpTileContent');
    rm.class(tile.getSize()).openEnd();
    // In any other state the div is still written, but stays empty.
    if (tile.getState() === 'Loaded') {
      this.renderInnerContent(rm, tile);
    }
    rm.close('div');
  },

  renderDescription(rm: RendererInterface, tile: ChartTile): void {
    const description = tile.getDescription();
    // "EUR" becomes "(EUR)". A missing unit stays falsy, so no empty brackets appear, and the
    // tooltip below reads "Revenue (EUR)" or just "Revenue", without a stray blank.
    const unit = tile.getUnit() && `(${tile.getUnit()})`;
    if (!description && !unit) {
      return;
    }
    rm.openStart('div', tile.getId('description-text')).class('kawSuiteInfoTileDescTxt');
    rm.class(tile.getState()).class(tile.getSize());
    rm.attr('title', [description, unit].filter(Boolean).join(' ')).openEnd();
    renderTextPart(rm, tile.getId('description'), 'kawSuiteCmpTileDescInner', description ?? '');
    renderTextPart(rm, tile.getId('unit'), 'kawSuiteCmpTileUnitInner', unit ?? '');
    rm.close('div');
  },
});

export default ChartTileRenderer;
