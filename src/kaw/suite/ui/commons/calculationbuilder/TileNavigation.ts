import { declareClass } from '../../../../ui/base/declareClass.ts';
import { ItemNavigation } from '../../../../ui/core/delegate/ItemNavigation.ts';
import type { ControlEvent } from '../../../../ui/events/ControlEvent.ts';
import Keys from '../../../../ui/events/KeyCodeTable.ts';

/**
 * The arrow keys among the tiles. A formula runs from left to right on every page: in Hebrew, too,
 * "3 - a" is no "a - 3".
 */
export class TileNavigation extends ItemNavigation {
  static {
    declareClass(this, 'kaw.suite.ui.commons.calculationbuilder.TileNavigation');
  }

  static isForward({ keyCode }: ControlEvent): boolean {
    return keyCode === Keys.ARROW_RIGHT || keyCode === Keys.ARROW_DOWN;
  }

  override onkawnext(event: ControlEvent): void {
    const direction = TileNavigation.isForward(event) ? 1 : -1;
    this._move(event, 'kawnext', (index) => this._getNeighbour(index, direction, false));
  }

  override onkawprevious(event: ControlEvent): void {
    this.onkawnext(event);
  }
}

export default TileNavigation;
