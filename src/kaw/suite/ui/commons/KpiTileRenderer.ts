/*
 * Writes a figure tile in two rows, the value with its scale and then the description with the
 * unit in front. Missing texts become empty strings, so both rows are there even without data.
 */
import renderTextPart from '../../../m/shared/renderTextPart.ts';
import writeTooltip from '../../../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { KpiTile } from './KpiTile.ts';

const CLASS = 'kawSuiteKTile';

const KpiTileRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, tile: KpiTile): void {
    const value = tile.getValue() ?? '';
    const scale = tile.getValueScale() ?? '';
    const unit = tile.getValueUnit();
    // The unit EUR and the description Revenue give "EUR, Revenue"; without a unit just "Revenue"
    // remains.
    const description = (unit ? `${unit}, ` : '') + (tile.getDescription() ?? '');

    rm.openStart('div', tile).class(CLASS);
    writeTooltip(rm, tile);
    rm.openEnd().openStart('div').class(`${CLASS}Border`).openEnd().close('div');

    rm.openStart('div', tile.getId('value')).class(`${CLASS}Value`);
    rm.class(`${CLASS}Status${tile.getValueStatus()}`);
    rm.class(`${CLASS}Value${tile.getDoubleFontSize() ? 'Large' : 'Small'}Text`);
    // For the value 12 and the scale M the tooltip reads "12, M". It has to be written before
    // openEnd, while the start tag is open.
    writePartTooltip(rm, tile, scale ? `${value}, ${scale}` : value);
    rm.openEnd().text(value);
    renderTextPart(rm, tile.getId('value-scale'), `${CLASS}Scale`, scale);
    rm.close('div');

    rm.openStart('div', tile.getId('desc')).class(`${CLASS}Desc`);
    writePartTooltip(rm, tile, description);
    rm.openEnd().text(description).close('div').close('div');
  },
};

export default KpiTileRenderer;

/** A tooltip of the tile stands for all of it. */
function writePartTooltip(rm: RendererInterface, tile: KpiTile, text: string): void {
  // With a tooltip on the tile, the parts get none, as theirs would cover it.
  if (!tile.getTooltip_AsString()) {
    rm.attr('title', text);
  }
}
