/** What a generic tile has room for, by its mode and its frame: lines of text, contents, footers. */
import type { GenericTile } from '../GenericTile.ts';
import type { TileContent } from '../TileContent.ts';

/** Characters of an info text that fit on one line of the frame TwoByHalf. */
const INFO_LINE_LENGTH = 11;

const tileRoom = {
  titleLines(tile: GenericTile): number {
    // In these two modes the header has the tile to itself; otherwise it shares the height with
    // the contents.
    return showsHeaderOnly(tile) ? linesOfHeaderAlone(tile) : linesAboveContents(tile);
  },

  subtitleLines(tile: GenericTile): number {
    return tile._isIconMode() && tile.getFrameType() === 'OneByOne' ? 2 : 1;
  },

  // In TwoByHalf the shortcut is asked first: one of 12 characters gives [2, 1] however long the
  // system info is. With 11 or fewer, a system info of 12 gives [1, 2]. The two never get more
  // than three lines together.
  infoLines(tile: GenericTile): [appShortcut: number, systemInfo: number] {
    const frame = tile.getFrameType();
    if (frame !== 'TwoByHalf') {
      return frame === 'OneByOne' ? [1, 1] : [2, 2];
    }
    if (tile.getAppShortcut().length > INFO_LINE_LENGTH) {
      return [2, 1];
    }
    return [1, tile.getSystemInfo().length > INFO_LINE_LENGTH ? 2 : 1];
  },

  /** Whether the controls in its tile contents are shown. */
  showsContents(tile: GenericTile): boolean {
    return !showsHeaderOnly(tile) && !dropsImage(tile);
  },

  // Showing actions hides the footer unless the tile is disabled. In a flat frame it also needs an
  // empty subheader, and either no content or an image in OneByHalf.
  showsFooter(tile: GenericTile, tileContent: TileContent): boolean {
    const state = tile.getState();
    const showsActions = tile._isInActionScope() || tile._showsActionsView();
    if (tile._isIconMode() || state === 'Failed' || (showsActions && state !== 'Disabled')) {
      return false;
    }
    const content = tileContent.getContent();
    const isImage = tile.getFrameType() === 'OneByHalf' && content?.isA('kaw.m.ImageContent');
    return !isFlat(tile) || (!tile.getSubheader() && (!content || !!isImage));
  },

  isListOfLinks(tile: GenericTile): boolean {
    return tile.getFrameType() === 'TwoByOne' && tile._hasLinks();
  },
};

function showsHeaderOnly(tile: GenericTile): boolean {
  return tile.getMode() === 'HeaderMode' || tile.getMode() === 'IconMode';
}

function linesOfHeaderAlone(tile: GenericTile): number {
  const hasSubheader = !!tile.getSubheader();
  // Has to come before isFlat, which would give two lines to a TwoByHalf tile even with a
  // subheader.
  if (tile._isIconModeOfTypeTwoByHalf()) {
    return hasSubheader ? 1 : 2;
  }
  if (tileRoom.isListOfLinks(tile) || isFlat(tile)) {
    return 2;
  }
  return hasSubheader || tile._isIconMode() ? 4 : 5;
}

function linesAboveContents(tile: GenericTile): number {
  const hasSubheader = !!tile.getSubheader();
  if (isFlat(tile)) {
    // An image that is dropped leaves its line to the title, as if there were no content.
    return firstContentOf(tile) && !dropsImage(tile) ? 1 : 2;
  }
  if (tileRoom.isListOfLinks(tile) || tile.getMode() === 'ActionMode') {
    // A priority keeps the second line for the title even if there is a subheader.
    return hasSubheader && !tile._getPriority() ? 1 : 2;
  }
  return hasSubheader ? 2 : 3;
}

function isFlat(tile: GenericTile): boolean {
  return tile.getFrameType() === 'OneByHalf' || tile.getFrameType() === 'TwoByHalf';
}

/** The smallest frame gives the room of an image to the title and the footer. */
function dropsImage(tile: GenericTile): boolean {
  return tile.getFrameType() === 'OneByHalf' && !!firstContentOf(tile)?.isA('kaw.m.ImageContent');
}

function firstContentOf(tile: GenericTile) {
  // Tile contents that hold no control are skipped, so the answer may come from a later one, or be
  // undefined.
  return tile
    .getTileContent()
    .map((each) => each.getContent())
    .find(Boolean);
}

export default tileRoom;
