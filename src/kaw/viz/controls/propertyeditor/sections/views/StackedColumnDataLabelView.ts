/*
 * Leaves its editing to a data label helper, which is created with the view and destroyed and
 * released after the view itself.
 */
import DataLabelViewHelper from '../helpers/DataLabelViewHelper.ts';
import SectionView from '../SectionView.ts';

export class StackedColumnDataLabelView extends SectionView {
  _helper: DataLabelViewHelper | null = this._createHelper(DataLabelViewHelper, {
    showDataLabel: true,
    showDataLabelImage: false,
  });

  override destroy(): void {
    super.destroy();
    this._helper?.destroy();
    this._helper = null;
  }
}
export default StackedColumnDataLabelView;
