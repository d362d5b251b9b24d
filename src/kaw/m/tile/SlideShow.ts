/**
 * The cycle of a slide tile: a tile stays for the display time, then the next one slides in. A pause
 * keeps what is left of the display time. A slide always runs to its end, whatever happens meanwhile.
 */
import Localization from '../../base/i18n/Localization.ts';
import { Timers } from '../../base/util/Timers.ts';
import Geometry from '../../ui/dom/Geometry.ts';
import enumerations from '../library/enumerations.ts';
import type { SlideTile } from '../SlideTile.ts';
import animation from '../shared/animation.ts';

export class SlideShow {
  /** Of the tile that is shown, or is sliding in. */
  index = 0;
  isPaused = false;
  private readonly slides: SlideTile;
  private readonly timers = new Timers();
  /** How much of the display time had passed, and the time since which more of it passes. */
  private usedTime = 0;
  private startTime = 0;
  /** The wrapper that is sliding out. */
  private leaving: HTMLElement | undefined;
  private isRenderingDue = false;

  constructor(slides: SlideTile) {
    this.slides = slides;
  }

  /** Before a rendering, and in the end. The shown tile stays the same if it is still there. */
  abort(): void {
    this.timers.stopAll();
    this.leaving = undefined;
    this.isRenderingDue = false;
    this.usedTime = 0;
    if (!this.slides._getShownTile()) {
      this.index = 0;
    }
  }

  /** After a rendering. */
  begin(): void {
    this.sizeFrame();
    move(this.wrapperAt(this.index), '0rem');
    this.slides._controls.showPosition();
    this.resume();
  }

  resume(): void {
    const { slides, timers } = this;
    this.isPaused = false;
    if (slides._canSlide() && !this.leaving && !timers.isPending('display')) {
      this.startTime = Date.now();
      timers.restart('display', () => this.advance(), slides.getDisplayTime() - this.usedTime);
    }
    slides._controls.showPause();
  }

  pause(): void {
    if (this.timers.stop('display')) {
      this.usedTime += Date.now() - this.startTime;
    }
    this.isPaused = true;
    this.slides._controls.showPause();
  }

  /** To a neighbour; the last and the first tile are neighbours too. */
  step(direction: 1 | -1): void {
    const count = this.slides.getTiles().length;
    this.slideTo((this.index + direction + count) % count, direction < 0);
  }

  /** Paused or running, the cycle stays as it is. */
  slideTo(index: number, isBackwards = index < this.index): void {
    const leaving = this.wrapperAt(this.index);
    const coming = this.wrapperAt(index);
    if (!leaving || !coming || leaving === coming) {
      return;
    }
    this.endSlide();
    this.timers.stop('display');
    this.slides._forgetKeysOfShownTile();
    this.index = index;
    this.leaving = leaving;

    const { width } = Geometry.boxOf(leaving);
    if (width < Geometry.boxOf(coming).width) {
      this.sizeFrame();
    }
    const duration = animation.isOn() ? this.slides.getTransitionTime() : 0;
    const distance = width ? `${width}px` : '100%';
    move(coming, isBackwards ? `-${distance}` : distance);
    // measuring makes the document take that as the start of the transition
    Geometry.boxOf(coming);
    move(coming, '0rem', duration);
    move(leaving, isBackwards ? distance : `-${distance}`, duration);
    this.timers.restart('slide', () => this.endSlide(), duration);
    this.slides._controls.showPosition();
  }

  /** Has the slide tile rendered again, but not in the middle of a slide. */
  invalidateAtRest(): void {
    if (this.leaving) {
      this.isRenderingDue = true;
    } else {
      this.slides.invalidate();
    }
  }

  private advance(): void {
    this.step(1);
    this.slides._description.update();
  }

  private endSlide(): void {
    if (!this.leaving) {
      return;
    }
    move(this.leaving, '');
    this.leaving = undefined;
    this.usedTime = 0;
    this.sizeFrame();
    if (this.isRenderingDue) {
      this.slides.invalidate();
    }
    if (!this.isPaused) {
      this.resume();
    }
  }

  /** The root has the frame type of the shown tile as a class. */
  private sizeFrame(): void {
    const classes = this.slides.getDomRef()?.classList;
    const shown = this.slides._getShownTile()?.getFrameType();
    for (const frame of enumerations.FrameType) {
      classes?.toggle(frame, frame === shown);
    }
  }

  private wrapperAt(index: number): HTMLElement | null {
    return this.slides.getDomRef(`wrapper-${index}`);
  }
}

/** Offsets count from the side on which texts begin. */
function move(wrapper: HTMLElement | null, offset: string, duration = 0): void {
  const side = Localization.getRTL() ? 'right' : 'left';
  if (wrapper) {
    wrapper.style.transition = duration ? `${side} ${duration}ms` : '';
    wrapper.style[side] = offset;
  }
}

export default SlideShow;
