/*
 * Edits the line, labels, icons and size of the category axis. The constructor queries the current
 * values once and builds the controls from them, or builds nothing if the query gives no fields.
 * From then on data flows from the controls to the chart: the label callbacks read LabelControls
 * and write the result. Switching the icons also resets the axis size, so that handler moves the
 * slider as well.
 */
import type { Slider } from '../../../../../ui/commons/Slider.ts';
import LangManager from '../../../common/managers/LangManager.ts';
import ChartTypeUtil from '../../../common/utils/ChartTypeUtil.ts';
import CSSHelper from '../../helpers/CSSHelper.ts';
import PickerEvent from '../../pickers/PickerEvent.ts';
import SwitchPicker from '../../pickers/SwitchPicker.ts';
import addSlider from '../../utils/addSlider.ts';
import fieldsOf from '../fieldsOf.ts';
import LabelControls from '../helpers/LabelControls.ts';
import SectionView, { type Fields } from '../SectionView.ts';

const LINE = 'categoryAxis.axisLine.visible';
const TICKS = 'categoryAxis.axisTick.visible';
/** Shares of the chart that the axis may take, without icons and with them. */
const SIZE = 0.25;
const SIZE_WITH_ICONS = 0.5;

export class CategoryAxisView extends SectionView {
  /**
   * The axis runs along the side when the bars lie, so its room is a width there and a height
   * otherwise. Set before the constructor body runs, which uses it in the query.
   */
  readonly _axisSizeProperty = ChartTypeUtil.isLying(this._vizProxy.getType())
    ? 'categoryAxis.layout.maxWidth'
    : 'categoryAxis.layout.maxHeight';

  private _axisLineVisible!: SwitchPicker;
  private _labels!: LabelControls;
  private _axisSize!: Slider;

  constructor(...given: ConstructorParameters<typeof SectionView>) {
    super(...given);
    const fields = this._initialProperties();
    if (fields) {
      this._build(fields);
    }
  }

  _initialProperties(): Fields | null | undefined {
    const icon = ['iconSVG', 'iconColor', 'iconSize', 'iconVisible'];
    return this._queryProperties(
      fieldsOf(LINE, 'textVisible', this._axisSizeProperty, ...icon, ...CSSHelper.FontProperties),
    );
  }

  /** Without a value, the labels are as the chart has them. */
  _showHideAxisLabel(): void {
    const isShown = this._labels.isTextShown();
    this._labels.showFont(isShown);
    this._updateProperty('textVisible', isShown ? undefined : false);
  }

  _showHideAxisImage(): void {
    const iconVisible = this._labels.isIconShown();
    // Replaces a size chosen by hand: with the slider at 0.35, checking the box gives 0.5, and
    // unchecking it then gives 0.25.
    const axisSize = iconVisible ? SIZE_WITH_ICONS : SIZE;
    this._labels.showIcon(iconVisible);
    this._axisSize.setValue(axisSize);
    // Written in one update, so that the icons and the room for them change together.
    this._updateProperties({
      ...this._labels.read('imageIcon', 'imageColor', 'imageSizeSlider'),
      iconVisible,
      [this._axisSizeProperty]: axisSize,
    });
  }

  private _build(fields: Fields): void {
    const line$ = this._createItemRow(1, 'view-item').children();
    const text = LangManager.get('PROPERTY_EDITOR_SHOW_AXIS_LINE');
    // One switch stands for line and ticks. Its state comes from the line, and a change writes
    // both.
    this._axisLineVisible = this._parts.add(new SwitchPicker(line$, fields[LINE], { text }));
    this._axisLineVisible.addEventListener(PickerEvent.PICKED_ITEM_CHANGED, ({ data }) =>
      this._updateProperties({ [LINE]: data.pickedItem, [TICKS]: data.pickedItem }),
    );

    const { _parts: parts, _dom$: parent$ } = this;
    this._labels = new LabelControls({ parent$, parts, fields });
    // Unset means shown. Other values pass through unchanged, so false unchecks the box and null
    // is left for the toggle conversion.
    const isShown = fields.textVisible === undefined || fields.textVisible;
    this._labels.addText(
      isShown,
      () => this._showHideAxisLabel(),
      () => this._updateProperties(this._labels.read('fontPicker')),
    );
    this._labels.addIcon(
      this._uiConfig.icons,
      () => this._showHideAxisImage(),
      () => this._updateProperties(this._labels.read('imageIcon', 'imageColor', 'imageSizeSlider')),
    );
    this._axisSize = addSlider(parent$, parts, {
      text: 'PROPERTY_EDITOR_AXIS_SIZE',
      max: 1,
      step: 0.05,
      value: fields[this._axisSizeProperty] ?? SIZE,
      // Writes to maxWidth or maxHeight, as chosen when the view was created.
      change: (share) => this._updateProperty(this._axisSizeProperty, share),
    });
  }
}
export default CategoryAxisView;
