/*
 * Shows one Switcher for each group of chart types and keeps the selection in step with the type
 * of the viz model. A pick goes from the switcher through _switcherTypeChanged and _changeModel to
 * the model. The model's change event leads back to _applyModel, which notes direction, stacking
 * and engine, then selects the matching entry and marks it in the switchers. What is noted on the
 * way back shapes the next pick.
 */
import ObjectPath from '../../../base/util/ObjectPath.ts';
import Analyzer from '../../classic/base/utils/log/Analyzer.ts';
import GlobalConfig from '../common/config/GlobalConfig.ts';
import CSSConst from '../common/constants/CSSConst.ts';
import type Event from '../common/events/Event.ts';
import type FeedItem from '../common/feeds/FeedItem.ts';
import FeedUtils from '../common/feeds/FeedUtils.ts';
import LangManager from '../common/managers/LangManager.ts';
import BVRService from '../common/services/BVRService.ts';
import ChartTypeUtil from '../common/utils/ChartTypeUtil.ts';
import className from '../common/utils/className.ts';
import createPart from '../common/utils/createPart.ts';
import InfoChartIds from '../common/utils/InfoChartIds.ts';
import VizControlBase from '../common/VizControlBase.ts';
import type { ChangeFlags } from '../runtime/types.ts';
import parseGroups, { type GroupConfig, type SwitchGroup } from './parseGroups.ts';
import SwitchBarEvent from './SwitchBarEvent.ts';
import Switcher from './Switcher.ts';
import type { SwitchType } from './SwitchType.ts';

interface Config {
  defaultVizType?: string;
  groups?: GroupConfig[];
}

const { SWITCHBAR_PREFIX, COMMON_PREFIX } = CSSConst;
const GROUPS_SERVICE = 'kaw.viz.controls.switchbar.groups';

/** The user picks the type of the chart here. Direction and stacking stay as they are. */
export class SwitchBar extends VizControlBase {
  static {
    className(this, 'kaw.viz.controls.switchbar.SwitchBar');
  }

  private readonly _groups: SwitchGroup[];
  private readonly _switchers: Switcher[];
  private readonly _container$ = createPart(`${SWITCHBAR_PREFIX}switcher-container`);
  private _selected: SwitchType | null = null;
  private _direction: string | undefined;
  private _stacking: string | undefined;
  private _gaps = { horizontal: 24, vertical: 14 };
  /**
   * Outlasts types that have no info counterpart; _applyModel says when it changes.
   */
  private _prefersInfoCharts = false;

  constructor(element: HTMLElement | JQuery<HTMLElement>, uiConfig?: Config) {
    // The host's groups win over the argument, and the argument over the registered default.
    // configOfHost still uses the latter two to fill what the host leaves out.
    super(
      element,
      configOfHost(uiConfig) ??
        uiConfig ??
        GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_SWITCHBAR),
    );
    this._groups = parseGroups(this._uiConfig.groups);
    this._switchers = this._groups.map(({ caption, typeObjects }) => {
      const switcher = new Switcher(document.createElement('div'), caption, typeObjects);
      // The event carries no data, so the closure passes the switcher, and the pick is read from
      // that.
      switcher.addEventListener(SwitchBarEvent.TYPE_CHANGED, () =>
        this._switcherTypeChanged(switcher),
      );
      this._container$.append(switcher._dom$);
      return switcher;
    });

