/*
 * Puts up to two draggable handles on the edges of a chart's category axes and reports each
 * finished drag as an AxisSplitChanged event. init() asks the zone provider where the axes are and
 * stores zone, direction and limit in the handles, from which a later press reads them. During a
 * drag a frame and a mask are attached, and handle and frame move together. The chart is not
 * resized here; that is left to the listeners. Two flags, one for having axes and one for being
 * active, decide together whether the layer shows.
 */
import jQuery from '../../../../ui/dom/jQuery.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import EventDispatcher from '../../common/EventDispatcher.ts';
import Event from '../../common/events/Event.ts';
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import VizUtils from '../../common/utils/VizUtils.ts';
import type { Zone } from './PropertyZone.ts';

type Wrapped = JQuery<HTMLElement>;

/** A handle on an axis, which moves along one direction as far as its limit. */
interface Handle {
  element$: Wrapped;
  zone?: Zone;
  isVertical: boolean;
  limit: number;
}

const { CHART_PREFIX } = CSSConst;
const THICKNESS = 6;
const VERTICAL = ['yAxis', 'yAxis2'];

const part = (name: string) => createPart(`${CHART_PREFIX}axissplitter-${name}`);

/** Handles with which the user gives the category axes of a chart more room, or less. */
export class AxisSplitter extends EventDispatcher<Event<{ axis: string; offset: number }>> {
  static readonly AxisSplitChanged = 'AxisSplitChanged';

  static {
    className(this, 'kaw.viz.controls.chart.views.AxisSplitter');
  }

  private readonly _container$: Wrapped;
  private readonly _zoneProvider: () => readonly Zone[];
  private readonly _layer$ = part('layer').css('visibility', 'hidden');
  private readonly _frame$ = part('resizehelper').css('position', 'absolute');
  private readonly _mask$ = part('resizehelper-mask');
  private readonly _handles: Handle[];
  private _isActive = true;
  private _hasAxes = false;

  constructor(
    container: HTMLElement,
    _properties: () => unknown,
    zoneProvider: () => readonly Zone[],
  ) {
    super();
    this._container$ = jQuery(container);
    this._zoneProvider = zoneProvider;
    this._handles = [this._createAxis(), this._createAxis()];
    this._layer$.appendTo(this._container$);
  }

  destroy(): void {
    this.removeAllEventListeners();
    // During a drag the mask hangs on the body and the frame on the container, so removing the
    // layer would not take them along.
    this._mask$.remove();
    this._frame$.remove();
    this._layer$.remove();
  }

  /** Lays the handles onto the chart as it is drawn now. */
  init(chartType: string): void {
    const axes = VizUtils.getCategoryAxis(chartType);
    if (!axes?.length) {
      this.reset();
      return;
    }
    const zones = this._getAxis(axes);
    if (zones.length > 0) {
      for (const [index, handle] of this._handles.entries()) {
        // A handle must inherit here: with 'visible' it would show through a hidden layer.
        handle.element$.css('visibility', zones[index] ? 'inherit' : 'hidden');
        if (zones[index]) {
          place(handle, zones[index]);
        }
      }
    }
    this._hasAxes = true;
    this._updateVisibility();
  }

  reset(): void {
    this._hasAxes = false;
    this._updateVisibility();
  }

  /** The handles answer again, after a lasso. */
  active(): void {
    this._isActive = true;
    this._updateVisibility();
  }

  deactive(): void {
    this._isActive = false;
    this._updateVisibility();
  }

  _getAxis(axes: readonly string[]): Zone[] {
    // place() takes the first area apart, so a zone without one must not get through.
    return this._zoneProvider().filter(({ name, bound }) => axes.includes(name) && bound[0]);
  }

  _createAxis(): Handle {
    const element$ = part('axis').css('position', 'absolute').appendTo(this._layer$);
    const handle: Handle = { element$, isVertical: false, limit: 0 };
    element$.on('mousedown', (event) => this._drag(handle, event));
    return handle;
  }

