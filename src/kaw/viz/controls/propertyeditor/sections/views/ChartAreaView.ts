/*
 * Edits the size and the fill of the chart area; the size helper is a field, so its rows are made
 * before the fill.
 */
import SizeViewHelper from '../helpers/SizeViewHelper.ts';
import type SectionView from '../SectionView.ts';
import FillView from './FillView.ts';

export class ChartAreaView extends FillView {
  readonly _helper = this._parts.add(this._createHelper(SizeViewHelper, {}));

  constructor(...given: ConstructorParameters<typeof SectionView>) {
    super(...given);
    this._addFill('view-item-row');
  }
}
export default ChartAreaView;
