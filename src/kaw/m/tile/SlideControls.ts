/** What shows the state of a slide tile's cycle: the pause icon, the arrows and the indicators. */
import Localization from '../../base/i18n/Localization.ts';
import { Timers } from '../../base/util/Timers.ts';
import { Icon } from '../../ui/core/Icon.ts';
import { Button } from '../Button.ts';
import type { SlideTile } from '../SlideTile.ts';
import getText from '../shared/getText.ts';
import surroundings from './surroundings.ts';

/** From one indicator to the next, in pixels. */
const INDICATOR_STEP = 24;

/** Milliseconds after which an arrow that leads nowhere is disabled. */
const ARROW_DELAY = 200;

/**
 * The slide tile calls in here around a rendering and after a step. `prepare` resets what the last
 * rendering left, and `showPosition` then brings the tab stops, the strip and the arrows in line
 * with `_show.index`. The index and the pause flag are read from `_show` on the spot and not
 * copied, so these methods have to run after `_show` has changed.
 */
export class SlideControls {
  readonly pauseIcon: Icon;
  readonly previous: Button;
  readonly next: Button;
  private readonly slides: SlideTile;
  private readonly timers = new Timers();
  /** The first of the indicators that are in sight. */
  private firstIndicator = 0;

  constructor(slides: SlideTile) {
    this.slides = slides;
    this.pauseIcon = new Icon(slides.getId('pause-play-icon'), {
      src: 'kaw-icon://media-pause',
      color: '#ffffff',
      size: '1rem',
      noTabStop: true,
    });
    slides.addAggregation('_parts', this.pauseIcon, true);
    this.previous = this.createArrow('previous', 'left', -1);
    this.next = this.createArrow('next', 'right', 1);
  }

  /** Before a rendering. */
  prepare(): void {
    // An arrow update still pending from before the rendering is dropped; `showPosition` starts a
    // new one afterwards.
    this.stop();
    this.firstIndicator = 0;
    this.previous.setTooltip(getText('SLIDETILE_PREVIOUS'));
    this.next.setTooltip(getText('SLIDETILE_NEXT'));
  }

  stop(): void {
    this.timers.stopAll();
  }

  showPause(): void {
    const { isPaused } = this.slides._show;
    // Before the icon is in the document nothing is changed here. `SlideShow.resume` and `pause`
    // both end with this call, so the icon follows either change.
    if (this.pauseIcon.getDomRef()) {
      this.pauseIcon.setSrc(isPaused ? 'kaw-icon://media-play' : 'kaw-icon://media-pause');
      this.slides.getDomRef()?.classList.toggle('kawMSTPauseIcon', !isPaused);
    }
  }

  showPosition(): void {
    const strip = this.slides.getDomRef('indicators');
    // The tab stop moves even where no strip is rendered; the strip and the arrows depend on it.
    this.moveTabStop();
    if (strip) {
      this.showIndicators(strip);
      // Restarting under one name means that quick steps end in a single update, and that update
      // reads the index valid when it fires.
      this.timers.restart('arrows', () => this.enableArrows(), ARROW_DELAY);
    }
  }

  isArrow(element: Element): boolean {
    // Containment also covers elements within an arrow. An arrow that is not rendered matches
    // nothing.
    return [this.previous, this.next].some((arrow) => arrow.getDomRef()?.contains(element));
  }

  /** The index of the indicator that an element is, else -1. */
  indexOfIndicator(element: Element): number {
    // Direct children of the strip count, so an element nested in an indicator gives -1, as does a
    // missing strip.
    return Array.from(this.slides.getDomRef('indicators')?.children ?? []).indexOf(element);
  }

  private createArrow(suffix: string, side: string, direction: 1 | -1): Button {
    // `_description` is read while the constructor runs and so must exist before these controls
    // are made. `_input` is looked up at the press and may be set later.
    const { slides } = this;
    const arrow = new Button(slides.getId(suffix), {
      icon: `kaw-icon://navigation-${side}-arrow`,
      type: 'Transparent',
      ariaDescribedBy: slides._description.text,
      press: () => slides._input.pressArrow(direction),
    });
    slides.addAggregation('_parts', arrow, true);
    return arrow;
  }

  /** Tab reaches the button of the shown article only. */
  private moveTabStop(): void {
    const shown = this.slides._getShownTile();
    for (const tile of this.slides.getTiles()) {
      const button = tile._parts.navigateAction;
      const isExcluded = tile !== shown;
      // A button whose flag already fits is left alone, which spares it a new rendering.
      if (button._bExcludeFromTabChain !== isExcluded) {
        button._bExcludeFromTabChain = isExcluded;
        if (button.getDomRef()) {
          button.invalidate();
        }
      }
    }
  }

  /** The strip moves just as far as it takes to have the shown tile's indicator in sight. */
  private showIndicators(strip: HTMLElement): void {
    const { index } = this.slides._show;
    // With index 5 and 3 indicators in sight, the earliest start is 5 - 3 + 1 = 3, so a strip at 0
    // moves to 3. Going back to index 4 keeps 3, while index 1 pulls the start down to 1. Where
    // the count is infinite, the earliest start is minus infinity and the strip stays at 0.
    const earliest = index - this.countIndicatorsInSight() + 1;
    this.firstIndicator = Math.min(Math.max(this.firstIndicator, earliest), index);

    // A start of 3 gives -72px, and 72px where texts run from right to left.
    const offset = this.firstIndicator * INDICATOR_STEP * (Localization.getRTL() ? 1 : -1);
    strip.style.transform = `translateX(${offset}px)`;
    for (const [position, indicator] of Array.from(strip.children).entries()) {
      indicator.classList.toggle('kawMSTActive', position === index);
    }
  }

  private countIndicatorsInSight(): number {
    const first = this.slides.getTiles().at(0);
    const frame = first?.getFrameType();
    if (frame === 'OneByOne') {
      // The small class counts on the slide tile as well as on its first tile, whose frame type
      // stands for the whole strip.
      const isSmall = [this.slides, first].some((tile) =>
        tile?.getDomRef()?.classList.contains(surroundings.SMALL_CLASS),
      );
      return isSmall ? 3 : 4;
    }
    return frame === 'TwoByOne' || frame === 'Stretch' ? 5 : Number.POSITIVE_INFINITY;
  }

  private enableArrows(): void {
    // With three tiles, index 0 disables `previous` and index 2 disables `next`; a single tile
    // disables both. `SlideShow.step` itself would wrap around, so the ends exist for the arrows
    // alone.
    const { index } = this.slides._show;
    this.previous.setEnabled(index > 0);
    this.next.setEnabled(index < this.slides.getTiles().length - 1);
  }
}

export default SlideControls;
