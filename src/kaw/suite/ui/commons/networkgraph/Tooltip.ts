import '../library.ts';
import { Popover } from '../../../../m/Popover.ts';
import { ResponsivePopover } from '../../../../m/ResponsivePopover.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import { Element } from '../../../../ui/core/Element.ts';
import Device from '../../../../ui/Device.ts';
import type { Graph } from './Graph.ts';
import type { GraphElement } from './graph/places.ts';
import { Line } from './Line.ts';
import type { Point } from './layout/Geometry.ts';
import { Node } from './Node.ts';
import nodeFacts from './node/nodeFacts.ts';
import detailContent from './tooltip/detailContent.ts';

interface DetailSettings {
  item: GraphElement;
  /** Where a line was pressed, in the coordinates of the graph. */
  point?: Point;
  /** By default, the item is found by itself. */
  opener?: globalThis.Element | null;
}

/** A press that is nearer to the last one opens the tooltip at the same place. */
const SAME_PLACE = 10;
/** From the upper edge of the tooltip to its arrow, wherever there is room for that. */
const ARROW_TOP = 15;

/** Shows what is known about a node, a line or a group. Its controls are made when it first opens. */
export class Tooltip extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.Tooltip', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        aggregations: {
          _details: { type: 'kaw.m.ResponsivePopover', multiple: false, visibility: 'hidden' },
          /** For nodes of which only the title is known. */
          _title: { type: 'kaw.m.Popover', multiple: false, visibility: 'hidden' },
        },
        events: { afterOpen: {}, afterClose: {} },
      },
    });
  }

  /** What was shown last. */
  declare _oElement: GraphElement | undefined;
  /** The place on a line to which the tooltip points. */
  declare _tooltipRect: SVGRectElement | undefined;

  constructor(...args: Arguments<Tooltip>) {
    super(...args);
  }

  override exit(): void {
    this._tooltipRect?.remove();
  }

  /** By default, the tooltip opens by the item itself. */
  openDetail({ item, point, opener }: DetailSettings): void {
    const anchor = opener ?? this._getOpener(item, point);
    this._oElement = item;
    if (item instanceof Node && !nodeFacts.hasDetailData(item)) {
      this._getTitlePopover()
        .setTitle(item._getLabel())
        .openBy(anchor as HTMLElement);
    } else {
      this._open(detailContent.of(item), anchor);
    }
  }

  openLinks(node: Node, opener: globalThis.Element | null): void {
    this._oElement = node;
    this._open(detailContent.links(node), opener ?? node.getDomRef());
  }

  /** Where popups for the element open. Only of a line it counts where it was pressed. */
  _getOpener(item: GraphElement, point?: Point): globalThis.Element | null {
    if (!(item instanceof Line && point)) {
      return item.getDomRef();
    }
    const rect = this._tooltipRect;
    const isNear = (name: 'x' | 'y') =>
      Math.abs(Number.parseInt(rect?.getAttribute(name) ?? '', 10) - point[name]) < SAME_PLACE;
    if (!rect?.isConnected || this._oElement !== item || !isNear('x') || !isNear('y')) {
      rect?.remove();
      this._tooltipRect = item._createElement('rect', { ...point, width: 0.01, height: 0.01 });
      this._getGraph()?.getDomRef('networkGraphSvg')?.append(this._tooltipRect);
    }
    return this._tooltipRect!;
  }

  _getGraph(): Graph | null {
    return this.getParent() as Graph | null;
  }

  _open(content: Control[], opener: globalThis.Element | null): void {
    const popover = this._getDetails();
    popover.destroyContent();
    popover.removeAllAriaLabelledBy();
    for (const control of content) {
      popover.addContent(control);
    }
    if (opener && content[0]) {
      popover.addAriaLabelledBy(content[0]).openBy(opener as HTMLElement);
    }
  }

  _getPopovers(): Control[] {
    return [this.getAggregation('_details'), this.getAggregation('_title')].filter(
      (each) => !!each,
    );
  }

  _getDetails(): ResponsivePopover {
    let popover = this.getAggregation('_details');
    if (!popover) {
      const isRtl = this._getGraph()?._bIsRtl;
      popover = new ResponsivePopover(this.getId('tooltip'), {
        showHeader: Device.system.phone,
        placement: isRtl ? 'PreferredLeftOrFlip' : 'PreferredRightOrFlip',
        contentWidth: '350px',
        afterOpen: () => this.fireAfterOpen(),
        afterClose: () => this._onClosed(),
      }).addStyleClass('kawSuiteUiCommonsNetworkTooltip');
      raiseArrow(popover);
      this.setAggregation('_details', popover, true);
    }
    return popover;
  }

  _getTitlePopover(): Popover {
    let popover = this.getAggregation('_title');
    if (!popover) {
      popover = new Popover(this.getId('title'), {
        contentMinWidth: '350px',
        afterClose: () => this._onClosed(),
      });
      this.setAggregation('_title', popover, true);
    }
    return popover;
  }

  /** The user goes on where he was, unless he has gone on elsewhere in the page. */
  _onClosed(): void {
    const graph = this._getGraph();
    const { activeElement, body } = document;
    const places = [
      graph?.getFocusDomRef(),
      ...this._getPopovers().map((each) => each.getDomRef()),
    ];
    const isHere = activeElement === body || places.some((each) => each?.contains(activeElement));
    if (isHere && graph?.getFocus() && !graph._bIsBeingDestroyed) {
      graph.setFocus(graph.getFocus(), true);
    }
    this.fireAfterClose();
  }
}
export default Tooltip;

/** Moves the tooltip down until its arrow is near the upper edge, as long as it stays in the window. */
function raiseArrow({ _oControl: popover }: ResponsivePopover): void {
  if (popover instanceof Popover) {
    popover._afterAdjustPositionAndArrowHook = () => {
      const root = popover.getDomRef();
      const arrow = popover.getDomRef('arrow');
      const top = Number.parseFloat(root?.style.top ?? '');
      const down = Number.parseFloat(arrow?.style.top ?? '') - ARROW_TOP;
      if (root && arrow && top + down + root.offsetHeight < window.innerHeight) {
        arrow.style.top = `${ARROW_TOP}px`;
        root.style.top = `${top + down}px`;
      }
    };
  }
}
