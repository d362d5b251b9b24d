/*
 * Connects the controls for data labels with the chart. The constructor queries the present
 * fields, builds the controls from them through LabelControls, and adds the text and icon parts
 * that the configuration asks for. Later changes take the other way: a handler reads fields back
 * from the controls and writes them to the chart through the target.
 */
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

/** Edits the texts and icons of data labels. The chart itself makes room for them on its scale. */
export class DataLabelViewHelper extends SectionViewHelper<Config> {
  private readonly _controls: LabelControls | undefined;

  constructor(...given: ConstructorParameters<typeof SectionViewHelper<Config>>) {
    super(...given);
    const fields = this._initProperties();
    // If the query yields nothing, no controls are made. The handlers can still rely on _controls,
    // because they are attached after it has been set.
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

  /**
   * This runs inside the constructor, so an override must not use fields that its own class
   * initialises.
   */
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

  private _textBoxChanged(): void {
    const fields = this._controls!.read('showDataLabel', 'fontPicker', 'showDataLabelImage');
    // The font controls show only for a definite true; a null, which stands for parts that differ,
    // hides them.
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
    // The colour range is written just when the change brings a fontColor. A new font size, for
    // example, sends the font fields alone and leaves the range as it is.
    this._target.updateProperties({
      ...this._controls!.read('fontPicker'),
      ...(fontColor && { 'plotArea.dataLabel.style.colorRange': 'all' }),
    });
  }

  private _update(fields: Fields): void {
    // Whether labels show at all follows from what the controls hold. An undefined answer leaves
    // the field out of the update; any other is spread last and so wins over a value in fields.
    const dataLabelVisible = this._controls!.hasContent();
    this._target.updateProperties({
      ...fields,
      ...(dataLabelVisible !== undefined && { dataLabelVisible }),
    });
  }

  private _write(...names: Parameters<LabelControls['read']>): void {
    this._target.updateProperties(this._controls!.read(...names));
  }
}
export default DataLabelViewHelper;

/** Labels have texts unless these are hidden. */
function shownOf({ dataLabelVisible, textVisible }: Fields): unknown {
  // With visible labels textVisible decides, if it is known: true and false give false, true and
  // undefined give true. In all other cases dataLabelVisible is the answer, so hidden labels give
  // false even if textVisible is true, and null for differing parts stays null.
  return dataLabelVisible === true && textVisible !== undefined ? textVisible : dataLabelVisible;
}
