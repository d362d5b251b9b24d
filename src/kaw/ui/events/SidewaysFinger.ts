/**
 * A finger that goes down on something that is dragged sideways may want to scroll the page instead.
 * That shows only when it has moved or left, and until then it must change nothing.
 */
import stopsScrolling from '../dom/stopsScrolling.ts';
import type { ControlEvent } from './ControlEvent.ts';

interface Point {
  clientX: number;
  clientY: number;
}

/** How far a finger strays while it taps, and how far it goes before it drags, in pixels. */
const STRAY = 10;
const SLACK = 3;

export class SidewaysFinger {
  private press: ControlEvent | undefined;

  static isScrolling(start: Point, now: Point): boolean {
    const down = Math.abs(now.clientY - start.clientY);
    return down > STRAY && down > Math.abs(now.clientX - start.clientX);
  }

  /** Two fingers zoom the page. */
  wait(press: ControlEvent): void {
    const isForPage = (press.touches?.length ?? 0) > 1 || stopsScrolling(press.originalEvent);
    this.press = isForPage ? undefined : press;
  }

  /** Answers the press as soon as the finger drags. */
  move({ changedTouches }: ControlEvent): ControlEvent | undefined {
    const start = this.press?.targetTouches?.[0];
    const now = changedTouches?.[0];
    if (!start || !now) {
      return undefined;
    }
    if (SidewaysFinger.isScrolling(start, now)) {
      this.press = undefined;
    }
    return Math.abs(now.clientX - start.clientX) > SLACK ? this.end() : undefined;
  }

  /** Answers the press if the finger has only tapped. */
  end(): ControlEvent | undefined {
    const { press } = this;
    this.press = undefined;
    return press;
  }
}

export default SidewaysFinger;
