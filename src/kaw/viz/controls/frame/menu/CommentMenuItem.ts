/*
 * Defines the menu entry for adding a comment, which shows itself only if data points are selected
 * and the chart's type supports comments. Model and selection are asked anew on each call, so the
 * answers follow the chart as it changes.
 */
import ChartTypeUtil from '../../common/utils/ChartTypeUtil.ts';
import className from '../../common/utils/className.ts';
import menuItemTable from '../../contextmenu/menuItemTable.ts';
import MenuItem, { type ModelProvider } from '../../contextmenu/models/MenuItem.ts';
import type VizProxy from '../../runtime/VizProxy.ts';

/** Comments on the selected data points, where the chart takes comments. */
export class CommentMenuItem extends MenuItem {
  static {
    className(this, 'kaw.viz.controls.frame.menu.CommentMenuItem');
  }

  /**
   * A function and not the model itself: call it each time instead of keeping its result.
   */
  private readonly _model: ModelProvider;
  private readonly _proxy: VizProxy;

  constructor(model: ModelProvider, proxy: VizProxy) {
    super('comment', menuItemTable.textOf('COMMENT'));
    this._model = model;
    this._proxy = proxy;
  }

  getDirection(): string | undefined {
    return ChartTypeUtil.getDirection(this._model().type());
  }

  /**
   * A missing selection counts as an empty one, and the model is then not asked at all.
   */
  override isVisible(): boolean {
    return (
      !!this._proxy.getSelection()?.length &&
      menuItemTable.supports('comment', this._model().type())
    );
  }
}
export default CommentMenuItem;
