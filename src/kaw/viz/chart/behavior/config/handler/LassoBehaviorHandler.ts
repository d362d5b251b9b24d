/*
 * Turns a drag over the chart into a selection of the data points that it covers. A start point in
 * the service's status marks a running gesture: the start step sets it once settings and bounds
 * permit, the move step draws only while it is set, and the end step resets it. The three ways to
 * end differ only in the coverage function that they hand to one shared ending. The decoration
 * that draws the shape has to exist first, so a lasso cannot start before initialization or after
 * unloading.
 */
import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { Point } from '../../../components/contracts.ts';
import BoundingBoxUtils from '../../../components/util/BoundingBoxUtils.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import LassoDecoration from '../LassoDecoration.ts';
import Coverage, { type Lasso } from '../lasso/Coverage.ts';
import selectCovered from '../lasso/selectCovered.ts';
import SelectionUtil from '../SelectionUtil.ts';

declare module '../../../../framework/interaction/events.ts' {
  interface InteractionStatuses {
    /** In client coordinates; set while a gesture runs. */
    lassoStartPoint: Point | null;
    /**
     * Set just before the covered points are selected. Unlike the start point it outlives the
     * gesture, and goes when the chart is unloaded.
     */
    lassoEndPoint: Point;
  }
}

/**
 * The one step in which the kinds of end differ: from the lasso's box and start point to the list
 * that Coverage.complete receives.
 */
type Cover = (lasso: Lasso, service: InteractionService) => string[];

/** Selects the data points over which the user drags a rectangle or a band. */
export class LassoBehaviorHandler {
  protected _lassoDecoration: LassoDecoration | undefined;

  initialized(_event: LogicalEvent, service: InteractionService): void {
    // A repeated initialization keeps the decoration; a new one is made only after unloadClear has
    // dropped the old.
    this._lassoDecoration ??= new LassoDecoration(service);
  }

  unloadClear(_event: LogicalEvent, service: InteractionService): void {
    // A gesture that is still running has to be let go while the decoration is there, since _letGo
    // ends it through that field.
    if (service.getStatus('lassoStartPoint')) {
      this._letGo(service);
    }
    this._lassoDecoration = undefined;
    // _letGo spares a range that stands for times; unloading ends that one too.
    SelectionUtil.endRange(service);
    service.removeStatus('lassoEndPoint');
  }

  /** A rectangle may begin anywhere in the chart, a band only in the plot. */
  lassoStart({ data: { point } }: LogicalEvent<'lassostart'>, service: InteractionService): void {
    if (!this._lassoDecoration || !isAllowed(service)) {
      return;
    }
    const mode = service.getProperties().get('interaction.selectability.plotLassoMode');
    const bound = service.getBBox(
      service.BoxType[mode === 'range' ? 'PLOT_BOUND_NODE' : 'ROOT_NODE'],
    );
    // Nothing has been changed up to here, so a start outside the bounds needs no cleanup, and
    // later moves find no start point.
    if (!bound || !BoundingBoxUtils.contains(bound, point)) {
      return;
    }

    service.setStatus('lassoStartPoint', point);
    // a mouse that meets a tooltip has left the chart, which would end the gesture
    service.getTooltipContainer().style.pointerEvents = 'none';
    this._lassoDecoration.start(point, mode);
    service
      .fireEvent('hideDetail', { mode: 'infoMode', action: 'interrupt' })
      .fireEvent('hideDetail', { mode: 'actionMode', action: 'interrupt' })
      .fireEvent('cleanLegendHoverEffect')
      .fireEvent('cleanAxisHoverEffect')
      .fireExternalEvent('lassoStart');
  }

  lassoMove({ data }: LogicalEvent<'lassomove'>, service: InteractionService): void {
    // Other moves keep the browser's default action, because it is prevented only while a
    // permitted lasso runs.
    if (this._validLasso(service)) {
      data.originalEvent?.preventDefault();
      this._lassoDecoration?.moveTo(data.point);
    }
  }

  lassoEnd(event: LogicalEvent<'lassoend'>, service: InteractionService): void {
    this._end(event, service, Coverage.ofPoints);
  }

  lassoEndForArea(event: LogicalEvent<'lassoend'>, service: InteractionService): void {
    this._end(event, service, Coverage.ofAreas);
  }

  lassoEndForComboEx(event: LogicalEvent<'lassoend'>, service: InteractionService): void {
    this._end(event, service, Coverage.ofMixedSeries);
  }

  protected _validLasso(service: InteractionService): boolean {
    return Boolean(service.getStatus('lassoStartPoint')) && isAllowed(service);
  }

  /** The settings may have forbidden lassos since this one began; it vanishes all the same. */
  private _end(event: LogicalEvent<'lassoend'>, service: InteractionService, cover: Cover): void {
    // Start and box must be read before _letGo, which sets the start to null and ends the
    // decoration that the box is measured from.
    const start = service.getStatus('lassoStartPoint');
    const box = start && this._lassoDecoration?.getBoundingClientRect();

    if (start) {
      this._letGo(service);
    }
    if (start && box && isAllowed(service)) {
      service.setStatus('lassoEndPoint', event.data.point);
      selectCovered(
        Coverage.complete(cover({ box, start }, service), service),
        event.data,
        service,
      );
      service.fireExternalEvent('lassoEnd');
    }
    // Runs for each end event, even if no lasso was under way or it was not allowed to select.
    SelectionUtil.processTimeCursor(event, service);
  }

  /** A band that stands for no times could not follow the plot, so it vanishes as a rectangle does. */
  private _letGo(service: InteractionService): void {
    this._lassoDecoration?.end();
    service.setStatus('lassoStartPoint', null);
    service.getTooltipContainer().style.pointerEvents = '';
    if (!service.getStatus('rangeDomain')) {
      SelectionUtil.endRange(service);
    }
  }
}

/**
 * A lasso can cover several points, so its own setting is not enough: the selection mode must be
 * neither NONE nor SINGLE. Start, move and end each ask again, so a changed setting takes effect
 * in the middle of a gesture.
 */
function isAllowed(service: InteractionService): boolean {
  const mode = BehaviorUtil.selectionMode(service);

  return (
    Boolean(service.getProperties().get('interaction.selectability.plotLassoSelection')) &&
    mode !== 'NONE' &&
    mode !== 'SINGLE'
  );
}

export default LassoBehaviorHandler;
