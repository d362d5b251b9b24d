import pointerInUse from '../../../../framework/common/util/pointerInUse.ts';
import UADetector from '../../../../framework/common/util/UADetector.ts';
import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type XYContainer from '../../../components/container/XYContainer.ts';
import type { Point } from '../../../components/contracts.ts';
import type Scrollbar from '../../../components/scrollbar/Scrollbar.ts';
import BoundingBoxUtils from '../../../components/util/BoundingBoxUtils.ts';
import ScrollbarUtil from '../../../components/util/ScrollbarUtil.ts';

declare module '../../../../framework/interaction/events.ts' {
  interface InteractionStatuses {
    /** Where the finger was at the previous step, while it moves the plot. */
    panLastPoint: Point;
    /** The finger draws a lasso. */
    dragAsLasso: boolean;
    /** The chart has used the last step, so the page has not scrolled. */
    needToPreventDefault: boolean;
  }
}

const OFFSET = 'plot.transform.translate';
/** A finger that has rested this many milliseconds before it moves draws a lasso. */
const HOLD_TIME = 500;
/** A step with fewer pixels than this along the plot's direction goes across it. */
const CROSS_THRESHOLD = 2;

/** One finger moves the plot, and leaves the gesture to the page where the plot cannot follow. */
export class PanBehaviorHandler {
  private _pressedAt = Infinity;

  down(): void {
    this._pressedAt = performance.now();
  }

  panStart({ data }: LogicalEvent<'dragstart'>, service: InteractionService): void {
    const bound = pointerInUse.isFinger() && service.getBBox(service.BoxType.PLOT_BOUND_NODE);
    if (!bound || !BoundingBoxUtils.contains(bound, data.point)) {
      return;
    }

    if (performance.now() - this._pressedAt >= HOLD_TIME) {
      service.fireEvent('lassostart', data);
    }
    if (service.getStatus('lassoStartPoint')) {
      service.setStatus('dragAsLasso', true);
    } else if (service.getModule('main')) {
      service.setStatus('panLastPoint', data.point);
    }
  }

  panMove({ data }: LogicalEvent<'dragmove'>, service: InteractionService): void {
    const { point, originalEvent } = data;
    const last = service.getStatus('panLastPoint');
    const container = service.getModule('main');

    if (service.getStatus('dragAsLasso')) {
      service.fireEvent('lassomove', data);
      return;
    }
    if (!last || !container) {
      return;
    }
    const step = { x: point.x - last.x, y: point.y - last.y };
    const status = service.getStatusManager();
    const offset = status.get<Point>(OFFSET);
    const ratio = service.getTransformScaleRatio();
    const isForPage = isLeftToPage(step, container);

    service.setStatus('panLastPoint', point);
    status.set(OFFSET, { x: offset.x + step.x / ratio.x, y: offset.y + step.y / ratio.y });
    if (!isForPage && originalEvent?.cancelable) {
      originalEvent.preventDefault();
    } else if (UADetector.isWindowsSurface() || UADetector.isWindowsPhone()) {
      // there the chart has switched the page's own panning off
      window.scrollBy(-step.x, -step.y);
    }
    ScrollbarUtil.showScrollbar(service);
    service.setStatus('needToPreventDefault', !isForPage);
  }

  panEnd({ data }: LogicalEvent<'dragend'>, service: InteractionService): void {
    if (service.getStatus('dragAsLasso')) {
      service.fireEvent('lassoend', data);
    } else if (service.getStatus('panLastPoint')) {
      service.fireEvent('saveZoom', { scroll: true });
    }
    this._pressedAt = Infinity;
    service.removeStatus('dragAsLasso');
    service.removeStatus('panLastPoint');
    service.removeStatus('needToPreventDefault');
  }
}

/** A plot that scrolls in one direction only also gives up a step that goes across it. */
function isLeftToPage(step: Point, container: XYContainer): boolean {
  const bars = { x: container.getHScrollbar(), y: container.getVScrollbar() };
  const keys = (['x', 'y'] as const).filter((key) => canScroll(bars[key]));
  const [only] = keys;
  const goesAcross =
    keys.length === 1 &&
    Math.abs(step[only]) < CROSS_THRESHOLD &&
    step[only === 'x' ? 'y' : 'x'] !== 0;

  return goesAcross || keys.every((key) => bars[key]?.isThumbOverTrack(-step[key]));
}

function canScroll(bar: Scrollbar | null): boolean {
  return bar !== null && !bar._isFull();
}

export default PanBehaviorHandler;
