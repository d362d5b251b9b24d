import ChartEvent from '../chart/views/ChartEvent.ts';
import type ChartPart from '../chart/zones/ChartPart.ts';
import GlobalConfig from '../common/config/GlobalConfig.ts';
import CSSConst from '../common/constants/CSSConst.ts';
import type Event from '../common/events/Event.ts';
import ChartTypeUtil from '../common/utils/ChartTypeUtil.ts';
import className from '../common/utils/className.ts';
import createPart from '../common/utils/createPart.ts';
import VizControlBase from '../common/VizControlBase.ts';
import type { ChangeFlags } from '../runtime/types.ts';
import type VizProxy from '../runtime/VizProxy.ts';
import ColorPicker from './pickers/ColorPicker.ts';
import PickerEvent from './pickers/PickerEvent.ts';
import SectionPicker from './pickers/SectionPicker.ts';
import partsOfSections from './sections/partsOfSections.ts';
import Section, { type SectionViewClass } from './sections/Section.ts';
import type SectionView from './sections/SectionView.ts';
import VizPropertyZoneMap from './sections/VizPropertyZoneMap.ts';
import ColumnSeriesView from './sections/views/ColumnSeriesView.ts';
import VizChartView from './sections/views/VizChartView.ts';

const { PROPERTYEDITOR_PREFIX: EDITOR } = CSSConst;
const LISTENER = 'propertyeditor';

/**
 * Edits what a chart looks like, one part at a time: the one that the user clicks in the chart, or picks
 * from the list above. Each change is drawn at once.
 */
export class PropertyEditor extends VizControlBase {
  static {
    className(this, 'kaw.viz.controls.propertyeditor.PropertyEditor');
  }

  private readonly _main$ = createPart(`${EDITOR}main`).appendTo(this._dom$);
  private readonly _picker = new SectionPicker(
    createPart(`${EDITOR}section-picker`).appendTo(this._main$),
  );
  private _view: SectionView | null = null;
  private _section: Section | undefined;
  private _sections: readonly Section[] = [];
  /** The chart that tells of what the user selects there. */
  private _followed: VizProxy | null = null;
  /** Whether the chart has changed so much that the view waits for it to be drawn. */
  private _isStale = true;

  constructor(element: HTMLElement | JQuery<HTMLElement>, uiConfig?: object | null) {
    const { DEFAULT_UICONFIG_TYPE_PROPERTYEDITOR } = GlobalConfig;
    super(element, uiConfig ?? GlobalConfig.defaultUIConfig(DEFAULT_UICONFIG_TYPE_PROPERTYEDITOR));
    ColorPicker._eventDispatch = this;
    this._picker.addEventListener(PickerEvent.PICKED_ITEM_CHANGED, ({ data }) =>
      this._show(data.pickedItem),
    );
  }

  override destroy(): void {
    this._view?.destroy();
    this._view = null;
    this._picker.destroy();
    if (ColorPicker._eventDispatch === this) {
      ColorPicker._eventDispatch = null;
    }
    super.destroy();
  }

  override _onConnect(uid: string): void {
    super._onConnect(uid);
    const proxy = this._vizProxy();
    this._followed = proxy;
    proxy.on(`${ChartEvent.PROPERTY_ZONES_CHANGED}.${LISTENER}`, ({ data }) =>
      this._followZones(data.propertyZones),
    );
    proxy.on(`${ChartEvent.SELECT_PROPERTY_ZONE}.${LISTENER}`, ({ data }) =>
      this._showZone(data.propertyZoneName),
    );
    proxy.on(`initialized.${LISTENER}`, () => this._isStale && this._refresh());
    this._refresh();
  }

  override _onDisconnect(): void {
    super._onDisconnect();
    for (const type of [
      ChartEvent.PROPERTY_ZONES_CHANGED,
      ChartEvent.SELECT_PROPERTY_ZONE,
      'initialized',
    ]) {
      this._followed?.off(`${type}.${LISTENER}`);
    }
    this._followed = null;
  }

  override _onVizModelChanged({ data: flags }: Event<ChangeFlags>): void {
    this._isStale ||= flags.vizTypeChanged === true || flags.feedingItemsChanged === true;
  }

  /** Offers what the chart has now. The section stays if the chart still has it. */
  private _refresh(): void {
    const proxy = this._vizProxy();
    this._sections = VizPropertyZoneMap.getAvailableSections(proxy.getType()) ?? [];
    this._picker.sections(this._sections);
    this._isStale = !proxy.queryProperties();
    if (!this._isStale) {
      const same = this._sections.find(({ id }) => id === this._section?.id);
      this._show(same ?? this._sections[0]);
    }
  }

  /** The chart also names its whole area each time that it is made anew. */
  private _followZones(zones: ChartPart[]): void {
    const isLying = ChartTypeUtil.isLying(this._vizProxy().getType());
    const section = zones[0] && partsOfSections.findSection(this._sections, zones[0], isLying);
    if (section) {
      this._vizProxy().setPropertyZones(zones);
      this._show(section);
    }
  }

  /** Classic charts have one view for all their parts. */
  private _showZone(name: string): void {
    if (this._view instanceof VizChartView) {
      this._view.showZone(name);
    }
  }

  private _show(section: Section | undefined): void {
    if (!section) {
      return;
    }
    const proxy = this._vizProxy();
    const isLying = ChartTypeUtil.isLying(proxy.getType());
    const zones = partsOfSections.zonesOf(section, proxy.getPropertyZones(), isLying);
    this._section = section;
    this._picker.pickedItem(section);
    proxy.setPropertyZones(zones);

    this._view?.destroy();
    this._main$.children(`.${EDITOR}section`).remove();
    const holder$ = createPart(`${EDITOR}section`).appendTo(this._main$);
    this._view = new (this._viewClassOf(section, zones))(holder$[0], this._uiConfig, proxy, zones);
  }

  /** While no single column is selected, those in several colours are edited by them. */
  private _viewClassOf({ id, viewClass }: Section, [zone]: ChartPart[]): SectionViewClass {
    if (id !== Section.COLUMN_DATA_POINT || (zone.getDimensionContext() && !zone.stackContext())) {
      return viewClass;
    }
    const count = Object.keys(this._vizProxy().getSeries() ?? {}).length;
    return zone.stackContext() || count > 1 ? ColumnSeriesView : viewClass;
  }
}
export default PropertyEditor;
