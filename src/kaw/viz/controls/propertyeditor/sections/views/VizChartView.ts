/*
 * Builds an editor for a whole chart from a list of property descriptions. The constructor reads
 * the chart's property tree, copies the descriptions that apply together with their values, and
 * has _createUIChildren turn them into headers and pickers, level by level. A picked value returns
 * through _pickedItemChangedHandler, either as CSS for a selector or as a value at a path. Headers
 * and the rows of their groups are siblings in one container, so their order alone decides what
 * belongs to a group.
 */
import ObjectPath from '../../../../../base/util/ObjectPath.ts';
import { Label } from '../../../../../m/Label.ts';
import type CrosstableDataset from '../../../../api/data/CrosstableDataset.ts';
import CSSConst from '../../../common/constants/CSSConst.ts';
import LangManager from '../../../common/managers/LangManager.ts';
import createPart from '../../../common/utils/createPart.ts';
import pressable from '../../../common/utils/pressable.ts';
import type { FontItem } from '../../helpers/CSSHelper.ts';
import type { PropertyItem } from '../../helpers/items/PropertyItem.ts';
import VizPropertiesHelper from '../../helpers/VizPropertiesHelper.ts';
import AlignmentPicker from '../../pickers/AlignmentPicker.ts';
import FontPicker from '../../pickers/FontPicker.ts';
import FormatPicker from '../../pickers/FormatPicker.ts';
import ListPicker from '../../pickers/ListPicker.ts';
import type PickerBase from '../../pickers/PickerBase.ts';
import PickerEvent from '../../pickers/PickerEvent.ts';
import SwitchPicker from '../../pickers/SwitchPicker.ts';
import SectionView, { type Fields } from '../SectionView.ts';

type Part = JQuery<HTMLElement>;

const { PROPERTYEDITOR_PREFIX: EDITOR } = CSSConst;
const HEADER = 'collapse';
const ICONS = { closed: 'collapse-icon', open: 'expand-icon' };
const NUMBER = 'viz/number';
const NUMBER_SIZES = [8, 9, 10, 11, 12, 14, 16, 18, 20, 22, 24, 26, 28, 36, 48, 72];

/** Edits all of a classic chart, in groups that open and close. */
export class VizChartView extends SectionView {
  private readonly _isNumber = this._vizProxy.getType() === NUMBER;

  constructor(...given: ConstructorParameters<typeof SectionView>) {
    super(...given);
    const tree = this._queryProperties();
    if (tree) {
      const items = VizPropertiesHelper.getProperties(this._vizProxy.getType());
      // The false marks the outermost level, where rows start hidden and the first group is then
      // opened.
      this._createUIChildren(this._dom$, this._withValues(items, tree), null, false);
    }
  }

  /** Always the whole tree of the chart's properties. */
  override _queryProperties(): Fields | null | undefined {
    return this._vizProxy.queryProperties();
  }

  /**
   * Branches that the chart does not have are not made. Only what changes is written: the rest may be what
   * this type begins with, such as a hidden title, and would stay when the user picks another.
   */
  override _updateProperty(paths: string | readonly string[], value: unknown): void {
    // The tree is read at each write, so the check follows what the chart has at that moment.
    const present = this._queryProperties() ?? {};
    const properties = {};
    for (const path of [paths].flat()) {
      // The holder is the path without its last step: 'legend.title.text' is written only if
      // 'legend.title' is there. A path of one step has no holder and is written in any case.
      const holder = path.split('.').slice(0, -1);
      if (holder.length === 0 || ObjectPath.get(holder.join('.'), present)) {
        ObjectPath.set(path, value, properties);
      }
    }
    this._vizProxy.updateProperties({ properties });
  }

  /** Opens the group that edits the part of the chart. */
  showZone(name: string): void {
    // The dot keeps names apart that begin alike: 'title' finds 'title.text' but not
    // 'titleArea.text'. If no header matches, the empty set has no 'collapsed' and nothing
    // happens; a group that is already open stays open.
    const header$ = this._dom$
      .children(`.${HEADER}`)
      .filter((_, header) => header.dataset.path!.startsWith(`${name}.`))
      .first();
    if (header$.data('collapsed') === true) {
      this._toggle(header$);
    }
  }

  _createUIChildren(
    container$: Part,
    items: readonly PropertyItem[],
    parent: PickerBase | null,
    isExpanded: boolean,
  ): void {
    for (const item of items) {
      const holder$ = createPart('').appendTo(container$);
      const control = this._createUIControl(item, holder$, parent);
      // This must come after _createUIControl, which is what gives a separator its header class.
      // Headers stay visible so that a closed group can be opened.
      const isHidden = !isExpanded && !holder$.hasClass(HEADER);

      // Children are made only under an item that got a picker, since they follow its state. They
      // get a container of their own after the holder, where it opens and closes with the group.
      if (control && item.children) {
        const children$ = createPart(`${EDITOR}vizchartview-childcontainer`).appendTo(container$);
        this._createUIChildren(children$, item.children, control, true);
        children$.toggle(isExpanded);
      }
      if (isHidden) {
        holder$.hide();
      }
    }
    // Reached only by the outermost call, as the nested ones pass true. The first child is
    // expected to be a header; it begins collapsed, so one toggle opens it.
    if (!isExpanded) {
      this._toggle(container$.children().first());
    }
  }

