/*
 * Lets the user show the title of the category axis and set its font, by handing TextViewHelper a
 * caption and the property that holds the visibility.
 */
import LangManager from '../../../common/managers/LangManager.ts';
import TextViewHelper from '../helpers/TextViewHelper.ts';
import SectionView from '../SectionView.ts';

export class CategoryAxisTitleView extends SectionView {
  constructor(...given: ConstructorParameters<typeof SectionView>) {
    super(...given);
    const text = LangManager.get('PROPERTY_EDITOR_SHOW_AXIS_TITLE');
    const visible = { text, propertyField: 'categoryAxis.title.visible' };
    this._parts.add(this._createHelper(TextViewHelper, { visible }));
  }
}
export default CategoryAxisTitleView;
