/*
 * Puts a title into a container: the constructor nests the text part in a title part and appends
 * that to the container, and show and hide switch the outer part, so the text goes with it.
 */
import className from '../../common/utils/className.ts';
import WidgetBase, { type Wrapped } from './WidgetBase.ts';

export class WidgetTitle extends WidgetBase<{ title: string }> {
  static {
    className(this, 'kaw.viz.controls.geo.widgets.WidgetTitle');
  }

  private readonly _title$: Wrapped;

  constructor(container$: Wrapped, config: { title: string }) {
    super(container$, config);
    const text$ = this._part('section-category-title-text').text(config.title);
    this._title$ = this._part('section-category-title').append(text$).appendTo(container$);
  }

  show(): void {
    this._title$.show();
  }

  hide(): void {
    this._title$.hide();
  }
}
export default WidgetTitle;
