/** What screen readers say about a generic tile. */
import type { GenericTile } from '../GenericTile.ts';
import type { FrameType, GenericTileMode, LoadState } from '../library.ts';
import getText from '../shared/getText.ts';

const MODES_WITH_CONTENT: GenericTileMode[] = ['ContentMode', 'ArticleMode', 'ActionMode'];

/**
 * A state without an entry adds no text to the label.
 */
const STATE_KEYS: Partial<Record<LoadState, string>> = {
  Loading: 'INFOTILE_LOADING',
  Failed: 'INFOTILE_CANNOT_LOAD_TILE',
};

const SIZE_KEYS: Partial<Record<FrameType, string>> = {
  OneByHalf: 'GENERIC_TILE_FLAT_SIZE',
  TwoByHalf: 'GENERIC_TILE_FLAT_WIDE_SIZE',
  TwoByOne: 'GENERIC_TILE_WIDE_SIZE',
  OneByOne: 'GENERIC_TILE_ROLE_DESCRIPTION',
};

const tileTexts = {
  /** All that the tile shows, and then what kind of tile it is. */
  label(tile: GenericTile, withoutSize = false): string {
    const isRemovable = tile._isInActionScope() && tile.getScope() !== 'ActionMore';
    const text = [
      tile.getAriaLabel(),
      isRemovable && getText('GENERICTILE_ACTIONS_ARIA_TEXT'),
      describeState(tile),
    ]
      .filter(Boolean)
      .join(' ')
      .trim();
    const kindKey = withoutSize ? undefined : kindKeyOf(tile);
    // If the tile has no text, trim removes the line break in front and only the kind remains.
    return kindKey ? `${text}\n${getText(kindKey)}`.trim() : text;
  },

  moreButtonLabel(tile: GenericTile): string {
    // Blank texts are left out, so that no double spaces arise between the others.
    return [tile.getHeader(), tile.getSubheader(), getText('GENERICTILE_MORE_ACTIONBUTTON_TEXT')]
      .filter((text) => text.trim())
      .join(' ');
  },
};

function describeState(tile: GenericTile): string {
  // A disabled tile is still announced with its ariaLabel and its kind, as label adds those
  // itself.
  if (tile.getState() === 'Disabled') {
    return '';
  }
  const badge = tile.getBadge()?.getText();
  const stateKey = STATE_KEYS[tile.getState()];
  // The order is the order of reading: badge, header, contents, state. An empty header or empty
  // contents still contribute a line break, and label trims only those at the ends of its text.
  return [
    ...(badge ? [`${badge} ${getText('GENERICTILE_BADGE_APP')}`] : []),
    describeHeader(tile),
    describeContents(tile),
    ...(stateKey ? [getText(stateKey)] : []),
  ].join('\n');
}

function describeHeader(tile: GenericTile): string {
  // The text of a priority takes the place of the subheader; the subheader is read only where that
  // text is null or undefined.
  const second = tile._getPriority()?.text ?? tile.getSubheader();
  return [tile.getHeader(), second, tile.getImageDescription()].filter(Boolean).join('\n');
}

function describeContents(tile: GenericTile): string {
  // Without shown contents the additional tooltip is still read.
  const isShown = !tile._isInActionScope() && MODES_WITH_CONTENT.includes(tile.getMode());
  const lines = (isShown ? tile.getTileContent() : [])
    .filter((content) => content.getVisible())
    .map((content) => content._getAriaAndTooltipText());
  const additional = tile.getAdditionalTooltip();
  return (additional ? [...lines, additional] : lines).join('\n');
}

function kindKeyOf(tile: GenericTile): string | undefined {
  const frame = tile.getFrameType();
  // Links are asked about first, so they decide the kind in whatever mode or frame. A tile in
  // LineMode with the frame Stretch passes both checks and is looked up by its frame, where
  // Stretch has no entry, so its label ends without a kind.
  if (tile._hasLinks()) {
    return 'GENERICTILE_LINK_TILE_CONTENT_DESCRIPTION';
  }
  if (tile.getMode() === 'LineMode' && frame !== 'Stretch') {
    const leadsOn = tile._isLink() || tile.hasListeners('press');
    return leadsOn ? 'GENERIC_TILE_LINK' : 'GENERIC_TILE_LINE_SIZE';
  }
  return SIZE_KEYS[frame];
}

export default tileTexts;
