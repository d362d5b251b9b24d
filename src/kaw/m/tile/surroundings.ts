/** What tiles ask of the window and of the containers around them. */
import type { Control } from '../../ui/core/Control.ts';
import Device from '../../ui/Device.ts';
import Geometry from '../../ui/dom/Geometry.ts';

/** A container that lays tiles out in a grid. It is known by its name alone. */
export interface GridContainer extends Control {
  getActiveLayoutSettings(): { getGap(): string } | null | undefined;
}

/** Widths of the window, in pixels. */
const SMALL_PHONE = 374;
const LARGE_SCREEN = 450;
const PHONE = 600;

const RANGE_SET = 'TileScreen';
const COMPACT = 'kawUiSizeCompact';

const surroundings = {
  /** On the root of a tile that is laid out for small phones. */
  SMALL_CLASS: 'kawMTileSmallPhone',

  isSmallPhone: (): boolean => isAtMost(SMALL_PHONE),
  isPhone: (): boolean => isAtMost(PHONE),
  isScreenLarge: (): boolean => Geometry.windowSize().width >= LARGE_SCREEN,

  /** Tells when the screen becomes large or small. Answers the function that ends this. */
  watchScreen(handler: () => void): () => void {
    if (!Device.media.hasRangeSet(RANGE_SET)) {
      Device.media.initRangeSet(RANGE_SET, [LARGE_SCREEN], 'px', ['small', 'large']);
    }
    Device.media.attachHandler(handler, null, RANGE_SET);
    return () => Device.media.detachHandler(handler, null, RANGE_SET);
  },

  gridOf(tile: Control): GridContainer | undefined {
    const parent = tile.getParent<GridContainer>();
    return parent?.isA('kaw.f.GridContainer') ? parent : undefined;
  },

  hasOneRemGap(grid: GridContainer): boolean {
    const gap = grid.getActiveLayoutSettings()?.getGap();
    return gap === '16px' || gap === '1rem';
  },

  /** Answers before the first rendering, too. */
  isCompact(tile: Control): boolean {
    for (
      let each: Partial<Control> | null = tile;
      each;
      each = each.getParent?.<Control>() ?? null
    ) {
      if (each.hasStyleClass?.(COMPACT)) {
        return true;
      }
    }
    return !!(tile.getDomRef() ?? tile.getUIArea()?.getRootNode())?.closest(`.${COMPACT}`);
  },
};

function isAtMost(limit: number): boolean {
  const { width } = Geometry.windowSize();
  return width > 0 && width <= limit;
}

export default surroundings;
