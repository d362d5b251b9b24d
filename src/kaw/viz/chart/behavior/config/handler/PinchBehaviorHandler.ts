import zoomPlot from '../../../../framework/core/zoomPlot.ts';
import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import ScrollbarUtil from '../../../components/util/ScrollbarUtil.ts';

/** Two fingers zoom the plot about the point between them. */
export class PinchBehaviorHandler {
  /** The scale of the gesture that the plot has followed so far; 0 without a gesture. */
  private _scale = 0;

  pinchStart({ data }: LogicalEvent<'pinchstart'>, service: InteractionService): void {
    if (service.getModule('main')?.getZoomer().enabled()) {
      this._scale = data.scale;
      service.getStatusManager().add('zooming', { value: true, serializable: false });
    }
  }

  pinchMove({ data }: LogicalEvent<'pinchmove' | 'pinchend'>, service: InteractionService): void {
    const bound = this._scale > 0 && service.getBBox(service.BoxType.PLOT_BOUND_NODE);
    if (!bound || !data.scale) {
      return;
    }
    const zoomer = service.getModule('main')?.getZoomer();
    const ratio = service.getTransformScaleRatio();
    const anchor = { x: (data.point.x - bound.x) / ratio.x, y: (data.point.y - bound.y) / ratio.y };

    if (zoomPlot(service.getStatusManager(), zoomer, { by: data.scale / this._scale, anchor })) {
      ScrollbarUtil.showScrollbar(service);
      service.fireEvent('saveZoom', { size: true, scroll: true });
    }
    this._scale = data.scale;
  }

  /** Ends the gesture: "pinchend" comes only where the scale has changed once more. */
  touchChange({ data }: LogicalEvent<'touchchange'>, service: InteractionService): void {
    if (this._scale > 0 && data.totalTouchesNumber < 2) {
      this._scale = 0;
      service.getStatusManager().set('zooming', false);
      // a fixed interval of labels was set aside during the gesture
      service.getModule('main.timeAxis')?.update();
    }
  }
}

export default PinchBehaviorHandler;
