import AxisNavigator from '../../../components/accessibility/AxisNavigator.ts';
import type { Cell, Direction, ElementId } from '../../../components/accessibility/types.ts';
import FocusZone, { type FoundId } from './FocusZone.ts';

/** The labels of an axis. Which of them there are changes with every scroll and zoom. */
export abstract class AxisZone extends FocusZone {
  override firstId(): FoundId {
    this._updateCells();
    return super.firstId();
  }

  override nextId(id: ElementId, direction: Direction, changesSeries: boolean): FoundId {
    this._updateCells();
    return super.nextId(id, direction, changesSeries);
  }

  /** The layers of labels, from the axis line outwards. */
  protected abstract _cells(): Cell[][];

  private _updateCells(): void {
    const navigator = this._getNavigator();

    if (navigator instanceof AxisNavigator) {
      navigator.updateCells(this._cells());
    }
  }
}

export default AxisZone;
