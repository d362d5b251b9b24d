import type DataModel from '../../../../framework/chartmodel/DataModel.ts';
import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import DataPointNodes from '../DataPointNodes.ts';
import BigDataLayers from '../dataPoint/BigDataLayers.ts';
import SelectionUtil from '../SelectionUtil.ts';
import decideSelection, { type SelectionOutcome } from '../selection/decideSelection.ts';
import type { SelectionRequest } from '../selection/events.ts';
import rangeRecordsOf from '../selection/rangeRecordsOf.ts';
import SelectionDrawing from '../selection/SelectionDrawing.ts';
import TimeRange from '../selection/TimeRange.ts';

/** One data point of "selectData" or "deselectData". */
export interface SelectionEventEntry {
  /** Null for a point that is not drawn. */
  target: Element | null;
  data: DataContext;
  tooltipText?: object[];
}

const MODES: readonly unknown[] = ['INCLUSIVE', 'EXCLUSIVE', 'NONE', 'SINGLE', 'MULTIPLE'];

/**
 * Owns the selection of one chart. Other handlers only ask with "processSelection"; this one decides,
 * has the change drawn, and tells the chart's listeners.
 */
export class RuntimeSelectionHelperHandler {
  private readonly _drawing = new SelectionDrawing();
  /** While listeners hear of a change: the data that it is about, and whether they had it drawn anew. */
  private _telling: { model?: DataModel | null; isRedrawn: boolean } | undefined;

  initializedClearSelection(_event: unknown, service: InteractionService): void {
    service.setStatus('selectedDataPoints', []);
  }

  unloadedClearSelection(_event: unknown, service: InteractionService): void {
    service.removeStatus('selectedDataPoints');
  }

  /** The listeners still see the former selection: the status changes after they were told. */
  processSelection({ data }: LogicalEvent<'processSelection'>, service: InteractionService): void {
    const previous = service.getStatus('selectedDataPoints');
    if (!previous) {
      return;
    }
    const properties = service.getProperties();
    const outcome = decideSelection(previous, data, {
      mode: RuntimeSelectionHelperHandler.modeOf(data, service),
      behavior: BehaviorUtil.selectionBehavior(service),
      isByTime: Boolean(properties.get('interaction.selectByTimeAxisGroup')),
      answersEachPress: Boolean(properties.get('interaction.answersEachPress')),
    });

    this._drawing.change(previous, outcome, service);
    const isRedrawn = data.fireEvents !== false && this._tellOf(outcome, service);

    // a listener may have selected something else, changed the data or ended the chart
    const present = service.getStatus('selectedDataPoints');
    if (present === previous) {
      this._keep(outcome, data.ctx, service);
      this._announce(service);
    }
    if (present && (present !== previous || isRedrawn)) {
      this._drawing.restore(service);
    }
  }

  /** The mode that holds for a request, in upper case. */
  static modeOf({ mode }: { mode?: unknown }, service: InteractionService): string | undefined {
    const own = String(mode).toUpperCase();
    return MODES.includes(own) ? own : BehaviorUtil.selectionMode(service);
  }

  deselectAll(_event: unknown, service: InteractionService): void {
    if (service.getProperties().get('interaction.enableDeselectAll') === false) {
      return;
    }
    const previous = service.getStatus('selectedDataPoints') ?? [];

    this._drawing.clear(previous, service);
    service.fireEvent('hideDetail', { mode: 'actionMode' });
    this._keep(decideSelection(previous, { targets: previous, deselection: true }), null, service);
    this._tell(previous, false, service);
    this._announce(service);
  }

  /**
   * After a drawing. Only a new size or language keeps the selection, and what a page changes in the look
   * of the chart while it hears of a selection; answers whether it has ended.
   */
  refreshedKeepSelection(_event: unknown, service: InteractionService): boolean {
    const mode = BehaviorUtil.selectionMode(service);
    const hadSelection = service.getStatus('selectedDataPoints')?.length;
    const hadRange = service.getStatus('rangeSelection');
    const isHeld = service.getStatusManager().get('interaction.holdSelection');
    const telling = this._telling;
    const isTold = !!telling && telling.model === service.getDataModel();
    const isCleared = !isTold && (!isHeld || mode === 'NONE' || mode === 'SINGLE');

    if (telling) {
      telling.isRedrawn = true;
    }
    if (isCleared) {
      TimeRange.end(service);
      service.setStatus('selectedDataPoints', []);
    }
    if (hadSelection || hadRange) {
      this._drawing.restore(service);
      this._syncLegends(service);
    }
    return isCleared;
  }

