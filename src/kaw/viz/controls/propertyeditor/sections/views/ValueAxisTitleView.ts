/*
 * Hands the editing of the value axis title to a text helper, telling it the switch's text and the
 * property behind it, and adds that helper to the view's parts.
 */
import LangManager from '../../../common/managers/LangManager.ts';
import TextViewHelper from '../helpers/TextViewHelper.ts';
import SectionView from '../SectionView.ts';

export class ValueAxisTitleView extends SectionView {
  constructor(...given: ConstructorParameters<typeof SectionView>) {
    super(...given);
    const text = LangManager.get('PROPERTY_EDITOR_SHOW_AXIS_TITLE');
    const visible = { text, propertyField: 'valueAxis.title.visible' };
    this._parts.add(this._createHelper(TextViewHelper, { visible }));
  }
}
export default ValueAxisTitleView;
