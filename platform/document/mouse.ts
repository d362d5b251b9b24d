import type { DocumentWindow } from './services.ts';

/** Gives events of the mouse the number of the pressed button, counted from 1, as browsers do. */
export function installMouse({ MouseEvent }: DocumentWindow): void {
  Object.defineProperty(MouseEvent.prototype, 'which', {
    configurable: true,
    get(this: MouseEvent) {
      // moving alone presses nothing
      const isPressed = this.buttons > 0 || !/move|over|out|enter|leave/.test(this.type);
      return isPressed ? this.button + 1 : 0;
    },
  });
}
