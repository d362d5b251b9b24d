import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import type { ClientRectangle } from '../../../../framework/common/util/GeometryUtils.ts';
import ObjectUtils from '../../../../framework/common/util/ObjectUtils.ts';
import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type { InteractionService } from '../../../../framework/interaction/InteractionService.ts';
import tooltipDefaults from '../../../metadata/properties/tooltip.ts';
import DataPointNodes from '../DataPointNodes.ts';
import PointQueries from '../selection/PointQueries.ts';
import TooltipClassMap from '../TooltipClassMap.ts';
import DetailRows from '../tooltip/DetailRows.ts';
import FamilyRows, { type RowStep } from '../tooltip/FamilyRows.ts';
import PointRows from '../tooltip/PointRows.ts';
import type { Tooltip } from '../tooltip/Tooltip.ts';
import type {
  DetailRequest,
  TooltipMode,
  TooltipPosition,
  TooltipRecord,
} from '../tooltip/types.ts';
import { TooltipTimerHandler } from './TooltipTimerHandler.ts';

/** The data of the chart event "showTooltip". Its values are not formatted. */
export interface TooltipEventData {
  body: { name?: string; val: [{ value: unknown }] }[];
  footer: { label: { val?: string }; value: { val: unknown } }[];
  point?: TooltipPosition;
  selectedValues?: number;
  plotArea?: ClientRectangle;
}

/** An application's own way to show or hide details, in place of the popup. */
interface Decoration {
  name: string;
  fn(argument: unknown): void;
}

type DetailEvent = { data: DetailRequest };
type Extraction = LogicalEvent<'extractTooltipData'>;

const LEAVE = 'mouseleave.tooltip';
const LEFT: DetailRequest = { mode: 'infoMode', type: 'instantTooltip', action: 'interrupt' };

/** Shows and hides the chart's tooltip when other handlers ask for it, and tells them the rows of a point. */
export class TooltipBehaviorHandler {
  private _tooltip: Tooltip | undefined;
  private _timer: TooltipTimerHandler | undefined;
  /** The latest request for the point under the pointer, until that has left it. */
  private _hovered: { request: DetailRequest; members: DataContext } | undefined;

  /** An interaction without a chart application has nobody else to declare them. */
  standAloneInitialized(_event: unknown, service: InteractionService): void {
    service.getProperties().origin?.add('tooltip', tooltipDefaults);
  }

  initialized(_event: unknown, service: InteractionService): void {
    service.setStatus('tooltipMode', null);
  }

  /**
   * What was shown or awaited belongs to the earlier drawing. The point under a pointer that rests there
   * is told of anew, unless it may have moved away with the size of the chart.
   */
  chartRendered(_event: unknown, service: InteractionService): void {
    const isResized = service.getStatusManager().get('interaction.holdSelection');
    const request = isResized ? undefined : this._renewHovered(service);

    this._end(service);
    if (request) {
      this.showDetail({ data: request }, service);
    }
  }

  unload(_event: unknown, service: InteractionService): void {
    this._end(service);
    this._tooltip?.hideTooltip();
    service._rootNode.parent()?.on(LEAVE, null);
  }

  showDetail({ data }: DetailEvent, service: InteractionService): void {
    const { target } = data;
    const isHover = this._getTimerMode(data) === 'infoMode' && target;

    this._hovered = isHover
      ? {
          request: data,
          members: PointQueries.membersOf(DataPointNodes.getDataPointId(target), service),
        }
      : undefined;
    this._prepareTimer(data, service)[data.action ?? 'showNow'](data.target);
  }

  hideDetail({ data }: DetailEvent, service: InteractionService): void {
    if (this._getTimerMode(data) === 'infoMode') {
      this._hovered = undefined;
    }
    this._prepareTimer(data, service)[data.action ?? 'hideNow'](data.target);
  }

  // the rows of a point

  extractTooltipData({ data }: Extraction, service: InteractionService): void {
    service.setStatus('tooltipData', PointRows.extract(data.target, service));
  }

  extractTooltipDataPie(event: Extraction, service: InteractionService): void {
    refine(event, service, FamilyRows.sliceShare);
  }

  extractTooltipDataPercentage(event: Extraction, service: InteractionService): void {
    refine(event, service, FamilyRows.stackShare);
  }

  extractTooltipDataPercentageMekko(event: Extraction, service: InteractionService): void {
    refine(event, service, FamilyRows.heightShare);
  }

  extractTooltipDataTimeStackedColumnPercentage(
    event: Extraction,
    service: InteractionService,
  ): void {
    refine(event, service, FamilyRows.stackShare, FamilyRows.markTimes);
  }

  extractTooltipDataTimeWaterfall(event: Extraction, service: InteractionService): void {
    refine(event, service, FamilyRows.markTimes, FamilyRows.wholePeriod);
  }

  extractTooltipDataTimeLine(event: Extraction, service: InteractionService): void {
    refine(event, service, FamilyRows.markTimes);
  }

  extractTooltipDataTimeBubble(event: Extraction, service: InteractionService): void {
    refine(event, service, FamilyRows.markTimeMeasure);
  }

  extractTooltipDataWaterfall(event: Extraction, service: InteractionService): void {
    refine(event, service, FamilyRows.withoutWaterfallType);
  }

  extractTooltipDataCombination(event: Extraction, service: InteractionService): void {
    refine(event, service, FamilyRows.withoutHiddenMembers);
  }

  extractTooltipDataComboEx(event: Extraction, service: InteractionService): void {
    refine(event, service, FamilyRows.withoutHiddenMembers, FamilyRows.addSeriesType);
  }

  // for handlers that present details in another way

  protected _createTooltipTimerHandler(): TooltipTimerHandler {
    return new TooltipTimerHandler();
  }

