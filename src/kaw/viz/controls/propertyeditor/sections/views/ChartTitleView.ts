/*
 * Lets the user show the chart title and set its font. Toggling it also changes the height
 * reserved for it, to 0.1 when shown and 0 when hidden, so a hidden title takes no room.
 */
import LangManager from '../../../common/managers/LangManager.ts';
import TextViewHelper from '../helpers/TextViewHelper.ts';
import SectionView from '../SectionView.ts';

/** Of the height of the chart. */
const HEIGHT = 0.1;

export class ChartTitleView extends SectionView {
  constructor(...given: ConstructorParameters<typeof SectionView>) {
    super(...given);
    const text = LangManager.get('PROPERTY_EDITOR_SHOW_CHART_TITLE');
    const updateLayout = (isVisible: boolean) =>
      this._updateProperty('title.layout.maxHeight', isVisible ? HEIGHT : 0);
    const visible = { text, propertyField: 'title.visible', updateLayout };
    this._parts.add(this._createHelper(TextViewHelper, { visible }));
  }
}
export default ChartTitleView;
