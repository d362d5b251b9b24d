/** Reads from the document what the placing of a popover depends on. */
import Localization from '../../base/i18n/Localization.ts';
import { Popup } from '../../ui/core/Popup.ts';
import Reference from '../../ui/core/popup/Reference.ts';
import Parameters from '../../ui/core/theming/Parameters.ts';
import type { Box } from '../../ui/dom/Geometry.ts';
import getScrollbarSize from '../../ui/dom/getScrollbarSize.ts';
import PageGeometry from '../../ui/dom/PageGeometry.ts';
import Rem from '../../ui/dom/Rem.ts';
import type { Popover } from '../Popover.ts';
import pixels from '../popup/pixels.ts';
import type { Room } from './chooseSide.ts';
import type { Edges, Measures } from './corrections.ts';

const THEME_DEFAULTS = {
  ArrowOffset: '0.5rem',
  CompactArrowOffset: '0.5rem',
  ThickShadowSize: '0.0625rem',
};

/** What the placing has in hand when it measures. */
export interface Scene {
  root: HTMLElement;
  opener: Element;
  /**
   * Plain distances from the edges of the area; `all` adds scrolling, the place of the area and
   * the shadow to them.
   */
  margins: Edges;
  offset: Measures['offset'];
}

const measure = {
  /** The default stands in while the theme is loading. */
  themeLength(name: keyof typeof THEME_DEFAULTS): number {
    // Nothing is kept here, so a later measurement asks again and can get the theme's own value.
    const value = Parameters.get({ name: `_kaw_m_Popover_${name}`, callback: () => {} });
    return Rem.toPx(value ?? THEME_DEFAULTS[name]);
  },

  /** Where popups may stand, on the page. */
  area(): Box {
    const area = Popup.getWithinAreaDomRef();
    return Reference.isElement(area)
      ? PageGeometry.placeOf(area)
      : { x: 0, y: 0, ...PageGeometry.windowSize() };
  },

  // Positive offsets point right and down, so what one side gains the opposite one loses. With an
  // opener at x 100 and 50 wide, an area 1000 wide, margins of 10 and an offset of 5, Left has 95
  // and Right 835. A space turns negative where the opener reaches into the margin.
  room(popover: Popover, { root, opener, margins, offset }: Scene): Room {
    const { x, y, width, height } = PageGeometry.boxOf(opener);
    const area = measure.area();
    return {
      spaces: {
        Top: y - margins.top + offset.y,
        Bottom: PageGeometry.windowSize().height - (y + height + margins.bottom + offset.y),
        Left: x - margins.left + offset.x,
        Right: area.width - (x + width) - margins.right - offset.x,
      },
      popover: PageGeometry.boxOf(root),
      arrowOffset: popover._arrowOffset,
      area,
      usable: {
        width: area.width - margins.left - margins.right,
        height: area.height - margins.top - margins.bottom,
      },
    };
  },

  // The margins it returns count from the edges of the page in sight, which is why only top and
  // left contain the scrolling: scrolled down by 200, with a margin of 10 and a shadow of 1, the
  // top one is 211. For right and bottom, an area larger than the window counts as no larger than
  // it, or its excess would make these margins negative.
  all(popover: Popover, { root, opener, margins, offset }: Scene): Measures {
    const view = { ...PageGeometry.scrolled(), ...PageGeometry.windowSize() };
    const area = measure.area();
    const shadow = measure.themeLength('ThickShadowSize');
    // Without an arrow its size is 0, and the sums in `corrections` still work.
    const arrow = popover.getDomRef('arrow');
    const border = (side: string) => pixels.read(root, `border-${side}-width`);
    return {
      window: view,
      frame: PageGeometry.frame(),
      popover: PageGeometry.placeOf(root),
      opener: PageGeometry.placeOf(opener),
      arrow: arrow ? PageGeometry.boxOf(arrow) : { width: 0, height: 0 },
      margins: {
        top: view.y + margins.top + area.y + shadow,
        left: view.x + margins.left + area.x + shadow,
        right: view.width - area.x - Math.min(area.width, view.width) + margins.right + shadow,
        bottom: view.height - area.y - Math.min(area.height, view.height) + margins.bottom + shadow,
      },
      borders: {
        top: border('top'),
        right: border('right'),
        bottom: border('bottom'),
        left: border('left'),
      },
      bars: barsOf(root, popover.getDomRef('cont')),
      offset,
      arrowOffset: popover._arrowOffset,
      shadow,
      scrollbar: scrollbarOf(popover, root),
      isRTL: Localization.getRTL(),
    };
  },
};

function barsOf(root: HTMLElement, content: Element | null): Measures['bars'] {
  // Only direct children count, so bars of the same class deeper in the content add nothing. A bar
  // that is absent has the height 0.
  const heightOf = (name: string) =>
    pixels.heightWithMargins(root.querySelector(`:scope > .kawMPopover${name}`));
  return {
    above: heightOf('Header') + heightOf('SubHeader') + pixels.read(content, 'margin-top'),
    below: heightOf('Footer') + pixels.read(content, 'margin-bottom'),
  };
}

/**
 * The answer makes `corrections` move the popover to the right margin sooner, by the width of the
 * bar.
 */
function scrollbarOf(popover: Popover, root: HTMLElement): number {
  if (!popover.getVerticalScrolling()) {
    return 0;
  }
  const { width } = getScrollbarSize();
  const scrollArea = popover.getDomRef('scroll');
  // A root whose content is higher than itself is taken to show a bar of its own, which is added
  // to the scroll area before the widths are compared.
  const ownBar = root.clientHeight === root.scrollHeight ? 0 : width;
  const innerWidth = scrollArea ? PageGeometry.boxOf(scrollArea).width + ownBar : 0;
  // Equal widths mean that no further room is needed: a root of 300 around a scroll area of 300
  // gives 0. Without a scroll area the inner width is 0, so a visible root gets the full width of
  // a bar.
  return PageGeometry.boxOf(root).width === innerWidth ? 0 : width;
}

export default measure;
