import Constants from '../../../../framework/common/util/Constants.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import DataPointNodes from '../DataPointNodes.ts';
import type { SelectionOutcome } from './decideSelection.ts';
import type { Targets } from './events.ts';

const { DATAPOINT, DATAPOINTSELECTED } = Constants.CSS.CLASS;

/** Has the selection and the highlight of one chart drawn, by the events that its family answers. */
export class SelectionDrawing {
  /** Plots keep the nodes that are out of sight, which may come back in a look that is out of date. */
  private _hasPainted = false;

  change(previous: readonly string[], outcome: SelectionOutcome, service: InteractionService) {
    const { selection, removed } = outcome;
    const isAnyOtherSelected = selection.length > 0;

    if (previous.length === 0) {
      this._dim(service);
    }
    if (removed.length > 0) {
      const targets = targetsOf(removed, service);
      service.fireEvent('deselectDataPoint', { targets, isAnyOtherSelected });
    }
    if (isAnyOtherSelected) {
      service.fireEvent('selectDataPoint', { targets: targetsOf(selection, service) });
    } else {
      service.fireEvent('clearPlot', { isGray: false });
    }
  }

  clear(previous: readonly string[], service: InteractionService): void {
    const targets = targetsOf(previous, service);

    service
      .fireEvent('clearPlot')
      .fireEvent('deselectDataPoint', { targets, isAnyOtherSelected: false });
  }

  /** Gives the points that the plot has drawn the looks of the present selection. */
  restore(service: InteractionService): void {
    const selected = service.getStatus('selectedDataPoints') ?? [];

    if (selected.length > 0) {
      this._dim(service);
      const targets = targetsOf(selected, service);
      service.fireEvent('selectDataPoint', { targets, disableAnimation: true });
    } else if (this._hasPainted) {
      service.fireEvent('clearPlot', { isGray: false });
    }
    if (this._hasPainted) {
      dropStaleMarks(new Set(selected), service);
    }
  }

  highlight(ids: readonly string[], service: InteractionService): void {
    if (!highlights(service)) {
      return;
    }
    if (dimsForHighlight(service)) {
      this._dim(service);
    }
    if (ids.length > 0) {
      service
        .fireEvent('hoverOnDataPoint', { targets: targetsOf(ids, service) })
        .setStatus('highlightedDataPoints', ids);
    }
  }

  unhighlight(service: InteractionService): void {
    if (!highlights(service)) {
      return;
    }
    const ids = service.getStatus('highlightedDataPoints') ?? [];

    if (dimsForHighlight(service)) {
      service.fireEvent('clearPlot');
    }
    if (ids.length > 0) {
      service
        .fireEvent('unhoverOnDataPoint', { targets: targetsOf(ids, service) })
        .setStatus('highlightedDataPoints', []);
    }
  }

  /** Within a range of time nothing fades. */
  private _dim(service: InteractionService): void {
    const rangeSelection = service.getStatus('rangeSelection');

    this._hasPainted = true;
    service.fireEvent('clearPlot', { isGray: !rangeSelection, rangeSelection });
  }
}

function targetsOf(ids: readonly string[], service: InteractionService): Targets {
  return service.isBigDataMode() ? ids : DataPointNodes.getNodes(ids, service);
}

/** Of the nodes that were out of the document when their points left the selection. */
function dropStaleMarks(selected: ReadonlySet<string>, service: InteractionService): void {
  const targets = service._rootNode
    .selectAll(`.${DATAPOINT}.${DATAPOINTSELECTED}`)
    .map(({ node }) => node)
    .filter((node) => !selected.has(DataPointNodes.getDataPointId(node)));

  if (targets.length > 0) {
    service.fireEvent('deselectDataPoint', { targets, isAnyOtherSelected: selected.size > 0 });
  }
}

function highlights(service: InteractionService): boolean {
  return !service.isTrellis() && !service.isDisableSyncHightlight();
}

/** Among very many points a highlight shows only when the others fade. */
function dimsForHighlight(service: InteractionService): boolean {
  return service.isBigDataMode() && !service.getStatus('selectedDataPoints')?.length;
}

export default SelectionDrawing;
