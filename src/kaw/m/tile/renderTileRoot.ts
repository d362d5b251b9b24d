/*
 * The tag is settled before anything is written, because the address, the role and the describing
 * attributes depend on it. All attributes have to go between openStart and openEnd; after that
 * come the content from the callback and, for a tile with a tooltip, the description control. The
 * same tooltip check decides about describedby, so that id points at an element that is there.
 */
import isSafeUrl from '../../base/security/isSafeUrl.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import type { GenericTile } from '../GenericTile.ts';
import toCssUrl from '../imageUtils/toCssUrl.ts';

/** Writes the root element of a generic tile in any mode, around what `renderInside` writes. */
function renderTileRoot(rm: RendererInterface, tile: GenericTile, renderInside: () => void): void {
  const isInline = tile.getMode() === 'LineMode';
  // A link tile that holds links or buttons, or whose address fails isSafeUrl, stays a span or div
  // with the role button and gets no href.
  const isAnchor = tile._isLink() && !holdsLinks(tile) && isSafeUrl(tile.getUrl());
  const plainTag = isInline ? 'span' : 'div';
  const tag = isAnchor ? 'a' : plainTag;

  rm.openStart(tag, tile).class('kawMGT').class(`kawMGT${tile.getMode()}`);
  rm.class(`kawMGTState${tile.getState()}`).class(`kawMGTScope${tile.getScope()}`);
  if (isAnchor) {
    rm.attr('href', tile.getUrl()).attr('rel', 'noopener noreferrer');
  }
  if (!isInline) {
    rm.class(tile.getFrameType());
    rm.style('background-image', tile.getBackgroundImage() && toCssUrl(tile.getBackgroundImage()));
  }
  writeAccessibility(rm, tile, isAnchor);
  rm.openEnd();
  renderInside();
  rm.renderControl(tile.getTooltip_AsString() ? tile._parts.description : null).close(tag);
}

/** An anchor can't hold another one, nor buttons. */
function holdsLinks(tile: GenericTile): boolean {
  const names = ['kaw.m.LinkTileContent', 'kaw.m.Link', 'kaw.m.FormattedText'];
  return (
    tile._isNavigateActionEnabled() ||
    tile.getActionButtons().length > 0 ||
    tile.findElements(true, (element) => element.isA(names)).length > 0
  );
}

/** A slide tile takes the focus for the tiles in it, and speaks for them. */
function writeAccessibility(rm: RendererInterface, tile: GenericTile, isAnchor: boolean): void {
  const isDisabled = tile.getState() === 'Disabled';
  const isSlide = !!tile._getSlideTile();

  // With -1 the element leaves the tab order but can still be focused by script.
  rm.class(isDisabled ? '' : 'kawMPointer').attr('tabindex', isSlide || isDisabled ? '-1' : '0');
  if (!isSlide) {
    rm.accessibilityState({
      role: isAnchor ? 'link' : 'button',
      label: tile._getAriaText(),
      disabled: isDisabled || null,
      describedby: tile.getTooltip_AsString() ? tile._parts.description.getId() : null,
    });
  }
}

export default renderTileRoot;
