/*
 * Writes the body of a tile from top to bottom: priority, content, footer. It relies on
 * `TileContent.onBeforeRendering` having settled the state and the content flag first.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import writeTooltip from './shared/writeTooltip.ts';
import type { TileContent } from './TileContent.ts';

const TileContentRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, tile: TileContent): void {
    const footer = tile._bRenderFooter && tile._getFooterText();

    rm.openStart('div', tile).class('kawMTileCnt').class(`kawMTileCnt${tile.getState()}`);
    rm.class(tile.getDisabled() ? 'kawMTileCntDisabled' : '');
    writeTooltip(rm, tile);
    rm.openEnd();
    // Needs both a priority and its text; either alone writes nothing.
    if (tile.getPriority() !== 'None' && tile.getPriorityText()) {
      rm.openStart('div', tile.getId('priority'))
        .class('kawMTilePriority')
        .class(tile.getPriority());
      rm.openEnd().text(tile.getPriorityText()).close('div');
    }
    rm.openStart('div', tile.getId('content')).class('kawMTileCntContent').openEnd();
    // The wrapper is written even when the content is held back, so its id stays in the page.
    rm.renderControl(tile._bRenderContent ? tile.getContent() : null).close('div');
    // False when the footer is switched off, empty when there is neither unit nor footer text.
    if (footer) {
      rm.openStart('div', tile.getId('footer-text')).class('kawMTileCntFtrTxt').openEnd();
      rm.text(footer).close('div');
    }
    rm.close('div');
  },
};

export default TileContentRenderer;
