/**
 * Follows a finger or the mouse on a button. A press of the mouse that ends on another part of the button
 * than it began on, or outlasts a rendering, may give no tap: its end presses then, and a tap that comes
 * all the same is passed over. A finger always gives its tap, and none where it has scrolled.
 */
import Device from '../../ui/Device.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import type { Button } from '../Button.ts';

/** By the part on which a gesture began, whether it may have lost its tap by ending on another. */
const LOSES_TAP = new Map<string, (endPart: string) => boolean>([
  ['-BDI-content', (end) => ['-content', '-inner', '-img'].includes(end)],
  ['-content', (end) => ['-inner', '-img'].includes(end)],
  ['-img', (end) => end !== '-img'],
]);

export class ButtonPointer {
  private readonly button: Button;
  private isDown = false;
  private startPart = '';
  private wasRendered = false;
  /** Runs while the press of the gesture that has just ended was delivered already. */
  private tapTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(button: Button) {
    this.button = button;
  }

  start(event: ControlEvent): void {
    const { button } = this;
    this.wasRendered = false;
    if (event.targetTouches?.length === 1) {
      this.isDown = true;
      button._activeButton();
    }
    if (!button._isPressable()) {
      this.startPart = '';
      return;
    }
    // these don't give the focus to a button that is clicked
    const { safari, firefox } = Device.browser;
    if ((safari || firefox) && event.originalEvent?.type === 'mousedown') {
      button.focus();
    }
    this.startPart = this.partOf(event);
  }

  end(event: ControlEvent): void {
    const isRightClick = event.which === 3 || (event.which === 1 && event.ctrlKey);
    const isStillDown = isPrimaryDown(event);
    const hasMoved = !isStillDown && LOSES_TAP.get(this.startPart)?.(this.partOf(event));
    const isByMouse = event.originalEvent?.type === 'mouseup';
    const mayLoseTap = isByMouse && (this.wasRendered || hasMoved);

    this.cancel();
    this.isDown = isStillDown;
    if (mayLoseTap && !isRightClick) {
      this.tap(event);
      this.tapTimer = setTimeout(() => this.expectTaps(), 0);
    }
  }

  cancel(): void {
    this.isDown = false;
    this.wasRendered = false;
    this.startPart = '';
    this.button._inactiveButton();
  }

  tap(event: ControlEvent): void {
    const { button } = this;
    event.setMarked();
    this.wasRendered = false;

    if (this.tapTimer !== undefined) {
      this.expectTaps();
    } else if (button._isPressable()) {
      if (Device.system.desktop && event.originalEvent?.type === 'touchend') {
        button.focus();
      }
      button.fireTap();
      button._press();
    }
  }

  /** The mouse leaves, or comes back: with its key still down, the press goes on. */
  hover(event: ControlEvent, isInside: boolean): void {
    if (!this.isDown) {
      return;
    }
    if (!isInside) {
      this.button._inactiveButton();
    } else if (isPrimaryDown(event)) {
      this.button._activeButton();
    } else {
      this.cancel();
    }
  }

  onRendered(): void {
    this.wasRendered = this.isDown;
  }

  expectTaps(): void {
    clearTimeout(this.tapTimer);
    this.tapTimer = undefined;
  }

  private partOf(event: ControlEvent): string {
    return (event.target?.id ?? '').replace(this.button.getId(), '');
  }
}

function isPrimaryDown({ originalEvent }: ControlEvent): boolean {
  return originalEvent instanceof MouseEvent && (originalEvent.buttons & 1) === 1;
}

export default ButtonPointer;