  _createUIControl(
    item: PropertyItem,
    holder$: Part,
    parent: PickerBase | null,
  ): PickerBase | null {
    // A separator becomes a header and returns null, so it has no picker that rows could follow.
    if (item.type === VizPropertiesHelper.Type_Separator) {
      this._createCollapseControl(item, holder$);
      return null;
    }
    // the holder is shown with its group, and the picker with its parent
    const picker = this._createPicker(item, createPart('').appendTo(holder$));
    if (!picker) {
      return null;
    }
    this._parts.add(picker).addEventListener(PickerEvent.PICKED_ITEM_CHANGED, ({ data }) => {
      this._pickedItemChangedHandler(data.pickedItem, item);
    });
    if (parent) {
      // A child shows only while its parent is exactly true and visible itself, so a switch that
      // is on but hidden hides its children too. The direct call sets the state at the start,
      // before any event has told of a change.
      const follow = () => picker.visible(parent.pickedItem() === true && parent.visible());
      parent.addEventListener(PickerEvent.STATUS_CHANGED, follow);
      follow();
    }
    return picker;
  }

  _createCollapseControl({ text, path }: PropertyItem, holder$: Part): void {
    // The collapsed flag, the closed icon and aria-expanded describe one state and are set to
    // match here; _toggle changes them together. The path is a real attribute because showZone
    // reads it from the dataset.
    holder$.addClass(HEADER).attr('data-path', path).data('collapsed', true);
    createPart(`${EDITOR}icon`).addClass(ICONS.closed).appendTo(holder$);
    this._parts.place(new Label({ text }), createPart('title-text').appendTo(holder$));
    pressable(holder$, text)
      .attr('aria-expanded', 'false')
      .on('click', () => this._toggle(holder$));
  }

  _pickedItemChangedHandler(value: unknown, { type, path, cssClass }: PropertyItem): void {
    // An item with a CSS class is stored as a style for that selector and not in the property
    // tree, so it bypasses _updateProperty and its check for holders.
    if (cssClass) {
      const css = { selector: cssClass, value: VizPropertiesHelper.toCSSValue(type, value) };
      this._vizProxy.updateProperties({ css });
    } else if (type === VizPropertiesHelper.Type_Font) {
      // The font is written as one object, so the current one is laid underneath to keep fields
      // that the pick lacks. With Arial at 12 in the chart, a pick of just '14px' writes Arial
      // with 14.
      this._updateProperty(path, { ...this._valueAt(path), ...withNumber(value as FontItem) });
    } else {
      this._updateProperty(path, value);
    }
  }

  private _toggle(header$: Part): void {
    const isCollapsed = header$.data('collapsed') !== true;
    header$.data('collapsed', isCollapsed).attr('aria-expanded', String(!isCollapsed));
    header$.children(`.${EDITOR}icon`).toggleClass(ICONS.closed, isCollapsed);
    header$.children(`.${EDITOR}icon`).toggleClass(ICONS.open, !isCollapsed);
    // Takes all siblings up to the next header, child containers included. Pickers within them
    // keep their own visibility, which depends on their parents.
    header$.nextUntil(`.${HEADER}`).toggle(!isCollapsed);
  }

  /**
   * Types without a picker give null, and _createUIControl then leaves the item and its children
   * out.
   */
  private _createPicker(item: PropertyItem, element$: Part): PickerBase | null {
    switch (item.type) {
      case 'font':
        // The sizes are copied because the constant is shared by all views.
        return new FontPicker(
          element$,
          item.value,
          {},
          this._isNumber ? [...NUMBER_SIZES] : undefined,
        );
      case 'alignment':
        return new AlignmentPicker(element$, item.value, item);
      case 'format':
        return this._createFormatPicker(item, element$);
      case 'list':
        return new ListPicker(element$, item.value, item);
      case 'boolean':
        return new SwitchPicker(element$, item.value, item);
      default:
        return null;
    }
  }

  /** A number without a format begins with the decimal places that it has. */
  private _createFormatPicker(item: PropertyItem, element$: Part): FormatPicker {
    // For number charts the format is written to the chart already while the editor is built, not
    // just after a pick. It is derived from the first value of the first measure; without a
    // dataset, or with a value of 0, there is nothing to derive it from. Setting item.value is
    // harmless to the shared descriptions, as the item is a copy made by _withValues.
    if (this._isNumber) {
      const table = this._vizProxy.getDataset() as CrosstableDataset | null;
      const [group] = table?.data()?.measureValuesGroup ?? [];
      const value = group?.data[0]?.values[0]?.[0];
      if (value && !item.value) {
        item.value = FormatPicker.analysisFormatString(value);
      }
      this._updateProperty(item.path, item.value);
    }
    return new FormatPicker(element$, item.value);
  }

  /** Copies with what the chart has, in the language of the user. Other parts of the chart drop out. */
  private _withValues(items: readonly PropertyItem[], tree: Fields): PropertyItem[] {
    // Only undefined drops an item, along with its children; null or false in the tree keeps it.
    return items
      .filter(({ path }) => ObjectPath.get(path, tree) !== undefined)
      .map((item) => ({
        ...item,
        ...(item.text && { text: LangManager.get(item.text) }),
        value: this._valueOf(item, tree),
        ...(item.children && { children: this._withValues(item.children, tree) }),
      }));
  }

  private _valueOf({ type, path, cssClass, cssProperties }: PropertyItem, tree: Fields): unknown {
    if (!cssClass) {
      return ObjectPath.get(path, tree);
    }
    // The reverse of the CSS branch in _pickedItemChangedHandler: the styles are read by selector
    // and converted into the picker's value.
    const css = { selector: cssClass, properties: cssProperties };
    return VizPropertiesHelper.fromCSSValue(type, this._vizProxy.queryProperties({ css }));
  }

  private _valueAt(path: string): Fields | undefined {
    return ObjectPath.get(path, this._queryProperties() ?? {});
  }
}
export default VizChartView;

/** Where a font is a property, its size is a number of pixels. */
function withNumber({ fontSize, ...font }: FontItem): FontItem {
  const size = Number.parseFloat(String(fontSize));
  return { ...font, ...(Number.isFinite(size) && { fontSize: size }) };
}
