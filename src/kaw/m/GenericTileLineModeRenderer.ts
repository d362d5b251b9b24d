/** Writes a generic tile as a run of text, between two markers by which its lines are measured. */
import Localization from '../base/i18n/Localization.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { GenericTile } from './GenericTile.ts';
import renderTileRoot from './tile/renderTileRoot.ts';
import surroundings from './tile/surroundings.ts';

const GenericTileLineModeRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, tile: GenericTile): void {
    // These elements have no text; the id, made of the tile's own and the suffix, is what tells
    // them apart.
    const renderEmpty = (suffix: string, styleClass: string, tag = 'span') =>
      rm.openStart(tag, tile.getId(suffix)).class(styleClass).openEnd().close(tag);

    renderTileRoot(rm, tile, () => {
      // The markers and the style helper exist on a large screen only. Otherwise a focus div
      // precedes the line, so whoever looks up one of these elements must expect it to be absent.
      if (surroundings.isScreenLarge()) {
        renderEmpty('startMarker', 'kawMGTStartMarker');
        renderLine(rm, tile);
        renderEmpty('endMarker', 'kawMGTEndMarker');
        renderEmpty('styleHelper', 'kawMGTStyleHelper');
      } else {
        renderEmpty('focus', 'kawMGTFocusDiv', 'div');
        renderLine(rm, tile);
      }
    });
  },
};

function renderLine(rm: RendererInterface, tile: GenericTile): void {
  rm.renderControl(tile.getState() === 'Failed' ? tile._parts.errorIcon : null);
  // The header has its span even when it is empty; the subheader has one only if there is text.
  renderText(rm, tile.getId('hdr-text'), tile.getHeader(), 'kawMGTHdrTxt');
  if (tile.getSubheader()) {
    renderText(rm, tile.getId('subHdr-text'), tile.getSubheader(), 'kawMGTSubHdrTxt');
  }
  if (tile.getAppShortcut() || tile.getSystemInfo()) {
    renderInfoContainer(rm, tile);
  }
  // A disabled tile shows no actions, which agrees with GenericTile: it does not update the scope
  // buttons in that state.
  if (tile._isInActionScope() && tile.getState() !== 'Disabled') {
    renderActions(rm, tile);
  }
}

function renderText(rm: RendererInterface, id: string, text: string, ...classes: string[]): void {
  rm.openStart('span', id);
  for (const name of classes) {
    rm.class(name);
  }
  // The direction is set on each text by itself, not once on the line.
  if (Localization.getRTL()) {
    rm.attr('dir', 'rtl');
  }
  rm.openEnd().text(text).close('span');
}

function renderInfoContainer(rm: RendererInterface, tile: GenericTile): void {
  const info = tile.getSystemInfo();
  // Decides about the separator. With a shortcut and a system info the info text gets
  // kawMGTSeperatorPresent; with one of them alone the inner span gets
  // kawMGTInfoNotContainsSeperator.
  const hasBoth = !!info && !!tile.getAppShortcut();

  rm.openStart('span', tile.getId('kawMGTTInfoWrapper')).class('kawMGTTInfoWrapper').openEnd();
  rm.openStart('span', tile.getId('kawMGTTInfo')).class('kawMGTTInfo');
  rm.class(hasBoth ? '' : 'kawMGTInfoNotContainsSeperator').openEnd();
  if (tile.getAppShortcut()) {
    rm.openStart('span', tile.getId('appShortcutWrapper')).class('kawMGTAppShortcutText');
    // The shortcut is a control from the tile's parts, whereas the system info below is written as
    // plain text.
    rm.openEnd().renderControl(tile._parts.appShortcut).close('span');
  }
  if (info) {
    const separator = hasBoth ? 'kawMGTSeperatorPresent' : '';
    renderText(rm, tile.getId('systemInfoText'), info, 'kawMGTSystemInfoText', separator);
  }
  // Closes the inner span first, then the wrapper.
  rm.close('span').close('span');
}

function renderActions(rm: RendererInterface, tile: GenericTile): void {
  const { more, remove } = tile._scopeButtons;
  rm.openStart('span', tile.getId('actions')).class('kawMGTActionsContainer');
  // The scope is not Display here, so this class marks any scope other than Actions.
  rm.class(tile.getScope() === 'Actions' ? '' : 'kawMGTScopeSingleActionContainer').openEnd();
  // The container is closed between the two buttons: the one for more stands inside it, the one
  // for removing follows as its sibling.
  rm.renderControl(more).close('span').renderControl(remove);
}

export default GenericTileLineModeRenderer;