  /** After the plot has drawn the points that were scrolled into view. */
  reRenderKeepSelection(_event: unknown, service: InteractionService): void {
    const hovering = service.getStatus('hoveringDataPoint');
    const plotHover = service.getStatus('hoveringOnPlotEvent');

    this._drawing.restore(service);
    BigDataLayers.clearHover(service);

    if (hovering) {
      service.fireEvent('hoverOnDataPoint', { targets: hovering });
    }
    if (service.getStatus('rangeSelection')) {
      service.fireEvent('rangeRecover');
    }
    if (plotHover) {
      service.fireEvent(plotHover);
    }
  }

  processMultipleSelectionTooltip(
    { data }: LogicalEvent<'processMultipleSelectionTooltip'>,
    service: InteractionService,
  ): void {
    const { targets, point, forceStyle, isAnchored } = data;
    const mode = 'actionMode';

    if (targets.length > 0 && SelectionUtil.isSelected(targets[0], service)) {
      service.fireEvent('showDetail', { target: null, mode, point, forceStyle, isAnchored });
    } else {
      service.fireEvent('hideDetail', { mode });
    }
  }

  processHighlight({ data }: LogicalEvent<'processHighlight'>, service: InteractionService): void {
    this._drawing.highlight(DataPointNodes.idsOf(data.targets), service);
  }

  processUnhighlight(_event: unknown, service: InteractionService): void {
    service
      .fireEvent('cleanAxisHoverEffect')
      .fireEvent('cleanLegendHoverEffect')
      .fireEvent('cleanMBCHoverEffect');
    this._drawing.unhighlight(service);
  }

  dispatchDataEvent({ data }: LogicalEvent<'dispatchDataEvent'>, service: InteractionService) {
    report(data.isSelected, 'dataPoint', this._buildEventData(data.targets, service), service);
  }

  /** Very many points over time are told as ranges. */
  dispatchRangeDataEvent(event: LogicalEvent<'dispatchDataEvent'>, service: InteractionService) {
    const { isSelected, targets } = event.data;

    if (service.isBigDataMode()) {
      report(isSelected, 'range', rangeRecordsOf(targets, service), service);
    } else {
      this.dispatchDataEvent(event, service);
    }
  }

  protected _keep(
    { selection }: SelectionOutcome,
    _ctx: SelectionRequest['ctx'],
    service: InteractionService,
  ): void {
    service.setStatus('selectedDataPoints', selection);
  }

  protected _buildEventData(
    ids: readonly string[],
    service: InteractionService,
  ): SelectionEventEntry[] {
    const drawn = DataPointNodes.getNodes(ids, service).reverse();
    const nodes = new Map(drawn.map((node) => [DataPointNodes.getDataPointId(node), node]));

    return ids.flatMap((id) => {
      const point = DataPointNodes.getDataPoint(id, service);
      return point ? { target: nodes.get(id) ?? null, data: point.context() } : [];
    });
  }

  /** Answers whether the listeners had the chart drawn anew. */
  private _tellOf({ added, removed }: SelectionOutcome, service: InteractionService): boolean {
    const outer = this._telling;
    const telling = { model: service.getDataModel(), isRedrawn: false };

    this._telling = telling;
    try {
      this._tell(added, true, service);
      this._tell(removed, false, service);
    } finally {
      this._telling = outer;
    }
    return telling.isRedrawn;
  }

  private _tell(targets: readonly string[], isSelected: boolean, service: InteractionService) {
    if (targets.length > 0) {
      service.fireEvent('dispatchDataEvent', { targets, isSelected });
    }
  }

  /** Brings what shows the selection as a whole in line with it. */
  private _announce(service: InteractionService): void {
    this._syncLegends(service);
    if (service.getProperties().get('interaction.enableInternalEvents')) {
      const name = '_selectionDetails';
      const data = this._buildEventData(service.getStatus('selectedDataPoints') ?? [], service);
      service.fireExternalEvent(name, { name, data });
    }
  }

  private _syncLegends(service: InteractionService): void {
    service.fireEvent('syncSelectedLegendItems').fireEvent('syncSelectedMBCLegendItems');
  }
}

function report(
  isSelected: boolean,
  type: 'dataPoint' | 'range',
  data: readonly object[] | undefined,
  service: InteractionService,
): void {
  const name = isSelected ? 'selectData' : 'deselectData';
  const range = isSelected && service.getStatus('rangeSelection') && TimeRange.describe(service);

  service.fireExternalEvent(name, { name, data, type, ...(range && { dateTimeRange: range }) });
}

export default RuntimeSelectionHelperHandler;
