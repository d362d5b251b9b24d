/*
 * Edits the visibility and the fonts of a chart's legend and of the legend's title. The
 * constructor reads the current properties once and, if it gets them, builds four rows: two
 * checkboxes, each followed by a font picker. Checks and picks are written straight to the chart,
 * and the rows that depend on a checkbox are shown or hidden with it.
 */
import { CheckBox } from '../../../../../m/CheckBox.ts';
import LangManager from '../../../common/managers/LangManager.ts';
import Utils from '../../../common/utils/Utils.ts';
import CSSHelper, { type FontItem } from '../../helpers/CSSHelper.ts';
import FontPicker from '../../pickers/FontPicker.ts';
import PickerEvent from '../../pickers/PickerEvent.ts';
import fieldsOf from '../fieldsOf.ts';
import SectionView, { type Fields } from '../SectionView.ts';

const TITLE = 'title-';
/** What the legends may take of the chart. */
const SHARE = 0.2;
const LIMITS = ['legendGroup.layout.maxWidth', 'legendGroup.layout.maxHeight'] as const;

export class LegendView extends SectionView {
  _legendPosition: string | null | undefined = 'right';
  _showLegendTitleChb: CheckBox | undefined;
  _fontPicker$: JQuery<HTMLElement> | undefined;
  _showLegendTitle$: JQuery<HTMLElement> | undefined;
  _titleFontPicker$: JQuery<HTMLElement> | undefined;

  constructor(...given: ConstructorParameters<typeof SectionView>) {
    super(...given);
    const fields = this._initialProperties();
    if (fields) {
      this._legendPosition = fields['legendGroup.layout.position'];
      this._build(fields);
    }
  }

  _initialProperties(): Fields | null | undefined {
    return this._queryProperties(
      fieldsOf(
        'legendGroup.layout.position',
        'legend.visible',
        'legend.title.visible',
        ...CSSHelper.FontProperties,
        ...CSSHelper.FontProperties.map((field) => TITLE + field),
      ),
    );
  }

  /** A hidden legend takes no room. */
  _showLegend(isShown: boolean): void {
    this._fontPicker$?.toggle(isShown);
    this._showLegendTitle$?.toggle(isShown);
    // This row needs both boxes: showing the legend again must not bring back the title's font
    // while the title is off.
    this._titleFontPicker$?.toggle(isShown && this._showLegendTitleChb?.getSelected() === true);

    // A legend beside the plot is limited in width, any other in height. Shown at 'right' it gets
    // maxWidth 0.2 and maxHeight null; at 'bottom' it is the other way round. A missing position
    // counts as not beside. LIMITS is copied because reverse() works in place and would turn the
    // shared constant around.
    const isBeside = ['right', 'left', 'auto'].includes(this._legendPosition ?? '');
    const [limit, other] = isBeside ? LIMITS : [...LIMITS].reverse();
    this._updateProperties({
      'legend.visible': isShown,
      [limit]: isShown ? SHARE : 0,
      [other]: null,
    });
  }

  _showLegendTitle(isShown: boolean): void {
    this._titleFontPicker$?.toggle(isShown);
    this._updateProperty('legend.title.visible', isShown);
  }

  _fontPickerChangedHandler({ data }: PickerEvent<FontItem>): void {
    this._updateProperties(data.changedItem!);
  }

  _titleFontPickerChangedHandler({ data }: PickerEvent<FontItem>): void {
    // Values that do not exist are dropped, so they cannot overwrite the title's font. The rest
    // get the prefix: fontSize goes out as 'title-fontSize'.
    const changed = Object.entries(data.changedItem!).filter(([, value]) => Utils.isExist(value));
    this._updateProperties(
      Object.fromEntries(changed.map(([field, value]) => [TITLE + field, value])),
    );
  }

  private _build(fields: Fields): void {
    // Only an explicit false hides the legend or its title; a property that is not set counts as
    // shown.
    const isShown = fields['legend.visible'] !== false;
    const hasTitle = fields['legend.title.visible'] !== false;
    // The picker knows font fields without the prefix, so it is taken off here and put back in
    // _titleFontPickerChangedHandler.
    const titleFont = CSSHelper.FontProperties.map((field) => [field, fields[TITLE + field]]);

    this._addBox('view-item', 'SHOW_LEGEND', isShown, (is) => this._showLegend(is));
    this._fontPicker$ = this._addFont(
      'view-item-indent1',
      fields,
      this._fontPickerChangedHandler,
    ).toggle(isShown);

    this._showLegendTitleChb = this._addBox(
      'view-item-indent1',
      'SHOW_LEGEND_TITLE',
      hasTitle,
      (is) => this._showLegendTitle(is),
    );
    // _addBox returns the checkbox and not its row, so the row is fetched as the last child. This
    // has to stay directly after that call, before another row is added.
    this._showLegendTitle$ = this._dom$.children().last().toggle(isShown);
    this._titleFontPicker$ = this._addFont(
      'view-item-indent2',
      Object.fromEntries(titleFont),
      this._titleFontPickerChangedHandler,
    ).toggle(isShown && hasTitle);
  }

  private _addBox(
    rowClass: string,
    key: string,
    selected: boolean,
    change: (isSelected: boolean) => void,
  ): CheckBox {
    const text = LangManager.get(`PROPERTY_EDITOR_${key}`);
    // The callback asks the box for its state at the time of the click, when `box` has long been
    // assigned.
    const box = new CheckBox({ text, selected, select: () => change(box.getSelected()) });
    return this._parts.place(box, this._createItemRow(1, rowClass).children());
  }

  private _addFont(
    rowClass: string,
    font: FontItem,
    handler: (event: PickerEvent<FontItem>) => void,
  ): JQuery<HTMLElement> {
    const row$ = this._createItemRow(1, rowClass);
    const picker = this._parts.add(new FontPicker(row$.children(), font));
    picker.addEventListener(PickerEvent.PICKED_ITEM_CHANGED, handler, this);
    return row$;
  }
}
export default LegendView;
