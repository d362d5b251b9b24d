/*
 * Draws a titled tile around one content control and limits its title text so that the quantity
 * beside it fits. init makes the label for missing content, and then either the hover icon on
 * desktop or a handler for orientation changes elsewhere. After each rendering the title is
 * measured afresh, and on desktop a resize handler watches the new title element until the next
 * rendering or exit. Also on desktop, focus that enters opens the tab stops inside the tile, and
 * focus that leaves closes them.
 */
import { Label } from '../../../m/Label.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { Icon } from '../../../ui/core/Icon.ts';
import IconPool from '../../../ui/core/IconPool.ts';
import ResizeHandler from '../../../ui/core/ResizeHandler.ts';
import Device from '../../../ui/Device.ts';
import Geometry from '../../../ui/dom/Geometry.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import FacetOverviewRenderer from './FacetOverviewRenderer.ts';
import type { FacetOverviewHeight } from './library.ts';
import tabStops from './things/tabStops.ts';
import './library.ts';
import withTexts from './util/withTexts.ts';

/**
 * The height type None has no entry here, so getHeight falls back to the height property for it.
 * With any type listed, that property is ignored: M gives 10rem whatever the height says.
 */
const HEIGHTS: Partial<Record<FacetOverviewHeight, string>> = {
  XS: '4rem',
  S: '6rem',
  M: '10rem',
  L: '14rem',
  XL: '21rem',
  XXL: '32rem',
  Auto: 'auto',
};

/** Between the title and the quantity, in pixels. */
const TITLE_DISTANCE = 15;

/**
 * A tile that shows one side of a business object. With a mouse and keys at hand it is one stop of the Tab
 * key, and what it holds can be reached while the focus is inside.
 */
export class FacetOverview extends Control {
  static {
    const hidden = { multiple: false, visibility: 'hidden' } as const;
    declareClass(this, 'kaw.suite.ui.commons.FacetOverview', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          title: { type: 'string', defaultValue: '' },
          /** Shown behind the title, unless it is negative. */
          quantity: { type: 'int', defaultValue: -1 },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
          /** Counts for the height type None. */
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
          heightType: { type: 'kaw.suite.ui.commons.FacetOverviewHeight', defaultValue: 'None' },
        },
        defaultAggregation: 'content',
        aggregations: {
          content: { type: 'kaw.ui.core.Control', multiple: false },
          _hoverIcon: { type: 'kaw.ui.core.Icon', ...hidden },
          _noData: { type: 'kaw.m.Label', ...hidden },
        },
        events: { press: {} },
      },
      renderer: FacetOverviewRenderer,
    });
  }

  /**
   * The title width that the current limit was worked out for; undefined forces the next call to
   * work it out again.
   */
  declare _titleWidth: number | undefined;
  declare _resizeId: string | undefined;

  constructor(...args: Arguments<FacetOverview>) {
    super(...args);
  }

  override init(): void {
    const noData = withTexts(new Label(this.getId('no-content')), {
      text: 'FACETOVERVIEW_NO_ITEMS_TEXT',
    });
    this.setAggregation('_noData', noData, true);
    if (Device.system.desktop) {
      const id = this.getId('hover-icon-img');
      const icon = IconPool.createControlByURI<Icon>({ id, src: 'kaw-icon://slim-arrow-right' });
      this.setAggregation('_hoverIcon', icon, true);
    } else {
      // Without the resize handler of the desktop, turning the device is what triggers a new
      // measurement between renderings.
      Device.orientation.attachHandler(this._updateTitleMaxWidth, this);
    }
  }

  override exit(): void {
    Device.orientation.detachHandler(this._updateTitleMaxWidth, this);
    ResizeHandler.deregister(this._resizeId);
  }

  getHeight(): string {
    return HEIGHTS[this.getHeightType()] ?? this.getProperty('height');
  }

  override onAfterRendering(): void {
    // The handler belongs to the title element of the former rendering, so it is removed before
    // the new element gets its own.
    ResizeHandler.deregister(this._resizeId);
    this._resizeId = undefined;
    this._updateTitleMaxWidth();
    if (Device.system.desktop) {
      const title = this.getDomRef('title')!;
      this._resizeId = ResizeHandler.register(title, () => this._handleTitleResize());
      // Fresh markup has its tab stops as rendered, so they are closed here as if the focus had
      // just left. When the focus is already inside, they are left alone, or the user would lose
      // the stops while moving among them.
      if (!this.getDomRef()?.contains(document.activeElement)) {
        this.onkawfocusleave();
      }
    }
  }

  /** A long title is cut, and the quantity stays. */
  _handleTitleResize(): void {
    const [title, text, quantity] = ['title', 'title-text', 'qty'].map((id) => this.getDomRef(id));
    const width = title ? Geometry.boxOf(title).width : 0;
    // A width of zero leaves the text and the remembered width untouched, so a later call can
    // still measure. An unchanged width is skipped.
    if (text && width && width !== this._titleWidth) {
      const taken = quantity ? Geometry.boxOf(quantity).width : 0;
      // A title 300 pixels wide with a quantity of 40 leaves 300 - 40 - 15 = 245 pixels for the
      // text. Without a quantity it would be 285.
      text.style.maxWidth = `${width - taken - TITLE_DISTANCE}px`;
      this._titleWidth = width;
    }
  }

  _updateTitleMaxWidth(): void {
    // A new rendering may bring another quantity or a new text element at the same width, so the
    // remembered width is dropped to get past the check for changes.
    this._titleWidth = undefined;
    this._handleTitleResize();
  }

  // focus and presses

  override onfocusin(): void {
    if (Device.system.desktop) {
      tabStops.open(this.getDomRef());
    }
  }

  override onkawfocusleave(): void {
    if (Device.system.desktop) {
      tabStops.close(this.getDomRef());
    }
  }

  override ontap(event: ControlEvent): void {
    if (!event.isMarked()) {
      this.firePress();
    }
  }

  override onkawselect(event: ControlEvent): void {
    // Keys pressed in the content arrive here too, but they belong to the control that has the
    // focus. Just the tile's own element counts as a press.
    if (event.target === this.getDomRef()) {
      event.preventDefault();
      this.firePress();
    }
  }
}
export default FacetOverview;
