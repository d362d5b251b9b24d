/*
 * Listens for a press on the parent of its container and then follows the pointer. The angle is
 * read once at the press, and each move is measured from there, so moves do not add up; the result
 * is stored in the container, which is drawn again.
 */
import followPointer from '../../util/followPointer.ts';
import type { ContainerModule } from '../contract.ts';
import GestureController from './GestureController.ts';

/** Turns one of many charts about its upright axis as the pointer is dragged on it: two pixels a degree. */
export class Rotate extends GestureController {
  private _stop: (() => void) | null = null;

  override module(cell?: ContainerModule | null): unknown {
    if (cell === undefined) {
      return super.module();
    }
    this._listen(null);
    super.module(cell);
    this._listen((event) => this._start(event));
    return this;
  }

  override destroy(): void {
    this._stop?.();
    this._listen(null);
    super.destroy();
  }

  private _listen(listener: ((event: MouseEvent) => void) | null): void {
    this._container?.parent?.()?.on('pointerdown.rotate', listener);
  }

  private _start({ clientX: start }: MouseEvent): void {
    const cell = this._container as ContainerModule;
    const { yAngle = 0 } = cell.properties();

    this._stop?.();
    if (this._isEnabled()) {
      this._stop = followPointer(({ clientX }) => {
        const angle = yAngle + (start - clientX) / 2;
        // Keeps the angle within half a turn of zero: from 170, a drag of 40 pixels to the left
        // gives 190, and taking off one turn leaves -170.
        const turns = Math.round(angle / 360);
        cell.properties({ xyContainer: { yAngle: angle - 360 * turns } });
        cell(cell.parent());
      });
    }
  }
}

export default Rotate;
