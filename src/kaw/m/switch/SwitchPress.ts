/**
 * One press of a switch, which may become a drag. The handle travels between two offsets that the
 * theme names, and the switch is on towards the end of the line, where the offset is nearest to 0.
 */
import assert from '../../base/assert.ts';
import Localization from '../../base/i18n/Localization.ts';
import Parameters from '../../ui/core/theming/Parameters.ts';
import type { ControlEvent, TouchPoint } from '../../ui/events/ControlEvent.ts';
import { SidewaysFinger } from '../../ui/events/SidewaysFinger.ts';
import touch from '../library/touch.ts';
import type { Switch } from '../Switch.ts';

/** Pixels that a finger moves without dragging. */
const SLACK = 6;

export class SwitchPress {
  private readonly control: Switch;
  private readonly touchId: number;
  private readonly start: TouchPoint;
  private readonly lowest = readOffset('_kaw_m_Switch_OnPosition', -32);
  private readonly highest = readOffset('_kaw_m_Switch_OffPosition', 0);
  private readonly side = Localization.getRTL() ? 'right' : 'left';
  /** The handle stays inside the focus outline. */
  private readonly bound: number;
  /** None until the press has become a drag. */
  private draggedState: boolean | undefined;
  /** The finger wanted to scroll the page. */
  private isAstray = false;

  constructor(control: Switch, start: TouchPoint) {
    const track = control.getDomRef('switch')!;
    const outline = Number.parseInt(getComputedStyle(track).outlineOffset, 10);
    this.control = control;
    this.touchId = start.identifier ?? 0;
    this.start = start;
    this.bound = Number.isNaN(outline) ? this.highest : outline;
    track.classList.add('kawMSwtPressed');
  }

  move(event: ControlEvent): void {
    assert(this.goesOn(event), 'missing touchend');
    const point = touch.find(event.changedTouches, this.touchId);
    const distance = point ? point.pageX - this.start.pageX : 0;
    if (point && this.draggedState === undefined) {
      this.isAstray ||= SidewaysFinger.isScrolling(this.start, point);
    }
    if (
      point &&
      !this.isAstray &&
      (Math.abs(distance) >= SLACK || this.draggedState !== undefined)
    ) {
      const rest = this.control.getState() ? this.highest : this.lowest;
      this.slide(rest + (this.side === 'left' ? distance : -distance));
    }
  }

  /** Whether the finger that has begun the press is still down. */
  goesOn(event: ControlEvent): boolean {
    return !!touch.find(event.touches, this.touchId);
  }

  /** Takes back what the press has shown, and answers the state that the user wants. */
  end(): boolean {
    const { control } = this;
    control.getDomRef('switch')?.classList.remove('kawMSwtPressed');
    control.getDomRef('inner')?.style.removeProperty(this.side);
    this.show(control.getState());
    return this.draggedState ?? (this.isAstray ? control.getState() : !control.getState());
  }

  private slide(wanted: number): void {
    const offset = Math.min(Math.max(wanted, this.lowest), this.highest, this.bound);
    this.control.getDomRef('inner')?.style.setProperty(this.side, `${offset}px`);
    this.draggedState = Math.abs(offset) < Math.abs(this.lowest - this.highest) / 2;
    this.show(this.draggedState);
  }

  private show(state: boolean): void {
    const classes = this.control.getDomRef('switch')?.classList;
    classes?.toggle('kawMSwtOn', state);
    classes?.toggle('kawMSwtOff', !state);
  }
}

export default SwitchPress;

function readOffset(name: string, builtIn: number): number {
  const offset = Number.parseFloat(Parameters.get(name));
  return Number.isNaN(offset) ? builtIn : offset;
}
