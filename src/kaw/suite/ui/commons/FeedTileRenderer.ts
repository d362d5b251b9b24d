/*
 * Writes the tile as two panes of the same build, the first for the current article and the second
 * for the next one. Their ids differ just by the prefix "next-", which the tile relies on when it
 * swaps their roles after a slide. Listeners for press decide whether the tile is a focusable link
 * or a mere group.
 */
import writeTooltip from '../../../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { FeedItem } from './FeedItem.ts';
import type { FeedTile } from './FeedTile.ts';

const CLASS = 'kawSuiteFT';

const FeedTileRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, tile: FeedTile): void {
    const isLink = tile.hasListeners('press');
    rm.openStart('div', tile).class(CLASS);
    if (isLink) {
      rm.attr('tabindex', 0);
    }
    writeTooltip(rm, tile);
    rm.accessibilityState(tile, { role: isLink ? 'link' : 'group' }).openEnd();
    // The order counts: an article without its own picture takes the next default image, so the
    // pane in view draws first.
    renderPane(rm, tile, '', tile._getCurrentItem());
    renderPane(rm, tile, 'next-', tile.getNextItem());
    rm.close('div');
  },
};

export default FeedTileRenderer;

/** Two panes take turns: one is in view, and the other waits with the next article. */
function renderPane(
  rm: RendererInterface,
  tile: FeedTile,
  prefix: '' | 'next-',
  item: FeedItem | undefined,
): void {
  const idOf = (part: string) => tile.getId(`${prefix}feedTile${part}`);
  rm.openStart('div', idOf('Image')).class(`${CLASS}Item`);
  rm.class(`${CLASS}Item${prefix ? 'Hidden' : 'Center'}`);
  rm.style('background-image', item && tile._getBackground(item)).openEnd();

  rm.openStart('div', idOf('Text')).class(`${CLASS}Text`).openEnd();
  // Without an article the pane has no text elements and no background, but its outer elements are
  // still there.
  for (const [part, text] of Object.entries(item ? tile._getTexts(item) : {})) {
    rm.openStart('div', idOf(part))
      .class(CLASS + part)
      .openEnd()
      .text(text)
      .close('div');
  }
  rm.close('div').close('div');
}
