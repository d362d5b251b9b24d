/*
 * Edits the colours of donut slices, the highlighted slice and the two texts in the hole. The
 * constructor reads the properties once into _properties, works out a default slice, and builds
 * the controls if there were fields; the colour row is left out when everything is selected.
 * Handlers write changes to the chart and send the colour of the selected slice along for the
 * centre texts. A picked colour therefore goes into the local palette first, from which the centre
 * colours are taken.
 */
import { CheckBox } from '../../../../../m/CheckBox.ts';
import { Label } from '../../../../../m/Label.ts';
import type FlatTableDataset from '../../../../api/data/FlatTableDataset.ts';
import LangManager from '../../../common/managers/LangManager.ts';
import createPart from '../../../common/utils/createPart.ts';
import type { FontItem } from '../../helpers/CSSHelper.ts';
import ColorPicker from '../../pickers/ColorPicker.ts';
import FontPicker from '../../pickers/FontPicker.ts';
import PickerEvent from '../../pickers/PickerEvent.ts';
import createItemRow from '../../utils/createItemRow.ts';
import fieldsOf from '../fieldsOf.ts';
import DonutGetPropertiesByCtx, { type ContextEntry } from '../helpers/DonutGetPropertiesByCtx.ts';
import SectionView, { type Fields } from '../SectionView.ts';

type Context = Record<string, unknown>;

const PALETTE = 'plotArea.colorPalette';
const HIGHLIGHT = 'plotArea.highlight';
const HIGHLIGHTED = `${HIGHLIGHT}.highlightContext`;
const OTHERS = `${HIGHLIGHT}.unhighlightSliceColor`;
const COLORS = `${HIGHLIGHT}.contextInfos`;
const FONT = ['fontFamily', 'fontSize', 'fontWeight', 'fontStyle'] as const;
/** The two texts in the hole. Their colour is always that of the slice. */
const CENTRE = ['centerName', 'centerValue'] as const;

type Centre = (typeof CENTRE)[number];

/** Edits the colours of slices, and which of them stands out. */
export class DonutDataPointView extends SectionView {
  /** Read once, and kept up with what the user does. */
  readonly _properties: Fields;
  /** Of the selected slice, or else of the first. */
  readonly _selectedIndex: number;
  /**
   * Stands in for the selection where a zone has no context; built from dimension values alone.
   */
  _DefaultSelectedContext: Context | undefined;
  /**
   * Holds what makes sense only with a highlight, so it can be hidden in one step.
   */
  _subContainer$: JQuery<HTMLElement> | undefined;

  constructor(...given: ConstructorParameters<typeof SectionView>) {
    super(...given);
    const fields = this._initialProperties();
    this._properties = fields ?? {};
    // Without a selected slice this falls back to row 0, which then supplies the default context
    // and the centre colour.
    this._selectedIndex = this._propertyZones[0]?.context()?._id ?? 0;
    // Has to run before the controls are built, since the highlight box may compare with this
    // context.
    this._setDefaultSelectedContext(this._flatTable(), this._selectedIndex);
    if (fields) {
      if (!this._isAllSelected()) {
        this._buildColor();
      }
      this._buildHighlight();
    }
  }

  _initialProperties(): Fields | null | undefined {
    const fields = this._queryProperties(
      fieldsOf(
        ...[HIGHLIGHTED, OTHERS, COLORS],
        ...CENTRE.map((name) => `${HIGHLIGHT}.${name}.visible`),
        ...CENTRE.flatMap((name) => FONT.map((field) => `${name}.${field}`)),
      ),
    );
    // The palette is computed and not queried, so that it has an entry per row. The copy leaves
    // the queried object as it was.
    return fields && { ...fields, [PALETTE]: this._paletteOfRows() };
  }

  /** None without rows. */
  _setDefaultSelectedContext(dataset: Partial<FlatTableDataset> | null, index: number): void {
    const row = dataset?.table?.()[index];
    const names = dataset?.dimensions?.() ?? [];
    const isKnown = row && names.length > 0;
    // With the dimension Country, a row { Country: 'FR', Sales: 5 } gives { Country: 'FR' }. A
    // dimension that the row lacks is left out.
    this._DefaultSelectedContext = isKnown
      ? Object.fromEntries(
          names.filter((name) => Object.hasOwn(row, name)).map((name) => [name, row[name]]),
        )
      : undefined;
  }

