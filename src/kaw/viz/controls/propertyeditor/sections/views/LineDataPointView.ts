/*
 * Edits the shape, colour and size of the markers on lines. Shape and colour picks go through
 * _updateProperty, while the size and the default shape are written to a zone that stands for all
 * markers of the type. The constructor reads the properties, settles the default icon and only
 * then builds the pickers, which need that icon and the list it may have been added to.
 */
import { Label } from '../../../../../m/Label.ts';
import ChartPart from '../../../chart/zones/ChartPart.ts';
import LangManager from '../../../common/managers/LangManager.ts';
import Utils from '../../../common/utils/Utils.ts';
import ColorPicker from '../../pickers/ColorPicker.ts';
import IconPicker from '../../pickers/IconPicker.ts';
import type { IconEntry } from '../../pickers/icons.ts';
import PickerEvent from '../../pickers/PickerEvent.ts';
import addSlider from '../../utils/addSlider.ts';
import fieldsOf from '../fieldsOf.ts';
import SectionView, { type Fields } from '../SectionView.ts';

const ICON = 'line.iconSVG';
const COLOR = 'line.iconColor';
const SIZE = 'line.iconSize';
const DEFAULT_SIZE = 8;

const CIRCLE =
  '<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" x="0px" y="0px" ' +
  'width="100%" height="100%" viewBox="0 0 400.427 400.38" ' +
  'enable-background="new 0 0 400.427 400.38" xml:space="preserve">' +
  '<circle cx="200.199" cy="200.186" r="200"/></svg>';

/** Edits the markers of lines. */
export class LineDataPointView extends SectionView {
  _defaultIcon: string | undefined;
  /**
   * A copy, because _setDefaultIcon may put an icon in front and the configured list must not
   * change.
   */
  readonly _icons: IconEntry[] = [...(this._uiConfig.icons ?? [])];

  constructor(...given: ConstructorParameters<typeof SectionView>) {
    super(...given);
    const fields = this._queryProperties(fieldsOf(ICON, COLOR, SIZE));
    if (!fields) {
      return;
    }
    this._setDefaultIcon('circle');
    this._build(fields);
    if (this._needApplyDefaultMarker()) {
      // The write waits until later, and by then the view may have been destroyed; the check of
      // _dom skips it in that case.
      Utils.defer(() => this._dom && this._updateAll(ICON, this._defaultIcon));
    }
  }

  _setDefaultIcon(id: string): void {
    this._defaultIcon = this._icons.find((icon) => icon.id === id)?.svg;
    // Without a configured icon of this id, the built-in circle is used and also put first in the
    // list, so that the picker can offer it.
    if (!this._defaultIcon) {
      this._defaultIcon = CIRCLE;
      this._icons.unshift({ id: 'circle', svg: CIRCLE });
    }
  }

  /**
   * True when the markers as a whole have no icon yet, whatever the selected ones have.
   */
  _needApplyDefaultMarker(): boolean {
    const request = { propertyZones: this._allMarkers(), propertyFields: fieldsOf(ICON) };
    return !this._vizProxy.queryProperties(request)?.[ICON];
  }

  /**
   * A zone made from the type alone, without the details of the selected one. With nothing
   * selected the list is empty.
   */
  private _allMarkers(): ChartPart[] {
    const [zone] = this._propertyZones;
    return zone ? [new ChartPart(zone.type())] : [];
  }

  private _updateAll(field: string, value: unknown): void {
    const propertyZones = this._allMarkers();
    this._vizProxy.updateProperties({ propertyZones, properties: { [field]: value } });
  }

  private _build({ [ICON]: icon, [COLOR]: color, [SIZE]: size }: Fields): void {
    const shape = new Label({ text: LangManager.get('PROPERTY_EDITOR_MARKER_SHAPE') });
    this._parts.place(shape, this._createItemRow(1, 'view-item').children());

    // A single colour on display makes sense only for a part of the markers; with all selected, an
    // unset colour ends up as null.
    const shown = this._isAllSelected() ? undefined : this._getExtraContext('color');
    const cells$ = this._createItemRow(2, 'view-item-row').children();
    // Only undefined takes the default. A null icon is passed on as null.
    const markup = icon === undefined ? this._defaultIcon : icon;
    const fill = (color === undefined ? shown : color) ?? null;
    const pickers = {
      [ICON]: new IconPicker(cells$.first(), markup, { icons: this._icons }),
      [COLOR]: new ColorPicker(cells$.last(), fill, { mode: 'fill' }),
    };
    // Each key is the property that its picker writes, so a further picker needs just an entry
    // here.
    for (const [field, picker] of Object.entries(pickers)) {
      this._parts.add(picker).addEventListener(PickerEvent.PICKED_ITEM_CHANGED, ({ data }) => {
        this._updateProperty(field, data.pickedItem);
      });
    }
    addSlider(this._dom$, this._parts, {
      text: 'PROPERTY_EDITOR_SIZE_OF_ALL_MARKERS',
      max: 100,
      step: 1,
      value: size ?? DEFAULT_SIZE,
      isLive: true,
      change: (value) => this._updateAll(SIZE, value),
    });
  }
}
export default LineDataPointView;