    Analyzer.profile('VizControls:create_switchbar_control', () => {
      this._dom$
        .addClass(`${SWITCHBAR_PREFIX}view ${COMMON_PREFIX}scrollable ${COMMON_PREFIX}scrollable-y`)
        .append(this._container$);
      this._validateSize();
      const { defaultVizType = null } = this._uiConfig;
      // If the model has the default type already, its state is applied directly. Otherwise the
      // type is set, and the selection follows with the change event.
      if (this._vizModel().type() === defaultVizType) {
        this._applyModel();
      } else {
        this._vizModel().type(defaultVizType);
      }
    });
  }

  /**
   * Reading gives the id of the selected entry, which can differ from the model's type: it is null
   * when no group has the type. Writing goes to the model, not straight to the selection.
   */
  vizType(): string | null;
  vizType(id: string): this | undefined;
  vizType(...given: [] | [string]) {
    if (given.length === 0) {
      return this._selected?.id ?? null;
    }
    const [id] = given;
    // Null and other values that are no strings change nothing, and the answer is undefined
    // instead of the bar, so such a call cannot be chained.
    if (typeof id !== 'string') {
      return undefined;
    }
    this._beginUpdateProperty();
    try {
      this._changeModel(ChartTypeUtil.getType(this._vizModel().type(), id));
    } finally {
      this._endUpdateProperty();
    }
    return this;
  }

  horizontalGap(): number;
  horizontalGap(gap: number): this;
  horizontalGap(...given: [] | [number]) {
    return this._gap('horizontal', given);
  }

  verticalGap(): number;
  verticalGap(gap: number): this;
  verticalGap(...given: [] | [number]) {
    return this._gap('vertical', given);
  }

  /**
   * Sets the selection alone: the switchers are marked and VIZ_TYPE_CHANGED goes out, but the
   * model keeps its type.
   */
  selectedTypeObject(): SwitchType | null;
  selectedTypeObject(type: SwitchType | null): this;
  selectedTypeObject(...given: [] | [SwitchType | null]) {
    if (given.length === 0) {
      return this._selected;
    }
    const [type] = given;
    // Compared by id, so a second object with the same id, or null after null, raises no further
    // event.
    if (type?.id !== this._selected?.id) {
      this._selected = type;
      this._commitSelectedTypeObject();
    }
    return this;
  }

  save(): { vizType: string | null } {
    // Taken from the model because vizType() would be null for a type that no group offers.
    return { vizType: this._vizModel().type() };
  }

  load(state?: { vizType?: string | null }): void {
    if (state?.vizType) {
      // Bypasses _changeModel on purpose of the result: the stored type is set as it is, without a
      // switch to its info counterpart, and the feeds are not suggested anew.
      this._vizModel().type(state.vizType);
    }
  }

  override destroy(): void {
    for (const switcher of this._switchers) {
      switcher.destroy();
    }
    super.destroy();
  }

  override _onVizModelChanged({ data }: Event<ChangeFlags>): void {
    if (data.vizTypeChanged) {
      Analyzer.profile('VizControls:change_switchbar_viz_type', () => this._applyModel());
    }
  }

  override _onConnect(uid: string): void {
    super._onConnect(uid);
    this._applyModel();
  }

  /** The switchers stand side by side, in as many rows as they need. */
  override _validateSize(): void {
    const { horizontal, vertical } = this._gaps;
    this._container$.css({
      display: 'flex',
      'flex-wrap': 'wrap',
      'column-gap': horizontal,
      'row-gap': vertical,
    });
  }

  /** Of a type that both engines draw, one entry stands for both. */
  _changeVizType(id: string | null): void {
    const types = this._groups.flatMap(({ typeObjects }) => typeObjects);
    const entryOf = (wanted: string | null) => types.find((type) => type.id === wanted);
    // The entry with the id itself goes before that of the counterpart. If no group has either,
    // the selection becomes null and each switcher shows its first type, unmarked.
    this.selectedTypeObject(entryOf(id) ?? entryOf(InfoChartIds.getVizType(id)) ?? null);
  }

  _commitSelectedTypeObject(): void {
    const vizType = this.vizType();
    // Each switcher is told, not just the one that has the type, so that the one marked before
    // loses its mark.
    for (const switcher of this._switchers) {
      switcher.selectedType(vizType);
    }
    this._dispatchPropertyEvent(
      new SwitchBarEvent(SwitchBarEvent.VIZ_TYPE_CHANGED, this, { vizType }),
    );
  }

  _switcherTypeChanged(switcher: Switcher): void {
    const picked = switcher.selectedTypeObject();
    if (!picked) {
      return;
    }
    const settings = { direction: this._direction, stacking: this._stacking };
    const type = ChartTypeUtil.updateType(picked.id, settings);
    // Asked before the model changes: if the chart is a multiple one now, the picked type is
    // turned into its multiple form.
    const isMultiple = ChartTypeUtil.isMultipleChart(this._vizModel().type());
    this._changeModel(isMultiple ? ChartTypeUtil.toMultiChartType(type) : type);
  }

  private _applyModel(): void {
    const type = this._vizModel().type();
    const isInfoChart = InfoChartIds.isInfoChart(type);
    // Only a type that tells something about the engine changes the preference. An info chart sets
    // it, a type without info counterpart leaves it set, and a type of the other engine that has a
    // counterpart clears it.
    if (isInfoChart || InfoChartIds.getInfoType(type)) {
      this._prefersInfoCharts = isInfoChart;
    }
    this._direction = ChartTypeUtil.getDirection(type);
    this._stacking = ChartTypeUtil.getStacking(type);
    this._changeVizType(ChartTypeUtil.getVizType(type));
  }

  /**
   * An info chart stays one, or becomes one again after types that only the other engine has. Its fields
   * stay on their shelves where the type has those.
   */
  private _changeModel(picked: string): void {
    const model = this._vizModel();
    // The old type and the feeds are read before model.type(type) runs, since the choice below
    // depends on the state before the change.
    const wasInfoChart = InfoChartIds.isInfoChart(model.type());
    const type = (this._prefersInfoCharts && InfoChartIds.getInfoType(picked)) || picked;
    const isInfoChart = InfoChartIds.isInfoChart(type);
    const isAnyInfoChart = wasInfoChart || isInfoChart;
    const feeds = isAnyInfoChart ? (model.explicitFeedingItems() as FeedItem[]) : [];

    model.type(type);
    // Feeds stay when both types are info charts and the feeds match the new one. Any other change
    // from or to an info chart has them suggested anew. Between two types of the other engine
    // nothing is done about feeds here.
    if (isAnyInfoChart && !(wasInfoChart && isInfoChart && FeedUtils.match(type, feeds, true))) {
      // A type without feed definitions gets suggestions for an empty list of fields.
      const isFed = !!FeedUtils.getVizFeeds(type);
      const fields = isFed ? FeedUtils.removeMND(feeds) : [];
      model.feedingItems(BVRService.suggestFeeds(type, fields, []).feeds);
    }
  }

  private _gap(direction: 'horizontal' | 'vertical', given: readonly unknown[]): number | this {
    if (given.length === 0) {
      return this._gaps[direction];
    }
    // Number() accepts "24" and turns null into 0; undefined or "wide" becomes NaN and throws.
    const gap = Number(given[0]);
    if (Number.isNaN(gap)) {
      throw LangManager.get('VIZ_CONTROLS_API_PARAMETER_ERROR');
    }
    // Negative gaps count as 0: -5 turns a gap of 24 into 0, and on a gap that is 0 already it
    // causes no new layout.
    if (Math.max(0, gap) !== this._gaps[direction]) {
      this._gaps[direction] = Math.max(0, gap);
      this._validateSize();
    }
    return this;
  }
}
export default SwitchBar;

interface HostFramework {
  getService?(scope: string, id: string): unknown;
}

/** The host may offer groups as a service. It keeps its own record. */
function configOfHost(uiConfig: Config | undefined): Config | undefined {
  const framework = ObjectPath.get<HostFramework>('kaw.bi.framework');
  const offered = framework?.getService?.('*', GROUPS_SERVICE) as Config | undefined;
  if (!offered || typeof offered !== 'object') {
    return undefined;
  }
  const fallback =
    uiConfig ?? GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_SWITCHBAR);
  // The JSON round trip drops members that are undefined or functions. The two lines below
  // therefore ask the offered record itself before the fallback, and they treat null as missing,
  // too.
  const copy: Config = JSON.parse(JSON.stringify(offered));
  copy.defaultVizType ??= offered.defaultVizType ?? fallback.defaultVizType;
  copy.groups ??= offered.groups ?? fallback.groups;
  return copy;
}
