/*
 * Writes the HTML of a 2x2 tile, and the tile's state and press listeners decide what comes out.
 * The root element takes the role, label and state flags, then follow the header, the content
 * areas and, for two states, an extra part at the end. All controls written here belong to the
 * tile; the renderer keeps nothing between calls.
 */
import renderTextPart from '../../../m/shared/renderTextPart.ts';
import writeTooltip from '../../../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { GenericTile2X2 } from './GenericTile2X2.ts';

const CLASS = 'kawSuiteGT';

const GenericTile2X2Renderer = {
  apiVersion: 2,

  render(rm: RendererInterface, tile: GenericTile2X2): void {
    const state = tile.getState();
    const isDisabled = state === 'Disabled';
    // Without a press listener the tile is a plain group and gets no tab stop.
    const isButton = tile.hasListeners('press');
    rm.openStart('div', tile).class(CLASS).class('TwoByTwo').class(`${CLASS}State${state}`);
    writeTooltip(rm, tile);
    // A disabled tile keeps its button role but can't be reached with the Tab key.
    if (isButton && !isDisabled) {
      rm.attr('tabindex', 0);
    }
    rm.accessibilityState(tile, {
      role: isButton ? 'button' : 'group',
      label: tile._getLabel(),
      disabled: isDisabled || null,
      busy: state === 'Loading' || null,
    }).openEnd();

    renderHeader(rm, tile);
    rm.openStart('div', tile.getId('content')).class(`${CLASS}Content`).openEnd();
    for (const area of tile.getTileContent()) {
      rm.renderControl(area);
    }
    rm.close('div');

    // Loading and Failed exclude each other, and both come after the content, which is written in
    // every state.
    if (state === 'Loading') {
      rm.renderControl(tile._busy);
    } else if (state === 'Failed') {
      rm.openStart('div', tile.getId('failed-ftr')).class(`${CLASS}FtrFld`).openEnd();
      rm.renderControl(tile._warningIcon).renderControl(tile._failedText).close('div');
    }
    rm.close('div');
  },
};

export default GenericTile2X2Renderer;

function renderHeader(rm: RendererInterface, tile: GenericTile2X2): void {
  // The title and subheader share one inner element; the image stands beside it, still inside the
  // header.
  rm.openStart('div', tile.getId('hdr-content')).class(`${CLASS}HdrContent`).openEnd();
  rm.openStart('div').class(`${CLASS}HdrTxts`).openEnd().renderControl(tile._title);
  renderTextPart(rm, tile.getId('subHdr-text'), `${CLASS}SubHdrTxt`, tile.getSubheader());
  rm.close('div').renderControl(tile._headerImage).close('div');
}