  /** The place of the first context in the list that has all of the given one. */
  _findHighlighted(context?: Context | null, list?: readonly Context[] | null): number {
    const names = Object.keys(context ?? {});
    // Searching for { Country: 'FR' } in [{ Country: 'DE' }, { Country: 'FR', Year: 2020 }] gives
    // 1. A missing context or list gives -1, while an empty context matches the first entry that
    // is not null.
    return context && list
      ? list.findIndex((one) => one && names.every((name) => one[name] === context[name]))
      : -1;
  }

  _highlightChanged(isHighlighted: boolean): void {
    const [zone] = this._propertyZones;
    const selected = zone?.context();
    // Three cases: with nothing selected the default slice is taken, a context without an _id
    // names no slice and gives undefined, and otherwise the dimensions of the selected slice are
    // used.
    const context =
      selected === undefined
        ? this._DefaultSelectedContext
        : selected._id === undefined
          ? undefined
          : zone.getDimensionContext();

    this._subContainer$?.toggle(isHighlighted);
    // The list is replaced as a whole, so at most one slice is highlighted, and unchecking writes
    // an empty list.
    this._updateProperties({
      [HIGHLIGHTED]: isHighlighted && context ? [context] : [],
      ...this._centreColors(),
    });
  }

  _cpChangedHandler({ data }: PickerEvent<string>): void {
    const color = data.pickedItem;
    // An existing list is changed in place; a new one is stored in _properties after the loop.
    const infos: ContextEntry[] = this._properties[COLORS] ?? [];

    // Covers several selected slices in one go, and a later one already sees the entries added for
    // those before it.
    for (const zone of this._vizProxy.getPropertyZones().filter((one) => one.context())) {
      const { _id: index } = zone.context() ?? {};
      const ctx = zone.getDimensionContext() ?? this._DefaultSelectedContext;
      const paras = DonutGetPropertiesByCtx({ ctx }, infos);
      // Kept in step here because _centreColors reads this palette below; the palette itself is
      // not written to the chart.
      if (index !== undefined) {
        this._properties[PALETTE][index] = color;
      }
      // These settings belong to an entry of the list, so assigning the colour changes that entry.
      // Without a coloured one, a new entry is added for this slice.
      if (paras?.color) {
        paras.color = color;
      } else {
        infos.push({ ctx, paras: { color } });
      }
    }
    this._properties[COLORS] = infos;
    this._updateProperties({ [COLORS]: infos, ...this._centreColors() });
  }

  _centreVisibleChanged(name: Centre, font$: JQuery<HTMLElement>, isShown: boolean): void {
    font$.toggle(isShown);
    this._updateProperties({
      [`${HIGHLIGHT}.${name}.visible`]: isShown,
      ...this._centreColors(name),
    });
  }

  _centreFontChanged(name: Centre, { data }: PickerEvent<FontItem>): void {
    const changedItem = data.changedItem!;
    // Writes just the changed fields and drops those not in FONT: { fontSize: 14 } for centerName
    // becomes 'centerName.fontSize': 14.
    const changed = FONT.filter((field) => Object.hasOwn(changedItem, field));
    this._updateProperties(
      Object.fromEntries(changed.map((field) => [`${name}.${field}`, changedItem[field]])),
    );
  }

  private _centreColors(...names: Centre[]): Fields {
    // Relies on the palette being present, which holds because the handlers are connected only
    // after a successful query.
    const color = this._properties[PALETTE][this._selectedIndex];
    // Called without names, it covers both texts.
    const all = names.length > 0 ? names : CENTRE;
    return Object.fromEntries(all.map((name) => [`${name}.fontColor`, color]));
  }

  /** Without its operations while the chart shows placeholders. */
  private _flatTable(): Partial<FlatTableDataset> | null {
    return this._vizProxy.getDataset() as Partial<FlatTableDataset> | null;
  }

