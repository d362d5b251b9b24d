/*
 * Extends the info tile renderer with a footer text that takes its colour from the tile.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import InfoTileRenderer from './InfoTileRenderer.ts';
import type { MonitoringTile } from './MonitoringTile.ts';

const MonitoringTileRenderer = InfoTileRenderer.extend(
  'kaw.suite.ui.commons.MonitoringTileRenderer',
  {
    renderFooterText(rm: RendererInterface, tile: MonitoringTile): void {
      rm.openStart('span', tile.getId('footer-text')).class('kawSuiteUiCommonsMTFooterText');
      // The colour value itself is the class name, "Positive" by default.
      rm.class(tile.getFooterColor()).openEnd();
      // A missing footer still leaves an empty span.
      rm.text(tile.getFooter() ?? '').close('span');
    },
  },
);

export default MonitoringTileRenderer;
