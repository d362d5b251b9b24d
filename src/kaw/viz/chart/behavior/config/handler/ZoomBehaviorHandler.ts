import zoomPlot from '../../../../framework/core/zoomPlot.ts';
import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import PlotGeometryKeeper from '../../../components/plots/PlotGeometryKeeper.ts';
import ScrollbarUtil from '../../../components/util/ScrollbarUtil.ts';

declare module '../../../../framework/interaction/events.ts' {
  interface InteractionEvents {
    /** The user has moved or zoomed the plot, and shall find it so after the next drawing. */
    saveZoom: { scroll?: boolean; size?: boolean };
  }
}

const { size, scroll } = PlotGeometryKeeper;

/** Zooms by the plus and minus keys, and brings back what the user has zoomed and scrolled to. */
export class ZoomBehaviorHandler {
  /** With the control key these keys zoom the page. */
  zoomByKey({ name, data }: LogicalEvent<'plus' | 'minus'>, service: InteractionService): void {
    const zoomer = service.getModule('main')?.getZoomer();
    const by = name === 'plus' ? 'in' : 'out';

    if (!data.ctrlKey && zoomPlot(service.getStatusManager(), zoomer, { by })) {
      data.originalEvent?.preventDefault();
      ScrollbarUtil.showScrollbar(service);
      service.fireEvent('saveZoom', { size: true, scroll: true });
    }
  }

  /** A place in one page of paged data means nothing in the next. */
  saveZoom({ data }: LogicalEvent<'saveZoom'>, service: InteractionService): void {
    if (service.getDataModel()?.getPaginationOptions()) {
      return;
    }
    service.setStatus('plotArea.window', service.getStatusManager().get('plotArea.window'));
    if (data.size) {
      size.save(service);
    }
    if (data.scroll) {
      scroll.save(service);
    }
  }

  /** A new window in the settings wins over what the user did. */
  restoreZoom(_event: LogicalEvent<'afterChartRendered'>, service: InteractionService): void {
    if (!service.getStatus('plot.scroll.pixel') && !service.getStatus(size.key)) {
      return;
    }
    const isOutdated =
      PlotGeometryKeeper.hasRangeChange(service) ||
      service.getProperties().get('interaction.noninteractiveMode') ||
      service.getDataModel()?.getPaginationOptions();

    if (isOutdated) {
      scroll.clear(service);
    }
    if (isOutdated || !service.getModule('main')?.getZoomer().enabled()) {
      size.clear(service);
    }
    size.load(service);
    scroll.load(service);
  }
}

export default ZoomBehaviorHandler;
