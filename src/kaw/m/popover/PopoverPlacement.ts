/** Puts a popover beside its opener, keeps it in sight, and points its arrow. */
import Localization from '../../base/i18n/Localization.ts';
import { Popup } from '../../ui/core/Popup.ts';
import Device from '../../ui/Device.ts';
import PageGeometry from '../../ui/dom/PageGeometry.ts';
import type { Popover } from '../Popover.ts';
import followSizes from '../popup/followSizes.ts';
import pixels from '../popup/pixels.ts';
import chooseSide, { type Axis, type Side } from './chooseSide.ts';
import corrections, { type Edges, type Measures } from './corrections.ts';
import measure, { type Scene } from './measure.ts';

/** The order of the popover's lists of anchors and offsets. */
const SIDES: Side[] = ['Top', 'Right', 'Bottom', 'Left'];

const ARROW_CLASSES = {
  Top: 'kawMPopoverArrDown',
  Right: 'kawMPopoverArrLeft',
  Bottom: 'kawMPopoverArrUp',
  Left: 'kawMPopoverArrRight',
};

const MARGIN = 10;
const MARGIN_WITH_ARROW = 2;
/** Content that is wider than this share of the window gets no extra room for its scroll bar. */
const WIDEST_SHARE = 0.9;

export class PopoverPlacement {
  /** These outlast a placing: the next one measures with the offsets that they bring. */
  side: Side = 'Bottom';
  private readonly flipped: Record<Axis, boolean> = { vertical: false, horizontal: false };

  private readonly popover: Popover;
  private readonly margins: Edges = { top: MARGIN, right: MARGIN, bottom: MARGIN, left: MARGIN };
  private isTopMarginKnown = false;
  private stopFollowing: (() => void) | undefined;

  constructor(popover: Popover) {
    this.popover = popover;
  }

  /** The lists of a popover that nobody has given its own. */
  setDefaultAnchors(isCompact: boolean): void {
    const { popover } = this;
    const hasArrow = popover.getShowArrow();
    const gap = hasArrow
      ? measure.themeLength(isCompact ? 'CompactArrowOffset' : 'ArrowOffset')
      : 0;
    const edge = hasArrow ? 'center' : 'begin';
    popover._arrowOffset = gap;
    popover._offsets = [`0 ${-gap}`, `${gap} 0`, `0 ${gap}`, `${-gap} 0`];
    popover._myPositions = [`${edge} bottom`, 'begin center', `${edge} top`, 'end center'];
    popover._atPositions = [`${edge} top`, 'end center', `${edge} bottom`, 'begin center'];
  }

  /** A popover stays below the header of the page that its opener is on. */
  initTopMargin(): void {
    if (this.isTopMarginKnown || !this.popover.getShowArrow()) {
      return;
    }
    const opener = this.popover._getOpenByDomRef();
    const page = opener?.closest('.kawMPageHeader') ? null : opener?.closest('.kawMPage');
    const header = page?.querySelector(':scope > .kawMPageHeader');
    this.margins.top = MARGIN_WITH_ARROW + pixels.heightOf(header);
    this.isTopMarginKnown = !!opener;
  }

  place(): void {
    const { popover } = this;
    const root = popover.getDomRef();
    const opener = popover._getOpenByDomRef();
    if (!root || !opener || !popover.oPopup._isShown()) {
      return;
    }
    const content = popover.getDomRef('cont');
    const scrolled = content?.scrollTop;
    this.clearStyles(root);
    this.resolveSide(this.getScene(root, opener));
    const scene = this.getScene(root, opener);
    this.dock(scene);

    popover._beforeAdjustPositionAndArrowHook();
    this.keepInSight(scene);
    // without its height, nothing had been scrolled
    if (content && scrolled) {
      content.scrollTop = scrolled;
    }
    this.pointArrow(scene);
    popover._afterAdjustPositionAndArrowHook();
  }

  /** A bar that shows later takes its room from the content, which stays where it is as far as it can. */
  followBars(): void {
    this.leaveBars();
    const bars = this.popover._getParts().filter((part) => part.matches('header, footer'));
    let height = sumOf(bars);
    this.stopFollowing = followSizes(bars, () => {
      const root = this.popover.getDomRef();
      const opener = this.popover._getOpenByDomRef();
      if (root && opener && this.popover.oPopup._isShown() && sumOf(bars) !== height) {
        height = sumOf(bars);
        const scene = this.getScene(root, opener);
        this.clearArrow();
        this.keepInSight(scene);
        this.pointArrow(scene);
      }
    });
  }

  leaveBars(): void {
    this.stopFollowing?.();
  }

  /** Undefined while the popover or its opener is not on the page. */
  measure(): Measures | undefined {
    const root = this.popover.getDomRef();
    const opener = this.popover._getOpenByDomRef();
    return root && opener ? measure.all(this.popover, this.getScene(root, opener)) : undefined;
  }

  /** Some desktop browsers take the room for a scroll bar from content that sizes itself. */
  includeScrollWidth(): void {
    const content = this.popover.getDomRef('cont');
    if (content && Device.system.desktop && !Device.browser.chrome) {
      const { width } = this.popover._resizing.getContentSize();
      const needsRoom =
        content.clientHeight < content.scrollHeight &&
        (!width || width === 'auto') &&
        PageGeometry.boxOf(content).width <
          Math.floor(PageGeometry.windowSize().width * WIDEST_SHARE);
      this.popover.getDomRef()?.classList.toggle('kawMPopoverVerticalScrollIncluded', needsRoom);
    }
  }

