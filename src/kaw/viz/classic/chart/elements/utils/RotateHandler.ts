/*
 * Rotates a module step by step: `rotateStart` takes over its angles and the pointer's place, and
 * each `rotateMove` adds the way since the last event and hands the new angles to the module.
 * Moves without a module are ignored.
 */
import type { InputEvent } from '../../../behaviors/contract.ts';
import type { ModuleWith } from '../../../modules/contract.ts';

type RotatingModule = ModuleWith<'rotate'>;

/** Turns a module as the pointer moves: two pixels are one degree. */
export class RotateHandler {
  _xAngle?: number;
  _yAngle?: number;
  _oldX?: number;
  _oldY?: number;
  _module: RotatingModule | null = null;

  rotateStart({ data: { point } }: InputEvent, module: RotatingModule): void {
    const { xAngle, yAngle } = module.rotate();

    this._module = module;
    this._xAngle = xAngle;
    this._yAngle = yAngle;
    this._oldX = point!.x;
    this._oldY = point!.y;
  }

  rotateMove({ data: { point } }: InputEvent): void {
    if (!this._module) {
      return;
    }
    const { x, y } = point!;
    // Moving 20 pixels to the right takes 10 degrees off.
    const yAngle = this._yAngle! + (this._oldX! - x) / 2;
    const xAngle = this._xAngle! + (y - this._oldY!) / 2;

    // The angle wraps round, so -185 becomes 175, whereas the tilt below stops at 90 degrees
    // either way.
    this._yAngle = yAngle > 180 ? yAngle - 360 : yAngle < -180 ? yAngle + 360 : yAngle;
    this._xAngle = Math.min(Math.max(xAngle, -90), 90);
    this._oldX = x;
    this._oldY = y;
    this._module.rotate({ xAngle: this._xAngle, yAngle: this._yAngle });
  }

  rotateEnd(_event?: InputEvent): void {
    this._module?.rotateEnd?.();
  }

  destroy(): void {
    this._module = null;
  }
}

export default RotateHandler;
