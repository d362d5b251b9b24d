/*
 * Walks through the items in the given order and moves the edges of the free area inwards by the
 * size of each module plus a gap. The sizes are read from the modules, so they must have been set
 * before.
 */
import type { Size } from '../../../../ui/dom/Geometry.ts';
import type { Bounds, DockItem, DockSettings } from './types.ts';

/** The edges of what is still free. */
type Free = Record<'left' | 'top' | 'right' | 'bottom', number>;

/** Places modules, which have their sizes, one after another from the edges inwards. */
function dockPlaces(items: readonly DockItem[], settings: DockSettings): Record<string, Bounds> {
  const [top, right, bottom, left] = settings.padding;
  const free = { left, top, right: settings.width - right, bottom: settings.height - bottom };

  const bounds = items.map((item): [string, Bounds] => {
    const { module } = item;
    const size = { width: module.width(), height: module.height() };

    // An item without room stands at the origin and leaves the free area, gaps included, to the
    // next ones.
    item.anchor = item.acceptable ? takeAnchor(item, size, free, settings) : { x: 0, y: 0 };
    return [module.alias!, { ...item.anchor, ...size }];
  });
  return Object.fromEntries(bounds);
}

function takeAnchor(item: DockItem, { width, height }: Size, free: Free, settings: DockSettings) {
  const anchor = { x: free.left, y: free.top };

  switch (settings.edge(item)) {
    case 'top':
      free.top += height + settings.hgap;
      return anchor;
    case 'bottom':
      free.bottom -= height + settings.hgap;
      // The gap lies above the module: with a free bottom of 300, a height of 40 and a gap of 10,
      // the edge moves to 250 and the module starts at 260.
      return { ...anchor, y: free.bottom + settings.hgap };
    case 'left':
      free.left += width + settings.vgap;
      return anchor;
    case 'right':
      free.right -= width + settings.vgap;
      return { ...anchor, x: free.right + settings.vgap };
    case 'center':
      // The centre uses up the free area, so this must follow the reading of the anchor above.
      free.left = free.right;
      free.top = free.bottom;
      return anchor;
    default:
      return { x: 0, y: 0 };
  }
}

export default dockPlaces;
