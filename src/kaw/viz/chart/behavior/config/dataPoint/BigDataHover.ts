import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import DataPointNodes from '../DataPointNodes.ts';
import Paint from '../Paint.ts';
import SelectionUtil from '../SelectionUtil.ts';
import BigDataHits from './BigDataHits.ts';
import BigDataLayers from './BigDataLayers.ts';
import BigDataShapes from './BigDataShapes.ts';

/** Shows the hover where data points have no nodes. The plot tells whether a point is a bar's or a line's. */
const BigDataHover = {
  /** Marks the point under the pointer, and asks for its tooltip. */
  hoverDuringBigData(event: LogicalEvent<'hover'>, service: InteractionService): void {
    service.setStatus('hoveringOnPlotEvent', null);
    if (!service.isBigDataMode() || service.getStatus('rangeSelection')) {
      return;
    }
    const hit = BigDataHits.at(event, service);
    if (!hit) {
      BigDataLayers.clearHover(service);
      service.fireEvent('hideTooltipHoverOnPlot', { mode: 'infoMode', action: 'interrupt' });
      return;
    }

    const { id, record, shape, point } = hit;
    const mode = SelectionUtil.isSelected(id, service) ? 'actionMode' : 'infoMode';
    const add = shape === 'bar' ? BigDataShapes.addBar : BigDataShapes.addMarker;

    service.setStatus('hoveringOnPlotEvent', shape === 'bar' ? event : null);
    BigDataLayers.drawHover(service, (layer) =>
      add(layer, record, Paint.look(service, 'hover'), service),
    );
    service.fireEvent('showTooltipHoverOnPlot', { target: id, mode, point, action: 'hover' });
  },

  /** Of the points that a label or a legend item stands for. */
  highlight({ data }: LogicalEvent<'hoverOnDataPoint'>, service: InteractionService): void {
    BigDataLayers.drawHover(service, (layer, plot) => {
      const points = SelectionUtil.getDpInfos(plot, DataPointNodes.idsOf(data.targets));
      BigDataShapes.addAll(layer, plot, points, Paint.look(service, 'hover'), service);
    });
  },

  unhighlight(_event: unknown, service: InteractionService): void {
    service.setStatus('hoveringDataPoint', null);
    BigDataLayers.clearHover(service);
  },

  /** Ends the mark under the pointer, with its tooltip. A highlight has taken its place, and stays. */
  clear(service: InteractionService): void {
    if (!service.getStatus('highlightedDataPoints')?.length) {
      BigDataLayers.clearHover(service);
    }
    service
      .setStatus('hoveringOnPlotEvent', null)
      .fireEvent('hideTooltipHoverOnPlot', { mode: 'infoMode' });
  },
};

export default BigDataHover;
