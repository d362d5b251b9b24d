import Localization from '../../../../base/i18n/Localization.ts';
import { Timers } from '../../../../base/util/Timers.ts';
import type { Image } from '../../../../m/Image.ts';
import ImageHelper from '../../../../m/ImageHelper.ts';
import type { Icon } from '../../../../ui/core/Icon.ts';
import Device from '../../../../ui/Device.ts';
import reading from '../../../../ui/dom/reading.ts';
import type { ProcessFlow } from '../ProcessFlow.ts';
import withTexts from '../util/withTexts.ts';

type Side = 'left' | 'right';

/** In pixels, by zoom level. */
const STEPS = { One: 240, Two: 192, Three: 168, Four: 128 };
const THRESHOLD = 20;
/** Between two zooms by the wheel, in milliseconds. */
const WHEEL_PAUSE = 300;
const SCROLLABLE = ['kawPFHScrollable', 'kawPFHNotScrollable'] as const;
const ENDS = {
  forward: ['kawPFHScrollForward', 'kawPFHNoScrollForward'],
  back: ['kawPFHScrollBack', 'kawPFHNoScrollBack'],
} as const;

const capitalised = { left: 'Left', right: 'Right' } as const;

/**
 * Scrolls a process flow that is wider than its room: with arrows on both sides, beside which stands how
 * many steps are hidden there. In languages that are written from the right, the left arrow is at the right.
 */
export class FlowScrolling {
  private readonly _flow: ProcessFlow;
  private readonly _timers = new Timers();
  private readonly _arrows: Partial<Record<Side, Icon | Image>> = {};
  private _container: HTMLElement | null = null;
  /** Where the user has scrolled to. */
  private _place = { scrollLeft: 0, scrollTop: 0 };
  /** Whether it was wider than its room when it was last measured. */
  isScrollable = false;
  private readonly _canScroll = { forward: false, back: false };

  constructor(flow: ProcessFlow) {
    this._flow = flow;
  }

  destroy(): void {
    this.detach();
    this._timers.stopAll();
    for (const arrow of Object.values(this._arrows)) {
      arrow.destroy();
    }
  }

  /** Made once. */
  arrow(side: Side): Icon | Image {
    const isDesktop = Device.system.desktop;
    const key = `PF_ARROW_ICON_${side.toUpperCase()}`;
    const src = isDesktop ? `kaw-icon://navigation-${side}-arrow` : `kaw-icon://slim-arrow-${side}`;
    this._arrows[side] ??= withTexts(
      ImageHelper.getImageControl(
        this._flow.getId(`arrowScroll${capitalised[side]}`),
        null,
        this._flow,
        { src, useIconTooltip: false },
        ['kawPFHArrowScroll', `kawPFHArrowScroll${capitalised[side]}`],
      ),
      { alt: key, tooltip: key },
    );
    return this._arrows[side];
  }

  /** As they were found when the flow was last measured. */
  classes(): string[] {
    return this.isScrollable
      ? [SCROLLABLE[0], pick('forward', this._canScroll), pick('back', this._canScroll)]
      : [SCROLLABLE[1]];
  }

  attach(): void {
    this.detach();
    const container = this._flow._getScrollContainer();
    if (container && container !== this._container) {
      // in a tab that shows again, all is drawn anew
      Object.assign(container, this._place);
    }
    this._container = container;
    container?.addEventListener('scroll', this._onScroll);
    container?.addEventListener('wheel', this._onWheel, { passive: false });
    this.update();
  }

  detach(): void {
    this._container?.removeEventListener('scroll', this._onScroll);
    this._container?.removeEventListener('wheel', this._onWheel);
  }

  /** Answers whether one of the arrows was pressed. */
  scrollBy(pressed: Element): boolean {
    const arrow = pressed.closest('.kawPFHArrowScroll');
    if (!arrow) {
      return false;
    }
    const direction = arrow.id.endsWith('Left') ? -1 : 1;
    if (Device.system.desktop) {
      const left = direction * this._step() * (Localization.getRTL() ? -1 : 1);
      this._container?.scrollBy({ left, behavior: 'smooth' });
    }
    return true;
  }