  /** A popover that has flipped is shifted by the size of its opener. */
  private getScene(root: HTMLElement, opener: Element): Scene {
    const { popover, flipped, margins } = this;
    const placement = popover.getPlacement();
    const { width, height } = PageGeometry.boxOf(opener);
    const flipX = placement === 'PreferredRightOrFlip' ? width : -width;
    const flipY = placement === 'PreferredTopOrFlip' ? -height : height;
    const x = (flipped.horizontal ? flipX : 0) + popover.getOffsetX() + popover._resizing.shift.x;
    const y = (flipped.vertical ? flipY : 0) + popover.getOffsetY() + popover._resizing.shift.y;
    return { root, opener, margins, offset: { x: Localization.getRTL() ? -x : x, y } };
  }

  private clearStyles(root: HTMLElement): void {
    const { popover } = this;
    const size = popover._resizing.getContentSize();
    const area = measure.area();
    const width = pixels.calcPercentageSize(size.width, area.width);
    const height = pixels.calcPercentageSize(size.height, area.height);
    pixels.write(popover.getDomRef('cont'), { width, height, 'max-width': '', 'max-height': '' });
    pixels.write(root, { left: '', right: '', top: '', bottom: '', height: '' });
    pixels.write(root, { width: popover.isResized() ? width : '' });
    pixels.write(popover.getDomRef('scroll'), { width: '', display: '' });
    this.clearArrow();
  }

  private clearArrow(): void {
    const arrow = this.popover.getDomRef('arrow');
    arrow?.setAttribute('class', 'kawMPopoverArr');
    arrow?.removeAttribute('style');
  }

  private resolveSide(scene: Scene): void {
    const room = measure.room(this.popover, scene);
    const choice = chooseSide(this.popover.getPlacement(), room, Localization.getRTL());
    this.side = choice?.side ?? this.side;
    if (choice?.flip) {
      this.flipped[choice.flip.axis] = choice.flip.isFlipped;
    }
  }

  private dock({ opener, offset }: Scene): void {
    const { oPopup, _myPositions, _atPositions, _offsets } = this.popover;
    const index = SIDES.indexOf(this.side);
    const [my, at] = [_myPositions[index], _atPositions[index]];
    const [baseX, baseY] = _offsets[index].split(' ').map(Number);
    // the popup turns the offsets of such anchors round by itself
    const isTurned = Localization.getRTL() && [my, at].every((anchor) => /begin|end/.test(anchor));
    const shift = `${baseX + (isTurned ? -offset.x : offset.x)} ${baseY + offset.y}`;
    const position = oPopup._createPosition(my, at, opener, shift, 'fit');
    Popup.prototype._applyPosition.call(oPopup, position);
  }

  private keepInSight(scene: Scene): void {
    const { popover } = this;
    if (!PageGeometry.boxOf(scene.root).width || !PageGeometry.windowSize().width) {
      return;
    }
    const measures = corrections.keepOffOpener(this.side, measure.all(popover, scene));
    const content = popover.getDomRef('cont');
    const height = pixels.heightOf(content);
    // a page divides the height that it is given
    const isCutPage =
      (!!popover._getSingleNavContent() || !!popover._getSinglePageContent()) &&
      height > corrections.largestContent(measures).height;
    const isFixed = isCutPage || !!popover._resizing.getContentSize().height;
    pixels.write(scene.root, corrections.ofRoot(this.side, measures));
    pixels.write(content, corrections.ofContent(measures, isFixed ? height : undefined));

    const scrollArea = popover.getDomRef('scroll');
    if (content && scrollArea && PageGeometry.boxOf(scrollArea).width <= content.clientWidth) {
      scrollArea.style.display = 'block';
    }
  }

  private pointArrow(scene: Scene): void {
    const arrow = this.popover.getDomRef('arrow');
    if (!arrow) {
      return;
    }
    arrow.classList.add(ARROW_CLASSES[this.side]);
    let isAtFooter = this.side === 'Top' && !!this.popover.getFooter();

    if (PageGeometry.boxOf(scene.root).width) {
      const measures = measure.all(this.popover, scene);
      const place = corrections.ofArrow(this.side, measures);
      pixels.write(arrow, place);
      const look = 'top' in place ? lookBeside(place.top, measures) : undefined;
      if (look) {
        arrow.classList.add(look);
        isAtFooter = look === 'kawMPopoverFooterAlignArr';
      }
    }
    if (isAtFooter) {
      arrow.classList.add('kawContrast', 'kawContrastPlus');
    }
  }
}

function sumOf(bars: Element[]): number {
  return bars.reduce((sum, bar) => sum + pixels.heightOf(bar), 0);
}

/** An arrow at the side takes the look of the bar that it stands beside. */
function lookBeside(top: number, { arrow, bars, popover }: Measures): string | undefined {
  const bottom = top + arrow.height;
  const footerTop = popover.height - bars.below;
  if (bottom <= bars.above) {
    return 'kawMPopoverHeaderAlignArr';
  }
  if (top >= footerTop) {
    return 'kawMPopoverFooterAlignArr';
  }
  return top < bars.above || bottom > footerTop ? 'kawMPopoverCrossArr' : undefined;
}

export default PopoverPlacement;
