/**
 * The wrapped elements of the document, which can here also be dragged, dropped, sorted, selected and
 * resized: the one place that knows which library provides that. It loads with its first user only.
 */
/// <reference types="jqueryui" />

import Geometry, { type Size } from './Geometry.ts';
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

/** What follows the mouse, or its copy. */
interface Dragged {
  cssPosition: string;
  position: JQuery.Coordinates;
  _super(...given: unknown[]): unknown;
}

interface Draggable extends Dragged {
  containment: number[] | null;
  relativeContainer: JQuery | null;
}

interface Resizable {
  originalMousePosition: JQuery.Coordinates;
  _super(event: JQuery.Event): unknown;
}

interface Selectable {
  helper: JQuery;
  opos: [pageX: number, pageY: number];
  selectees: JQuery<HTMLElement>;
  refresh(): void;
  _super(event?: JQuery.Event): unknown;
}

interface Sortable extends Dragged {
  helper: JQuery<HTMLElement>;
  helperProportions: Size;
  items: (Size & { item: JQuery<HTMLElement> })[];
  containers: { element: JQuery<HTMLElement>; containerCache: Size }[];
}

interface Droppable {
  element: JQuery<HTMLElement>;
  proportions(size?: Size): Size;
  _super(): void;
}

type Extend = (name: string, base: unknown, members: object) => void;
type Widgets = Record<'draggable' | 'droppable' | 'resizable' | 'selectable' | 'sortable', unknown>;

// On a page with CSS `zoom` the mouse counts other pixels than styles do. The library takes them for the
// same: what is dragged would leave the pointer, and places for it would end too early or too late.
const extend = jQuery.widget as unknown as Extend;
const { draggable, droppable, resizable, selectable, sortable } = jQuery.ui as unknown as Widgets;

const followPointer = {
  /** In the pixels of styles, as listeners get it. */
  _generatePosition(this: Dragged, ...given: unknown[]) {
    const place = this._super(...given) as JQuery.Coordinates;
    return scale(place, 1 / zoomOf(this));
  },
  _convertPositionTo(this: Dragged, to: string, place = scale(this.position, zoomOf(this))) {
    return this._super(to, place);
  },
};

extend('ui.draggable', draggable, {
  ...followPointer,
  /** What still flies back lands first: its element can't be dragged before, and landing ends a drag. */
  _mouseCapture(this: Dragged, event: JQuery.MouseDownEvent) {
    jQuery('.ui-draggable-dragging').finish();
    return this._super(event);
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

extend('ui.sortable', sortable, {
  ...followPointer,
  _cacheHelperProportions(this: Sortable) {
    this.helperProportions = sizeOf(this.helper[0]);
  },
  refreshPositions(this: Sortable, ...given: unknown[]) {
    const result = this._super(...given);
    for (const row of this.items) {
      Object.assign(row, sizeOf(row.item[0]));
    }
    for (const { element, containerCache } of this.containers) {
      Object.assign(containerCache, sizeOf(element[0]));
    }
    return result;
  },
});

extend('ui.selectable', selectable, {
  _create(this: Selectable) {
    this._super();
    // the library leaves the look of the frame to a style sheet of its own
    this.helper.css({ position: 'absolute', zIndex: 100, border: '1px dotted' });
    const { refresh } = this;
    this.refresh = () => {
      refresh.call(this);
      for (const element of this.selectees) {
        const place = jQuery.data(element, 'selectable-item') as JQuery.Coordinates;
        const { width, height } = sizeOf(element);
        Object.assign(place, { right: place.left + width, bottom: place.top + height });
      }
    };
    this.refresh();
  },
  _mouseDrag(this: Selectable, event: JQuery.MouseMoveEvent) {
    const result = this._super(event);
    const [pageX, pageY] = this.opos;
    const from = PageGeometry.placeOfPointer({ pageX, pageY });
    const to = PageGeometry.placeOfPointer(event);
    this.helper.css({
      left: Math.min(from.x, to.x),
      top: Math.min(from.y, to.y),
      width: Math.abs(to.x - from.x),
      height: Math.abs(to.y - from.y),
    });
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
function zoomOf({ cssPosition }: Dragged): number {
  return cssPosition === 'relative' ? 1 : PageGeometry.zoom();
}

function scale({ left, top }: JQuery.Coordinates, factor: number): JQuery.Coordinates {
  return { left: left * factor, top: top * factor };
}

/** As the mouse counts it. */
function sizeOf(element: HTMLElement): Size {
  const { width, height } = Geometry.boxOf(element);
  return { width, height };
}
