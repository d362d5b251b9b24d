/*
 * Describes the switch between vertical and horizontal charts to the base class, which does the
 * rest.
 */
import ChartTypeUtil from '../../common/utils/ChartTypeUtil.ts';
import className from '../../common/utils/className.ts';
import type { ModelProvider } from './MenuItem.ts';
import VariantMenuItem from './VariantMenuItem.ts';

export class DirectionMenuItem extends VariantMenuItem {
  static {
    className(this, 'kaw.viz.controls.contextmenu.models.DirectionMenuItem');
  }

  constructor(model: ModelProvider) {
    super(model, {
      key: 'DIRECTION',
      states: ['vertical', 'horizontal'],
      stateOf: ChartTypeUtil.getDirection,
      change: ChartTypeUtil.changeDirection,
    });
  }

  /**
   * ContextMenu calls this by name to report the direction after a click.
   */
  getDirection(): string | undefined {
    return this._state();
  }
}
export default DirectionMenuItem;