  /** Whoever gets the focus comes to the middle, unless all of it shows. The page follows as far as it has to. */
  reveal(element: Element): void {
    const container = this._container;
    if (!container || !this._flow.getScrollable()) {
      return;
    }
    const [box, room] = [element, container].map((one) => one.getBoundingClientRect());
    const isAcross = box.left >= room.left && box.right <= room.right;
    const isDown = box.top >= room.top && box.bottom <= room.bottom;
    element.scrollIntoView({
      inline: isAcross ? 'nearest' : 'center',
      block: isDown ? 'nearest' : 'center',
      behavior: 'smooth',
    });
  }

  /** Where the middle of what shows lies, as a share of the whole. From right to left, offsets are negative. */
  readMiddle(): { x: number; y: number } | undefined {
    const container = this._container;
    return (
      (container?.isConnected && {
        x: (Math.abs(container.scrollLeft) + container.clientWidth / 2) / container.scrollWidth,
        y: (container.scrollTop + container.clientHeight / 2) / container.scrollHeight,
      }) ||
      undefined
    );
  }

  showMiddle({ x, y }: { x: number; y: number }): void {
    const container = this._container;
    if (container) {
      const start = x * container.scrollWidth - container.clientWidth / 2;
      container.scrollLeft = Localization.getRTL() ? -start : start;
      container.scrollTop = y * container.scrollHeight - container.clientHeight / 2;
      this.update();
    }
  }

  update(): void {
    const root = this._flow.getDomRef();
    if (!this._container || !root) {
      return;
    }
    const { scrollWidth, clientWidth, scrollLeft, scrollTop } = this._container;
    this.isScrollable = scrollWidth > clientWidth;
    toggle(root, SCROLLABLE, this.isScrollable);

    // half pixels are rounded up
    const overflow = scrollWidth - clientWidth === 1 ? 0 : scrollWidth - clientWidth;
    const before = Math.abs(scrollLeft);
    const behind = Math.max(0, overflow - before);
    this._canScroll.back = this.isScrollable && before > THRESHOLD;
    this._canScroll.forward = this.isScrollable && behind > THRESHOLD;
    for (const end of ['forward', 'back'] as const) {
      toggle(root, ENDS[end], this.isScrollable && this._canScroll[end]);
    }
    this._write('Left', before);
    this._write('Right', behind);
    root.classList.toggle('kawPFHScrolledDown', this._flow.getScrollable() && scrollTop > 0);
  }

  private _write(side: 'Left' | 'Right', hidden: number): void {
    const counter = this._flow.getDomRef(`counter${side}`);
    if (counter) {
      counter.textContent = String(Math.round(hidden / this._step()));
    }
  }

  private _step(): number {
    return STEPS[this._flow.getZoomLevel()] ?? STEPS.Two;
  }

  private readonly _onScroll = (): void => {
    const { scrollLeft, scrollTop } = this._container!;
    this._place = { scrollLeft, scrollTop };
    this.update();
  };

  /**
   * However fast the wheel turns, the flow zooms by one level at a time. In a page that scrolls, the wheel is
   * for that, unless the Ctrl key is held.
   */
  private readonly _onWheel = (event: WheelEvent): void => {
    if (!event.ctrlKey && reading.findScroller(this._flow.getDomRef())) {
      return;
    }
    event.preventDefault();
    event.stopPropagation();
    if (!this._timers.isPending('wheel') && event.deltaY !== 0) {
      this._timers.restart('wheel', () => undefined, WHEEL_PAUSE);
      if (event.deltaY > 0) {
        this._flow.zoomOut();
      } else {
        this._flow.zoomIn();
      }
    }
  };
}
export default FlowScrolling;

const pick = (end: keyof typeof ENDS, state: Record<string, boolean>) =>
  ENDS[end][state[end] ? 0 : 1];

function toggle(element: Element, [on, off]: readonly [string, string], isOn: boolean): void {
  element.classList.toggle(on, isOn);
  element.classList.toggle(off, !isOn);
}
