/*
 * Edits either the colour of a series or the shape and rotation of a whole stack. The first
 * selected zone decides which: with a stack context the shape controls are built, otherwise a
 * series dropdown and a colour picker. Choosing a series narrows the selection to one zone, and
 * later colour changes are written for that selection. For stacks the current shape is kept in
 * _stackShape, so that picking and rotating build on the same value.
 */
import { Label } from '../../../../../m/Label.ts';
import type { Select } from '../../../../../m/Select.ts';
import { Button } from '../../../../../ui/commons/Button.ts';
import CSSConst from '../../../common/constants/CSSConst.ts';
import LangManager from '../../../common/managers/LangManager.ts';
import type { Series } from '../../../common/utils/InfoChartUtil.ts';
import Utils from '../../../common/utils/Utils.ts';
import ColorPicker from '../../pickers/ColorPicker.ts';
import type { IconRef } from '../../pickers/icons.ts';
import PickerEvent from '../../pickers/PickerEvent.ts';
import ShapePicker from '../../pickers/ShapePicker.ts';
import createDropdown from '../../utils/createDropdown.ts';
import fieldsOf from '../fieldsOf.ts';
import SectionView from '../SectionView.ts';
import ColumnDataPointView from './ColumnDataPointView.ts';

const FILL = 'dataPointShapeFill';
const STACK = 'stackShape';
const QUARTER = 90;

type StackShape = IconRef & { rotation?: number };

/** Edits the colours of series, or the shapes of whole stacks where such a one is selected. */
export class ColumnSeriesView extends SectionView {
  /**
   * Looked up by the name picked in the dropdown, so a key here must equal the name of its series.
   */
  private readonly _series: Series = this._vizProxy.getSeries() ?? {};
  /**
   * Stays undefined when the view edits a stack.
   */
  private _colorPicker: ColorPicker | undefined;
  private _stackShape: StackShape | null = null;

  constructor(...given: ConstructorParameters<typeof SectionView>) {
    super(...given);
    // Has to be known before the query, because it chooses which property is read.
    const isOfStack = !!this._propertyZones[0]?.stackContext();
    const fields = this._queryProperties(fieldsOf(isOfStack ? STACK : FILL));
    if (fields) {
      if (isOfStack) {
        this._buildForStack(fields[STACK]);
      } else {
        this._buildForSeries(fields[FILL]);
      }
    }
  }

  /** The chosen series becomes the selected part of the chart. */
  _seriesDropdownChangedHandler(name: string): void {
    const [zone] = this._propertyZones;
    // Reuses the first zone object and points it at the data of the chosen series.
    zone.context(this._series[name].seriesData);
    // Drops the other zones in place, so code that holds this array sees the shorter selection
    // too.
    this._propertyZones.splice(1);
    this._vizProxy.setPropertyZones([zone]);
    // Must come after the zone has changed, or it would read the fill of the former selection.
    const fields = this._queryProperties(fieldsOf(FILL));
    this._colorPicker?.updateColor(fields && this._initialFill(fields[FILL]));
  }

  private _buildForSeries(fill: string | null | undefined): void {
    this._addSeries();
    const cells$ = this._createItemRow(2, 'view-item').children();
    this._parts.place(
      new Label({ text: LangManager.get('PROPERTY_EDITOR_COLOR') }),
      cells$.first(),
    );
    this._colorPicker = this._parts.add(
      new ColorPicker(cells$.last(), this._initialFill(fill), { mode: 'fill' }),
    );
    this._colorPicker.addEventListener(PickerEvent.PICKED_ITEM_CHANGED, ({ data }) =>
      this._updateProperty(FILL, data.pickedItem),
    );
  }

  private _addSeries(): Select {
    // Collects the series that each selected zone belongs to. A zone with context { Region: 'EU',
    // Year: 2020 } matches a series with data { Region: 'EU' }; a zone without a context matches
    // none.
    const selected = this._propertyZones.flatMap((zone) => {
      const context = zone.getDimensionContext();
      return Object.values(this._series).filter(
        ({ seriesData }) => context && isWithin(seriesData, context),
      );
    });
    const dropdown = createDropdown({
      width: '76px',
      tooltip: LangManager.get('PROPERTY_EDITOR_SERIES'),
      options: Object.values(this._series).map(({ name }) => ({ key: name, text: name })),
      selectedKey: selected.length === 1 ? selected[0].name : null,
      // The key of an option is the name of its series, so the handler gets a name and not an
      // index.
      change: (name) => this._seriesDropdownChangedHandler(name),
    });
    return this._parts.place(dropdown, this._createItemRow(1, 'view-item').children());
  }

  /** Null while the colours differ. */
  private _initialFill(fill: string | null | undefined): string | null {
    // A fill that is set wins. An unset one falls back to the colour shown in the chart, unless
    // everything is selected, and a fill of null stays null.
    const shown = this._isAllSelected() ? undefined : this._getExtraContext('color');
    return (fill === undefined ? shown : fill) ?? null;
  }

  private _buildForStack(shape: Partial<StackShape> | null | undefined): void {
    this._stackShape = ColumnDataPointView._shapeOf(shape);
    const cells$ = this._createItemRow(3, 'view-item').children();
    const text = LangManager.get('PROPERTY_EDITOR_SHAPE_STYLE');
    this._parts.place(new Label({ text }), cells$.first());
    // Puts the caption above the picker and the button; the cells collected earlier keep their
    // order.
    cells$.first().after(document.createElement('br'));

    const { icons } = this._uiConfig;
    const look = { icon: this._stackShape };
    const picker = this._parts.add(new ShapePicker(cells$.eq(1), look, { icons }));
    picker.addEventListener(PickerEvent.PICKED_ITEM_CHANGED, ({ data }) =>
      this._writeStackShape(data.pickedItem as IconRef),
    );
    const rotate = new Button({
      tooltip: LangManager.get('PROPERTY_EDITOR_ROTATE'),
      press: () => this._rotate(),
    });
    const holder$ = cells$
      .last()
      .addClass(`${CSSConst.PROPERTYEDITOR_PREFIX}rotatebutton-container`);
    this._parts.place(rotate, holder$);
  }

  private _rotate(): void {
    // A missing rotation counts as 0, so repeated presses give 90, 180, 270 and then 360 % 360 =
    // 0.
    const rotation = ((this._stackShape?.rotation ?? 0) + QUARTER) % 360;
    // Spreads into a new object, so the shape handed out by the last write is not altered.
    this._writeStackShape({ ...this._stackShape!, rotation });
  }

  private _writeStackShape(shape: StackShape): void {
    // Remembered so that the next turn starts from the latest shape.
    this._stackShape = shape;
    this._updateProperty(STACK, shape);
  }
}
export default ColumnSeriesView;

/**
 * True if the second object holds each value of the first; further names in it do not matter. An
 * empty first object fits everything.
 */
const isWithin = (part: Record<string, unknown>, whole: Record<string, unknown>) =>
  Object.keys(part).every((name) => Utils.deepEqual(part[name], whole[name]));
