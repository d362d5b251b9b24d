/*
 * Edits the value axis: its line, labels, title, scale and size. The constructor queries the
 * properties and passes them to _build, which adds the controls from top to bottom, each with a
 * callback that writes its change to the chart. The scale is shown as a factor of the automatic
 * range but stored as fixed ends, so _build and _valueScaleChanged convert in opposite directions
 * and have to agree.
 */
import LangManager from '../../../common/managers/LangManager.ts';
import ChartTypeUtil from '../../../common/utils/ChartTypeUtil.ts';
import CSSHelper from '../../helpers/CSSHelper.ts';
import FontPicker from '../../pickers/FontPicker.ts';
import PickerEvent from '../../pickers/PickerEvent.ts';
import SwitchPicker from '../../pickers/SwitchPicker.ts';
import addSlider from '../../utils/addSlider.ts';
import fieldsOf from '../fieldsOf.ts';
import SectionView, { type Fields } from '../SectionView.ts';

const LINE = 'valueAxis.axisLine.visible';
const TICKS = 'valueAxis.axisTick.visible';
const LABELS = 'valueAxis.label.visible';
const TITLE = 'valueAxis.title.visible';
const SCALE = 'plotArea.primaryScale';
/** The share of the chart that the axis may take. */
const SIZE = 0.15;

/** To hundredths, of which small values would keep nothing. */
const rounded = (value: number) =>
  Math.abs(value) < 0.1 ? Number(value.toPrecision(2)) : Math.round(value * 100) / 100;

export class ValueAxisView extends SectionView {
  /**
   * In a lying chart the value axis runs horizontally, so the room it takes is a height. The field
   * is set before the constructor body goes on, which matters because _initialProperties reads it.
   */
  readonly _axisSizeProperty = ChartTypeUtil.isLying(this._vizProxy.getType())
    ? 'valueAxis.layout.maxHeight'
    : 'valueAxis.layout.maxWidth';

  private _axisLabelFont: FontPicker | undefined;

  constructor(...given: ConstructorParameters<typeof SectionView>) {
    super(...given);
    const fields = this._initialProperties();
    if (fields) {
      this._build(fields);
    }
  }

  _initialProperties(): Fields | null | undefined {
    return this._queryProperties(
      fieldsOf(
        `${SCALE}.maxValue`,
        `${SCALE}.autoMaxValue`,
        `${SCALE}.fixedRange`,
        this._axisSizeProperty,
        ...[LINE, TITLE, LABELS, TICKS],
        ...CSSHelper.FontProperties,
      ),
    );
  }

  _showLabel(isShown: boolean): void {
    this._axisLabelFont?.visible(isShown);
    this._updateProperty(LABELS, isShown);
  }

  /** The ends of the axis become multiples of those that it would have by itself. */
  _valueScaleChanged(given: number | string): void {
    const factor = Number(given);
    // The automatic ends are read anew and the factor is applied to them, not to the current ends,
    // so changes do not pile up: 1.5 followed by 2 gives twice the range, not three times.
    const names = ['autoMaxValue', 'autoMinValue'].map((name) => `${SCALE}.${name}`);
    const fields = this._queryProperties(fieldsOf(...names)) ?? {};
    const [most, least] = names.map((name) => fields[name]);
    // With automatic ends of 120 and -40, a factor of 1.5 writes 180 and -60. The lower end is
    // written only if the two lie on opposite sides of zero; for 120 and 0 just the maximum
    // changes. An end of 0.004 stays 0.004, where hundredths would make it 0. Without fixedRange
    // the written ends would not be marked as fixed.
    this._updateProperties({
      [`${SCALE}.maxValue`]: rounded(most * factor),
      ...(most * least < 0 && { [`${SCALE}.minValue`]: rounded(least * factor) }),
      [`${SCALE}.fixedRange`]: true,
    });
  }

  private _build(fields: Fields): void {
    const { _parts: parts, _dom$: parent$ } = this;
    // One switch drives line and ticks together, and it shows the state of the line.
    this._addSwitch('SHOW_AXIS_LINE', fields[LINE], (isShown) =>
      this._updateProperties({ [LINE]: isShown, [TICKS]: isShown }),
    );
    this._addSwitch('SHOW_AXIS_LABEL', fields[LABELS], (isShown) => this._showLabel(isShown));
    const font$ = this._createItemRow(1, 'view-item-indent1').children();
    // The font row is there from the start and merely hidden while labels are off, so that
    // _showLabel can bring it back.
    this._axisLabelFont = parts.add(new FontPicker(font$, fields)).visible(fields[LABELS]);
    this._axisLabelFont.addEventListener(PickerEvent.PICKED_ITEM_CHANGED, ({ data }) =>
      this._updateProperties(data.changedItem!),
    );
    this._addSwitch('SHOW_AXIS_TITLE', fields[TITLE], (isShown) =>
      this._updateProperty(TITLE, isShown),
    );

    // The reverse of _valueScaleChanged: a fixed maximum of 180 over an automatic one of 120 puts
    // the slider at 1.5. A range that is not fixed starts at 1, and so does an automatic maximum
    // of 0 or none, which could not be divided by.
    const { [`${SCALE}.maxValue`]: most, [`${SCALE}.autoMaxValue`]: automatic } = fields;
    addSlider(parent$, parts, {
      text: 'PROPERTY_EDITOR_VALUE_SCALE',
      min: 1,
      max: 3,
      step: 0.1,
      value: fields[`${SCALE}.fixedRange`] && automatic ? most / automatic : 1,
      change: (factor) => this._valueScaleChanged(factor),
    });
    addSlider(parent$, parts, {
      text: 'PROPERTY_EDITOR_AXIS_SIZE',
      max: 1,
      step: 0.05,
      value: fields[this._axisSizeProperty] ?? SIZE,
      // The share is a fraction of the chart, so 1 is all of it.
      change: (share) => this._updateProperty(this._axisSizeProperty, share),
    });
  }

  private _addSwitch(key: string, isOn: boolean, change: (isOn: boolean) => void): void {
    const cell$ = this._createItemRow(1, 'view-item').children();
    const text = LangManager.get(`PROPERTY_EDITOR_${key}`);
    const picker = this._parts.add(new SwitchPicker(cell$, isOn, { text }));
    picker.addEventListener(PickerEvent.PICKED_ITEM_CHANGED, ({ data }) => change(data.pickedItem));
  }
}
export default ValueAxisView;
