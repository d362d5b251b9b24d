/**
 * The wrapped elements of the document, which can here also be dragged, dropped, sorted, selected and
 * resized: the one place that knows which library provides that. It loads with its first user only.
 */
/// <reference types="jqueryui" />

import type { Size } from './Geometry.ts';
import jQuery from './jQuery.ts';
import PageGeometry from './PageGeometry.ts';
import 'jquery-ui/ui/version';
import 'jquery-ui/ui/widget';
import 'jquery-ui/ui/data';
import 'jquery-ui/ui/plugin';
import 'jquery-ui/ui/scroll-parent';
import 'jquery-ui/ui/disable-selection';
import 'jquery-ui/ui/widgets/mouse';
import 'jquery-ui/ui/widgets/draggable';
import 'jquery-ui/ui/widgets/droppable';
import 'jquery-ui/ui/widgets/resizable';
import 'jquery-ui/ui/widgets/selectable';
import 'jquery-ui/ui/widgets/sortable';

interface Draggable {
  cssPosition: string;
  position: JQuery.Coordinates;
  containment: number[] | null;
  relativeContainer: JQuery | null;
  _super(...given: unknown[]): unknown;
}

interface Resizable {
  originalMousePosition: JQuery.Coordinates;
  _super(event: JQuery.Event): unknown;
}

interface Selectable {
  helper: JQuery;
  _super(event: JQuery.Event): unknown;
}

interface Droppable {
  element: JQuery<HTMLElement>;
  proportions(size?: Size): Size;
  _super(): void;
}

type Extend = (name: string, base: unknown, members: object) => void;
type Widgets = Record<'draggable' | 'droppable' | 'resizable' | 'selectable', unknown>;

// On a page with CSS `zoom` the mouse counts other pixels than styles do. The library takes them for the
// same: what is dragged would leave the pointer, and places for it would end too early or too late.
const extend = jQuery.widget as unknown as Extend;
const { draggable, droppable, resizable, selectable } = jQuery.ui as unknown as Widgets;

extend('ui.draggable', draggable, {
  /** In the pixels of styles, as listeners get it. */
  _generatePosition(this: Draggable, ...given: unknown[]) {
    const place = this._super(...given) as JQuery.Coordinates;
    return scale(place, 1 / zoomOf(this));
  },
  _convertPositionTo(this: Draggable, to: string, place = scale(this.position, zoomOf(this))) {
    return this._super(to, place);
  },
  /** Relative to a container, the limits are made of sizes in styles, and are compared with the mouse. */
  _setContainment(this: Draggable) {
    this._super();
    if (this.relativeContainer) {
      const zoom = PageGeometry.zoom();
      this.containment = this.containment!.map((limit) => limit * zoom);
    }
  },
});

extend('ui.resizable', resizable, {
  _mouseDrag(this: Resizable, event: JQuery.MouseMoveEvent) {
    const zoom = PageGeometry.zoom();
    const start = this.originalMousePosition;
    this.originalMousePosition = {
      left: event.pageX - (event.pageX - start.left) / zoom,
      top: event.pageY - (event.pageY - start.top) / zoom,
    };
    const result = this._super(event);
    this.originalMousePosition = start;
    return result;
  },
});

extend('ui.selectable', selectable, {
  _mouseDrag(this: Selectable, event: JQuery.Event) {
    const result = this._super(event);
    const { style } = this.helper[0];
    for (const side of ['left', 'top', 'width', 'height'] as const) {
      style[side] = `${Number.parseFloat(style[side]) / PageGeometry.zoom()}px`;
    }
    return result;
  },
});

extend('ui.droppable', droppable, {
  _create(this: Droppable) {
    this._super();
    const { proportions } = this;
    this.proportions = (given) => {
      const zoom = PageGeometry.zoom();
      return given
        ? proportions.call(this, { width: given.width * zoom, height: given.height * zoom })
        : proportions.call(this);
    };
  },
});

export default jQuery;

/** Elements with a relative position only know how far they have moved. */
function zoomOf({ cssPosition }: Draggable): number {
  return cssPosition === 'relative' ? 1 : PageGeometry.zoom();
}

function scale({ left, top }: JQuery.Coordinates, factor: number): JQuery.Coordinates {
  return { left: left * factor, top: top * factor };
}