  _axisMoved(axis: string, offset: number): void {
    this._dispatchEvent(new Event(AxisSplitter.AxisSplitChanged, this, { axis, offset }));
  }

  private _updateVisibility(): void {
    // Both flags are needed: active() after a lasso must not bring back handles that reset() has
    // hidden because the chart has no such axes.
    this._layer$.css('visibility', this._isActive && this._hasAxes ? 'visible' : 'hidden');
  }

  private _drag(handle: Handle, press: JQuery.MouseDownEvent): void {
    const { element$, isVertical, zone } = handle;
    if (!zone || !this._isActive) {
      return;
    }
    press.preventDefault();
    const at = (event: { clientX?: number; clientY?: number }) =>
      (isVertical ? event.clientX : event.clientY) ?? 0;
    const [start, , end] = zone.bound[0];
    const cursor = element$.css('cursor');
    const from = at(press);
    let last = from;

    this._frame$
      .css({ left: start[0], top: start[1], width: end[0] - start[0], height: end[1] - start[1] })
      .css('cursor', cursor)
      .appendTo(this._container$);
    // The mask takes the pointer events of the drag, also those outside the chart. Leaving it ends
    // the drag just like releasing the button.
    this._mask$
      .css('cursor', cursor)
      .appendTo(document.body)
      .on('mousemove', (event) => {
        // Adds the step really made, not the one wanted. If the pointer goes 20 up and the handle
        // stops after 5, last moves by 5, and the handle stays put until the pointer is back at
        // that point.
        last += this._move(handle, at(event) - last);
        event.stopPropagation();
      })
      .on('mouseup mouseleave', (event) => {
        // The mask is used again for the next drag, so its listeners must go, or those of this
        // drag would answer then too.
        this._mask$.off().detach();
        this._frame$.detach();
        // Positive means a thicker axis in both directions: to the right for an upright axis,
        // upwards for a flat one. Pressed at y 300 and released at y 280, a flat axis reports 20.
        this._axisMoved(zone.name, isVertical ? at(event) - from : from - at(event));
      });
  }

  /** Answers how far the handle has gone. */
  private _move({ element$, isVertical, limit }: Handle, wanted: number): number {
    // jQuery leaves margins out of position(), so these are the left and top that place() has set,
    // without the shift by half the thickness.
    const { left, top } = element$.position();
    // An upright axis can shrink to its left side or grow to the end of the container; a flat one
    // can grow to the top or shrink to its lower side.
    const [least, most] = isVertical
      ? [limit - left, (this._container$.width() ?? 0) - left - THICKNESS]
      : [-top, limit - top];
    const step = Math.min(Math.max(wanted, least), most);
    const grow = (name: string, by: number) =>
      this._frame$.css(name, Number.parseFloat(this._frame$.css(name)) + by);

    if (isVertical) {
      element$.css('left', left + step);
      grow('width', step);
    } else {
      element$.css('top', top + step);
      // The lower side of the frame has to stay where it is, so the height loses what the top
      // gains.
      grow('top', step);
      grow('height', -step);
    }
    return step;
  }
}
export default AxisSplitter;

/** On the top edge of the axis, or on the right one of an upright axis. */
function place(handle: Handle, zone: Zone): void {
  const [start, right, end] = zone.bound[0];
  const isVertical = VERTICAL.includes(zone.name);

  // Changes the handle in place, because its mousedown listener holds on to this very object.
  Object.assign(handle, { zone, isVertical, limit: isVertical ? start[0] : end[1] });
  handle.element$.css(
    isVertical
      ? {
          left: right[0],
          top: start[1],
          width: THICKNESS,
          height: end[1] - start[1],
          margin: `0 0 0 ${-THICKNESS / 2}px`,
          cursor: 'e-resize',
        }
      : {
          left: start[0],
          top: right[1],
          width: right[0] - start[0],
          height: THICKNESS,
          margin: `${-THICKNESS / 2}px 0 0 0`,
          cursor: 'n-resize',
        },
  );
}