  /** Requests of one mode are about the same tooltip, so a later one calls an earlier one off. */
  protected _getTimerMode({ mode }: DetailRequest): TooltipMode | undefined {
    return mode;
  }

  protected _show(request: DetailRequest, service: InteractionService): void {
    const record = recordOf(request, service);
    // taken first, since showing formats the rows
    const data = eventDataOf(record, service);

    this._present(record, request, service);
    service.setStatus('tooltipMode', request.mode ?? null);
    service.fireExternalEvent('showTooltip', { name: 'showTooltip', data });
  }

  /** A request ends only a tooltip of its own mode. */
  protected _hide({ mode }: DetailRequest, service: InteractionService): void {
    if (!mode || mode !== service.getStatus('tooltipMode')) {
      return;
    }
    if (!decorate(service, 'hideDetail', () => mode) && this._tooltip?.isShown()) {
      this._tooltip.hideTooltip();
      service.setStatus('tooltipMode', null);
      fireHidden(service);
    }
  }

  protected _dismiss(service: InteractionService): void {
    this._hide({ mode: service.getStatus('tooltipMode') ?? undefined }, service);
  }

  /** The record as the application's decorations have seen it, or else as `_processDecoration` has left it. */
  protected _handleShowDetail(request: DetailRequest, service: InteractionService): TooltipRecord {
    return this._present(recordOf(request, service), request, service);
  }

  protected _processDecoration(
    record: TooltipRecord,
    service: InteractionService,
    target: DetailRequest['target'],
  ): void {
    const analysis = DetailRows.analyze(target, service);

    this._tooltip ??= createTooltip(service);
    this._tooltip.showTooltip(record, analysis, service.getEnvManager().isRTL(), service);
  }

  private _end(service: InteractionService): void {
    this._hovered = undefined;
    if (this._timer) {
      this._timer.cancel();
      this._dismiss(service);
    }
  }

  /** Nothing where the new data has no such point, or several. */
  private _renewHovered(service: InteractionService): DetailRequest | undefined {
    const { request, members = {} } = this._hovered ?? {};
    const [id, ...others] = PointQueries.getDataPointIds(members, service);
    const hasNode = typeof request?.target === 'object';
    const target = hasNode ? DataPointNodes.getNodes(id ? [id] : [], service)[0] : id;

    return target && others.length === 0 ? { ...request, target, action: undefined } : undefined;
  }

  private _present(record: TooltipRecord, request: DetailRequest, service: InteractionService) {
    if (!decorate(service, 'showDetail', () => ObjectUtils.extend(true, {}, record))) {
      this._processDecoration(record, service, request.target);
    }
    return record;
  }

  private _prepareTimer(request: DetailRequest, service: InteractionService): TooltipTimerHandler {
    if (!this._timer) {
      this._timer = this._createTooltipTimerHandler();
      // a quick pointer leaves without a last move beside the points
      service._rootNode.parent()?.on(LEAVE, () => this.hideDetail({ data: LEFT }, service));
    }
    return this._timer
      .setShowTooltipHandler(() => this._show(request, service))
      .setHideTooltipHandler(() => this._hide(request, service))
      .setMode(this._getTimerMode(request));
  }
}

export default TooltipBehaviorHandler;

/** Takes the rows that every chart type has through the steps of a family. */
function refine(event: Extraction, service: InteractionService, ...steps: RowStep[]): void {
  const plain = service.fireEvent(event, true).getStatus('tooltipData') ?? [];

  service.setStatus(
    'tooltipData',
    steps.reduce((rows, step) => step(rows, event.data.target, service), plain),
  );
}

function createTooltip(service: InteractionService): Tooltip {
  const TooltipClass = TooltipClassMap.get(service._getChartType());
  const tooltip = new TooltipClass(service.getProperties());

  tooltip.onClose(() => fireHidden(service));
  return tooltip;
}

function fireHidden(service: InteractionService): void {
  service.fireExternalEvent('hideTooltip', { name: 'hideTooltip' });
}

function recordOf(request: DetailRequest, service: InteractionService): TooltipRecord {
  const data = DetailRows.ofRequest(request, service);
  const selected = service.getStatus('selectedDataPoints') ?? [];

  return {
    data,
    container: service.getTooltipContainer(),
    root: service.getRootContainer(),
    mode: request.mode,
    position: request.point,
    isAnchored: !!request.isAnchored,
    forceStyle: request.forceStyle,
    ...(data?.rangeSelectionStage !== 'inLasso' && { selectedNumber: selected.length }),
  };
}

function eventDataOf(record: TooltipRecord, service: InteractionService): TooltipEventData {
  const { data: rows = [], position, selectedNumber } = record;
  const plotArea = service.getBBox(service.BoxType.PLOT_NODE);

  return {
    body: rows
      .filter(({ type }) => type === 'Measure')
      .map(({ name, value }) => ({ name, val: [{ value }] })),
    footer: rows
      .filter(({ type }) => type === 'Dimension')
      .map(({ name, value }) => ({ label: { val: name }, value: { val: value } })),
    point: position,
    ...(selectedNumber !== undefined && { selectedValues: selectedNumber }),
    ...(plotArea && { plotArea }),
  };
}

/** Calls the decorations of that name, each with an argument of its own; false where there are none. */
function decorate(service: InteractionService, name: string, argument: () => unknown): boolean {
  const all = service.getProperties().get<Decoration[] | null>('interaction.decorations');
  const named = Array.isArray(all)
    ? all.filter((decoration) => decoration?.name === name && typeof decoration.fn === 'function')
    : [];

  for (const decoration of named) {
    decoration.fn(argument());
  }
  return named.length > 0;
}
