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
  helper: JQuery<HTMLElement> | null;
  cssPosition: string;
  position: JQuery.Coordinates;
  _super(...given: unknown[]): unknown;
}

interface Droppable {
  element: JQuery<HTMLElement>;
  proportions(size?: Size): Size;
  _super(): void;
}

type Extend = (name: string, base: unknown, members: object) => void;
type Widgets = Record<'draggable' | 'droppable', unknown>;

// On a page with CSS `zoom` the mouse counts other pixels than styles do. The library takes them for the
// same: what is dragged would leave the pointer, and places for it would end too early or too late.
const extend = jQuery.widget as unknown as Extend;
const { draggable, droppable } = jQuery.ui as unknown as Widgets;

extend('ui.draggable', draggable, {
  _mouseDrag(this: Draggable, ...given: unknown[]) {
    const result = this._super(...given);
    const zoom = PageGeometry.zoom();
    if (zoom !== 1 && this.helper && this.cssPosition !== 'relative') {
      const { left, top } = this.position;
      this.helper.css({ left: left / zoom, top: top / zoom });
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
