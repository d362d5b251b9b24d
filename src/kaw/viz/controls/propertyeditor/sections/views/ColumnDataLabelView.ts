/*
 * Offers text and icon settings for column labels through a helper, which this view destroys
 * itself because it is not added to _parts.
 */
import DataLabelViewHelper from '../helpers/DataLabelViewHelper.ts';
import SectionView from '../SectionView.ts';

export class ColumnDataLabelView extends SectionView {
  _helper: DataLabelViewHelper | null = this._createHelper(DataLabelViewHelper, {
    showDataLabel: true,
    showDataLabelImage: true,
    icons: this._uiConfig.icons,
  });

  override destroy(): void {
    super.destroy();
    this._helper?.destroy();
    this._helper = null;
  }
}
export default ColumnDataLabelView;
