/*
 * Describes the switch between normal and full stacking to the base class, which does the rest.
 */
import ChartTypeUtil from '../../common/utils/ChartTypeUtil.ts';
import className from '../../common/utils/className.ts';
import type { ModelProvider } from './MenuItem.ts';
import VariantMenuItem from './VariantMenuItem.ts';

export class StackingMenuItem extends VariantMenuItem {
  static {
    className(this, 'kaw.viz.controls.contextmenu.models.StackingMenuItem');
  }

  constructor(model: ModelProvider) {
    super(model, {
      key: 'STACKING',
      states: ['normal', 'full'],
      stateOf: ChartTypeUtil.getStacking,
      change: ChartTypeUtil.changeStacking,
    });
  }

  /**
   * ContextMenu calls this by name to report the stacking after a click.
   */
  getStacking(): string | undefined {
    return this._state();
  }
}
export default StackingMenuItem;
