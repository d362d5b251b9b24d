/** Writes an older tile. Renderers of the tiles on this base replace single hooks. */
import extendRenderer from '../../../m/shared/extendRenderer.ts';
import renderTextPart from '../../../m/shared/renderTextPart.ts';
import writeTooltip from '../../../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { InfoTile } from './InfoTile.ts';

const CLASS = 'kawSuiteInfoTile';

/**
 * The render hooks are called through this, so a renderer built with extend can replace one of
 * them and keep the rest. The frame, the title and the failure part are written outside the hooks.
 */
const InfoTileRenderer = {
  apiVersion: 2,
  extend: extendRenderer,

  render(rm: RendererInterface, tile: InfoTile): void {
    const state = tile.getState();
    // Only a tile with a press listener is a button and can be reached with the Tab key.
    const isButton = tile.hasListeners('press');
    rm.openStart('div', tile).class(CLASS).class(tile.getSize()).class(state);
    if (isButton) {
      rm.attr('tabindex', 0);
    }
    writeTooltip(rm, tile);
    rm.accessibilityState(tile, {
      role: isButton ? 'button' : 'group',
      // a button is read as all that it holds
      labelledby: isButton ? undefined : { value: tile.getId('title'), append: true },
      busy: state === 'Loading' || null,
      disabled: state === 'Disabled' || null,
    });
    rm.openEnd();

    rm.renderControl(tile.getAggregation('titleText'));
    this.renderDescription(rm, tile);
    this.renderContent(rm, tile);
    // The failure part is added between the content and the footer; it doesn't replace the
    // content.
    if (state === 'Failed') {
      renderFailure(rm, tile);
    }
    rm.openStart('div', tile.getId('footer')).class(`${CLASS}Footer`);
    // The start tag is still open here, so this hook may write attributes only. Text belongs in
    // renderFooterText, after openEnd.
    this.renderFooterTooltip(rm, tile);
    rm.openEnd();
    this.renderFooterText(rm, tile);
    rm.close('div').close('div');
  },

  renderDescription(rm: RendererInterface, tile: InfoTile): void {
    // The description is null by default and is written as an empty text then.
    const text = tile.getDescription() ?? '';
    renderTextPart(rm, tile.getId('description-text'), 'kawSuiteInfoTileDescTxt', text);
  },

  // Writes the frame of the content with its id and size class. To change just what is inside,
  // replace renderInnerContent and keep this frame.
  renderContent(rm: RendererInterface, tile: InfoTile): void {
    rm.openStart('div', tile.getId('content')).class(`${CLASS}Content`).class(tile.getSize());
    rm.openEnd();
    this.renderInnerContent(rm, tile);
    rm.close('div');
  },

  renderInnerContent(rm: RendererInterface, tile: InfoTile): void {
    rm.renderControl(tile.getContent());
  },

  /** Into the open start tag of the footer. */
  renderFooterTooltip(rm: RendererInterface, tile: InfoTile): void {
    // A null or empty footer gets no title attribute at all.
    if (tile.getFooter()) {
      rm.attr('title', tile.getFooter());
    }
  },

  renderFooterText(rm: RendererInterface, tile: InfoTile): void {
    rm.text(tile.getFooter() ?? '');
  },
};

export default InfoTileRenderer;

function renderFailure(rm: RendererInterface, tile: InfoTile): void {
  // Shows the warning icon followed by the tile's failure text, in an element of its own.
  rm.openStart('div', tile.getId('failed')).class(`${CLASS}Failure`).openEnd();
  rm.renderControl(tile._warningIcon);
  renderTextPart(rm, tile.getId('failed-text'), `${CLASS}FailureText`, tile._failedText);
  rm.close('div');
}
