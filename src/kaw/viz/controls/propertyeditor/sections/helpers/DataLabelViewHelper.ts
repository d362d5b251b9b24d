import InfoChartUtil from '../../../common/utils/InfoChartUtil.ts';
import CSSHelper, { type FontItem } from '../../helpers/CSSHelper.ts';
import type { IconEntry } from '../../pickers/icons.ts';
import fieldsOf from '../fieldsOf.ts';
import type { Fields } from '../SectionView.ts';
import SectionViewHelper from '../SectionViewHelper.ts';
import LabelControls from './LabelControls.ts';

interface Config {
  showDataLabel: boolean;
  showDataLabelImage?: boolean;
  icons?: readonly IconEntry[];
}

const SCALE = 'plotArea.primaryScale';
/** How much longer the axis gets, so that labels beyond the bars have room. */
const RANGE_FACTOR = 1.2;

/** Edits the texts and icons of data labels. */
export class DataLabelViewHelper extends SectionViewHelper<Config> {
  private readonly _controls: LabelControls | undefined;

  constructor(...given: ConstructorParameters<typeof SectionViewHelper<Config>>) {
    super(...given);
    const fields = this._initProperties();
    if (!fields) {
      return;
    }
    const { showDataLabel, showDataLabelImage, icons } = this._config;
    const { _parts: parts } = this;
    this._controls = new LabelControls({ parent$: this._target.dom$, parts, fields });
    if (showDataLabel) {
      this._controls.addText(
        shownOf(fields),
        () => this._textBoxChanged(),
        ({ data }) => this._fontChanged(data.changedItem!),
      );
    }
    if (showDataLabelImage) {
      this._controls.addIcon(
        icons,
        () => this._iconBoxChanged(),
        () => this._write('imageIcon', 'imageColor', 'imageSizeSlider'),
      );
    }
  }

  _initProperties(): Fields | null | undefined {
    return this._target.queryProperties(
      fieldsOf(
        'dataLabelVisible',
        'textVisible',
        ...CSSHelper.FontProperties,
        'iconVisible',
        'iconSVG',
        'iconColor',
        'iconSize',
      ),
    );
  }

  /** Labels of bars stand beyond their ends, those of columns only with icons. */
  _getRangeProperties(): Fields {
    const { textVisible, iconVisible } = this._controls!.read(
      'showDataLabel',
      'showDataLabelImage',
    );
    if (this._target.queryProperty(`${SCALE}.fixedRange`)) {
      return {};
    }
    switch (InfoChartUtil.getVizType(this._target.proxy.getType())) {
      case 'viz/bar':
        return this._getValueRange(textVisible === true || iconVisible === true);
      case 'viz/column':
        return this._getValueRange(iconVisible === true);
      default:
        return {};
    }
  }

  _getValueRange(isLonger: boolean): Fields {
    if (!isLonger) {
      return {};
    }
    const [most, least] = ['autoMaxValue', 'autoMinValue'].map((name) =>
      Number(this._target.queryProperty(`${SCALE}.${name}`)),
    );
    return {
      [`${SCALE}.maxValue`]: most * RANGE_FACTOR,
      ...(most * least < 0 && { [`${SCALE}.minValue`]: least * RANGE_FACTOR }),
      [`${SCALE}.fixedRange`]: true,
    };
  }

  private _textBoxChanged(): void {
    const fields = this._controls!.read('showDataLabel', 'fontPicker', 'showDataLabelImage');
    this._controls!.showFont(fields.textVisible === true);
    this._update(fields);
  }

  private _iconBoxChanged(): void {
    const fields = this._controls!.read(
      'showDataLabel',
      'showDataLabelImage',
      'imageIcon',
      'imageColor',
      'imageSizeSlider',
    );
    this._controls!.showIcon(fields.iconVisible === true);
    this._update(fields);
  }

  /** Labels on their marks are black or white until a colour is chosen. */
  private _fontChanged({ fontColor }: FontItem): void {
    this._target.updateProperties({
      ...this._controls!.read('fontPicker'),
      ...(fontColor && { 'plotArea.dataLabel.style.colorRange': 'all' }),
    });
  }

  private _update(fields: Fields): void {
    const dataLabelVisible = this._controls!.hasContent();
    this._target.updateProperties({
      ...fields,
      ...(dataLabelVisible !== undefined && { dataLabelVisible }),
      ...this._getRangeProperties(),
    });
  }

  private _write(...names: Parameters<LabelControls['read']>): void {
    this._target.updateProperties(this._controls!.read(...names));
  }
}
export default DataLabelViewHelper;

/** Labels have texts unless these are hidden. */
function shownOf({ dataLabelVisible, textVisible }: Fields): unknown {
  return dataLabelVisible === true && textVisible !== undefined ? textVisible : dataLabelVisible;
}
