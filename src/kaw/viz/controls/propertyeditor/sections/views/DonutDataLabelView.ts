/*
 * Offers text settings for donut labels through a helper that it destroys itself, as the helper is
 * not added to _parts.
 */
import DataLabelViewHelper from '../helpers/DataLabelViewHelper.ts';
import SectionView from '../SectionView.ts';

export class DonutDataLabelView extends SectionView {
  _helper: DataLabelViewHelper | null = this._createHelper(DataLabelViewHelper, {
    showDataLabel: true,
  });

  override destroy(): void {
    super.destroy();
    this._helper?.destroy();
    this._helper = null;
  }
}
export default DonutDataLabelView;
