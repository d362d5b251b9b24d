import type { LogicalEvent, NoData } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { Point } from '../../../components/contracts.ts';
import TimeBand from '../lasso/TimeBand.ts';
import LassoBehaviorHandler from './LassoBehaviorHandler.ts';

declare module '../../../../framework/interaction/events.ts' {
  interface InteractionEvents {
    /** The plot has moved under the band of a range. */
    rangeRecover: NoData;
    /** The band has been moved, by a pointer at this point. */
    timeRangeChanged: { point: Point };
    changeRangeEffect: { direction: 'up' | 'down' };
  }
}

/** The lasso over an axis of time. Its band stands for a range of times, and follows them. */
export class TimeLassoBehaviorHandler extends LassoBehaviorHandler {
  override lassoStart(event: LogicalEvent<'lassostart'>, service: InteractionService): void {
    super.lassoStart(event, service);
    if (this._validLasso(service) && this._lassoDecoration?._direction === 'drag') {
      service.fireEvent('changeRangeEffect', { direction: 'down' });
    }
  }

  override lassoMove(event: LogicalEvent<'lassomove'>, service: InteractionService): void {
    super.lassoMove(event, service);
    if (this._validLasso(service) && service.getStatus('rangeSelection')) {
      service.fireEvent('timeRangeChanged', { point: event.data.point });
    }
  }

  /** Takes the band's times as the range, and shows them. */
  processTimeRange({ data }: LogicalEvent<'timeRangeChanged'>, service: InteractionService): void {
    const band = this._lassoDecoration?.getShapeModel();
    const domain = band && TimeBand.domainOf(band, service);

    if (domain) {
      service.setStatus('rangeDomain', domain);
      service.fireEvent('showDetail', { mode: 'actionMode', point: data.point });
    }
  }

  /** This row displaces those for all charts, which decide whether the range outlasts the drawing. */
  refreshTimeRange(event: LogicalEvent<'afterChartRendered'>, service: InteractionService): void {
    service.fireEvent(event, true);
    if (service.getStatus('rangeSelection')) {
      service.fireEvent('rangeRecover');
    }
  }

  rangeRecover(): void {
    this._lassoDecoration?.rangeRecover();
  }

  changeRangeEffect({ data }: LogicalEvent<'changeRangeEffect'>): void {
    this._lassoDecoration?.changeRangeEffect(data.direction);
  }
}

export default TimeLassoBehaviorHandler;