  /** A short palette repeats. Without one, the slices tell. */
  private _paletteOfRows(): string[] {
    const dataset = this._flatTable();
    const rows: Context[] = dataset?.table?.() ?? [];
    const palette: string[] | null = this._vizProxy.getProperties()?.plotArea?.colorPalette;
    if (!palette) {
      const names: string[] = dataset?.dimensions?.() ?? [];
      // Dimension values identify a slice, so the chart can be asked for the colour it shows for
      // each row.
      const contexts = rows.map((row) =>
        Object.fromEntries(names.map((name) => [name, row[name]])),
      );
      return contexts.map((context) => this._vizProxy.getShownColor(context) ?? '');
    }
    // Three colours and five rows give a count of 5 and the order 0, 1, 2, 0, 1. Surplus colours
    // are kept, and an empty palette gives 0 and so an empty list.
    const count = palette.length && Math.max(palette.length, rows.length);
    // A new array, so later colour changes do not write into the palette of the chart's own
    // properties.
    return Array.from({ length: count }, (_, index) => palette[index % palette.length]);
  }

  private _buildColor(): void {
    const cells$ = this._createItemRow(2, 'view-item').children();
    this._parts.place(new Label({ text: textOf('COLOR') }), cells$.first());
    const picker = new ColorPicker(cells$.last(), this._getExtraContext('color') ?? null, {
      mode: 'fill',
    });
    this._parts
      .add(picker)
      .addEventListener(PickerEvent.PICKED_ITEM_CHANGED, this._cpChangedHandler, this);
  }

  private _buildHighlight(): void {
    const zone = this._propertyZones[0];
    const context = zone?.getDimensionContext() ?? this._DefaultSelectedContext;
    // The box starts checked if the slice is in the list, at whatever position.
    const isHighlighted = this._findHighlighted(context, this._properties[HIGHLIGHTED]) >= 0;
    const box$ = this._createItemRow(1, 'view-item').children();
    this._addBox(box$, 'HIGHLIGHT', isHighlighted, (is) => this._highlightChanged(is));

    // The box above is outside this container and stays visible when the container is hidden.
    const container$ = createPart('').appendTo(this._dom$).toggle(isHighlighted);
    this._subContainer$ = container$;
    const cells$ = createItemRow(container$, 2, 'view-item').children();
    const others = textOf('UNHIGHLIGHT_COLOR');
    this._parts.place(new Label({ text: others }), cells$.first());
    const picker = new ColorPicker(cells$.last(), this._properties[OTHERS], {
      mode: 'fill',
      name: others,
    });
    this._parts.add(picker).addEventListener(PickerEvent.PICKED_ITEM_CHANGED, ({ data }) => {
      this._updateProperty(OTHERS, data.pickedItem);
    });
    for (const name of CENTRE) {
      this._buildCentre(container$, name);
    }
  }

  private _buildCentre(container$: JQuery<HTMLElement>, name: Centre): void {
    // Anything but true, such as an unset property, starts as hidden.
    const isShown = this._properties[`${HIGHLIGHT}.${name}.visible`] === true;
    const box$ = createItemRow(container$, 1, 'view-item').children();
    const font$ = createItemRow(container$, 1, 'view-item-indent1').toggle(isShown);
    // The name is put in capitals for the text key, so centerName looks up
    // PROPERTY_EDITOR_SHOW_CENTERNAME.
    this._addBox(box$, `SHOW_${name.toUpperCase()}`, isShown, (is) =>
      this._centreVisibleChanged(name, font$, is),
    );
    // Strips the prefix, so 'centerName.fontSize' reaches the picker as fontSize;
    // _centreFontChanged puts it back.
    const font = FONT.map((field) => [field, this._properties[`${name}.${field}`]]);
    const picker = new FontPicker(font$.children(), Object.fromEntries(font), { hasColor: false });
    this._parts
      .add(picker)
      .addEventListener(PickerEvent.PICKED_ITEM_CHANGED, (event) =>
        this._centreFontChanged(name, event),
      );
  }

  private _addBox(
    cell$: JQuery<HTMLElement>,
    key: string,
    selected: boolean,
    change: (isSelected: boolean) => void,
  ): void {
    const box = new CheckBox({
      text: textOf(key),
      selected,
      // Reads the state at the time of the click, when the box has long been assigned.
      select: () => change(box.getSelected()),
    });
    this._parts.place(box, cell$);
  }
}
export default DonutDataPointView;

const textOf = (key: string) => LangManager.get(`PROPERTY_EDITOR_${key}`);
