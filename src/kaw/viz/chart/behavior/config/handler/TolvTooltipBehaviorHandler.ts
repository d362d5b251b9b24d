import type { InteractionService } from '../../../../framework/interaction/InteractionService.ts';
import SelectionUtil from '../SelectionUtil.ts';
import type { GraphicInfo } from '../tooltip/buildEventGraphicInfo.ts';
import DetailAnchor from '../tooltip/DetailAnchor.ts';
import DetailRows from '../tooltip/DetailRows.ts';
import TooltipUtils from '../tooltip/TooltipUtils.ts';
import type {
  DetailRequest,
  TooltipMode,
  TooltipPosition,
  TooltipRecord,
  TooltipRows,
} from '../tooltip/types.ts';
import { TolvTooltipTimerHandler } from './TolvTooltipTimerHandler.ts';
import { TooltipBehaviorHandler } from './TooltipBehaviorHandler.ts';

/** The data of the chart events "showTooltip" and "showInstantTooltip". */
export interface TolvTooltipEventData {
  /** The rows are not formatted, and missing where no single point is meant. */
  data: GraphicInfo & { val?: TooltipRows; selectByTimeAxisGroup?: boolean };
  /** Points, or periods where these are selected whole. */
  selectedValues: number;
  /** Of instant tooltips. */
  point?: TooltipPosition;
  /** What to show it beside; null where that is out of sight. */
  target: Element | null;
  /** Of time series: the rows with their times as texts. */
  timeTooltipData?: TooltipRows;
}

/** Draws no tooltip, but tells the application what one would show. */
export class TolvTooltipBehaviorHandler extends TooltipBehaviorHandler {
  protected override _createTooltipTimerHandler(): TolvTooltipTimerHandler {
    return new TolvTooltipTimerHandler();
  }

  /** Here the type says which tooltip is meant. */
  protected override _getTimerMode(request: DetailRequest): TooltipMode {
    return isInstant(request) ? 'infoMode' : 'actionMode';
  }

  protected override _show(request: DetailRequest, service: InteractionService): void {
    const data = eventDataOf(request, service);

    if (service._getRenderType().includes('timeseries')) {
      const rows = this._handleShowDetail(request, service).data;
      Object.assign(data, rows && { timeTooltipData: rows });
      data.data.selectByTimeAxisGroup = isByPeriod(service);
    }
    const event = isInstant(request) ? 'showInstantTooltip' : 'showTooltip';
    service.fireExternalEvent(event, { name: 'showTooltip', data });
  }

  protected override _hide(request: DetailRequest, service: InteractionService): void {
    const event = isInstant(request) ? 'hideInstantTooltip' : 'hideTooltip';
    service.fireExternalEvent(event, { name: 'hideTooltip' });
  }

  /** The details of a selection last as long as that. */
  protected override _dismiss(service: InteractionService): void {
    this._hide({ type: 'instantTooltip' }, service);
    if (!service.getStatus('selectedDataPoints')?.length) {
      this._hide({}, service);
    }
  }

  protected override _processDecoration(
    { data }: TooltipRecord,
    service: InteractionService,
  ): void {
    TooltipUtils.formatTimeRows(data ?? [], service.getProperties());
  }
}

export default TolvTooltipBehaviorHandler;

function isInstant({ type }: DetailRequest): boolean {
  return type === 'instantTooltip';
}

function isByPeriod(service: InteractionService): boolean {
  return !!service.getProperties().get('interaction.selectByTimeAxisGroup');
}

function eventDataOf(request: DetailRequest, service: InteractionService): TolvTooltipEventData {
  const { target = null, point } = request;
  const selected = service.getStatus('selectedDataPoints') ?? [];
  const counted = isByPeriod(service)
    ? SelectionUtil.getSelectedPeriods(service, selected)
    : selected;
  const analysis = DetailRows.analyze(target, service);
  const rows = target === null ? undefined : DetailRows.extract(target, service);
  const { node, graphic } = DetailAnchor.find(target, service);

  if (rows && analysis?.dataName) {
    giveNames(rows, analysis.dataName);
  }
  return {
    data: {
      ...(rows && { val: rows }),
      ...(graphic && TooltipUtils.buildEventGraphicInfo(service, graphic, analysis)),
    },
    selectedValues: counted.length,
    ...(isInstant(request) && { point }),
    target: node,
  };
}

function giveNames(rows: TooltipRows, names: Record<string, string>): void {
  const ruled = new Map<unknown, unknown>(Object.entries(names));

  for (const row of rows) {
    const name = row.recap ? undefined : ruled.get(row.id);
    row.dataName = (typeof name === 'string' && name) || row.name;
  }
}
