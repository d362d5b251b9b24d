import Localization from '../../../base/i18n/Localization.ts';
import { Button } from '../../../m/Button.ts';
import animation from '../../../m/shared/animation.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import './library.ts';
import ThingCollectionRenderer from './ThingCollectionRenderer.ts';
import withTexts from './util/withTexts.ts';

/** To the next item, or to the previous one. */
type Direction = 1 | -1;

const PANELS = 3;

/**
 * Shows one of its items at a time; the others slide in from the sides. Three panels take turns: one in
 * the centre, and one at each side, where items arrive from and leave to.
 */
export class ThingCollection extends Control {
  static {
    const size = { type: 'kaw.ui.core.CSSSize', defaultValue: '' };
    declareClass(this, 'kaw.suite.ui.commons.ThingCollection', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: { width: size, height: size, minWidth: size, minHeight: size },
        defaultAggregation: 'content',
        aggregations: {
          content: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'content' },
          _removeButton: { type: 'kaw.m.Button', multiple: false, visibility: 'hidden' },
        },
        events: {
          /** The user has taken an item out. It belongs to the application now. */
          remove: { parameters: { item: { type: 'kaw.ui.core.Control' } } },
        },
      },
      renderer: ThingCollectionRenderer,
    });
  }

  /** The index of the item in the centre. */
  declare _iCenter: number;
  declare _iCenterPanel: number;
  /** What each panel shows. */
  declare _panels: (Control | undefined)[];
  declare _isScrollingDisabled: boolean;
  /** What leaves was removed, and fades on its way. */
  declare _isRemoving: boolean;
  declare _cancelShift: (() => void) | undefined;

  constructor(...args: Arguments<ThingCollection>) {
    super(...args);
  }

  override init(): void {
    this._iCenter = 0;
    this._iCenterPanel = 1;
    this._panels = [];
    this._isScrollingDisabled = false;
    this._isRemoving = false;
    const button = withTexts(
      new Button(this.getId('remove-button'), {
        icon: 'kaw-icon://decline',
        type: 'Transparent',
        press: () => this._removeCenterContent(),
      }),
      { tooltip: 'THINGCOLLECTION_BUTTON_REMOVE_TOOLTIP' },
    );
    this.setAggregation('_removeButton', button.addStyleClass('kawUiUx3OverlayCloseButton'), true);
  }

  override exit(): void {
    this._cancelShift?.();
  }

  shiftPrev(): void {
    if (!this._isShiftPrevForbidden()) {
      this._shift(-1);
    }
  }

  shiftNext(): void {
    if (!this._isShiftNextForbidden()) {
      this._shift(1);
    }
  }

  _isShiftPrevForbidden(): boolean {
    return this._isScrollingDisabled || this._iCenter <= 0;
  }

  _isShiftNextForbidden(): boolean {
    return this._isScrollingDisabled || this._iCenter >= this.getContent().length - 1;
  }

  /** The neighbour takes its place: the next item, or after the last one the previous. */
  _removeCenterContent(): void {
    const item = this.getContent()[this._iCenter];
    if (!item || this._isScrollingDisabled) {
      return;
    }
    this.removeAggregation('content', item, true);
    const binding = this.getBindingInfo('content');
    if (binding) {
      binding.isShifted = true;
    }
    const count = this.getContent().length;
    this._isRemoving = true;
    if (this._iCenter >= count) {
      this._iCenter = count;
      this.shiftPrev();
    } else {
      this._iCenter -= 1;
      this.shiftNext();
    }
    this.fireRemove({ item });
  }

  /** What the user looks at, and may remove, stays in the centre when others come or go. */
  override _holdsUserState(aggregationName: string): boolean {
    return aggregationName === 'content';
  }

  // rendering

  override onBeforeRendering(): void {
    const items = this.getContent();
    const place = items.indexOf(this._panels[this._iCenterPanel]!);
    this._iCenter = place < 0 ? Math.max(0, Math.min(this._iCenter, items.length - 1)) : place;
    if (!this._isScrollingDisabled) {
      this._panels = [];
    }
    // the application may have destroyed what it got back, or shows it elsewhere
    this._panels = this._panels.map((item) => (item && this._isFree(item) ? item : undefined));
    this._panels[this._iCenterPanel] = items[this._iCenter];
    this.getAggregation('_removeButton')?.setVisible(
      items.length > 1 && !this._isScrollingDisabled,
    );
  }

  override onAfterRendering(): void {
    if (this._isScrollingDisabled && !this._cancelShift) {
      const panel = this.getDomRef('container')!.children[this._iCenterPanel];
      this._cancelShift = animation.whenEnded(panel, () => this._endShift());
    }
  }

  private _isFree(item: Control): boolean {
    return !item.isDestroyed() && [null, this].includes(item.getParent() as this | null);
  }

  /** The role of each panel follows from the one in the centre. */
  _getRole(panel: number): 'Prev' | 'Center' | 'Next' {
    const distance = (panel - this._iCenterPanel + PANELS) % PANELS;
    return distance === 0 ? 'Center' : distance === 1 ? 'Next' : 'Prev';
  }

  private _shift(direction: Direction): void {
    this._isScrollingDisabled = true;
    this._cancelShift = undefined;
    this._iCenter += direction;
    this._iCenterPanel = (this._iCenterPanel + direction + PANELS) % PANELS;
    this._panels[this._iCenterPanel] = this.getContent()[this._iCenter];
    this.invalidate();
  }

  private _endShift(): void {
    this._isScrollingDisabled = false;
    this._isRemoving = false;
    this.getDomRef('container')?.focus();
    this.invalidate();
  }

  // input

  override ontap(event: ControlEvent): void {
    if (event.target === this.getDomRef('nav-prev')) {
      this.shiftPrev();
    } else if (event.target === this.getDomRef('nav-next')) {
      this.shiftNext();
    }
  }

  override onswipeleft(): void {
    this._shiftTowards('right');
  }

  override onswiperight(): void {
    this._shiftTowards('left');
  }

  override onkeydown(event: ControlEvent): void {
    const side = { ArrowLeft: 'left', ArrowRight: 'right' }[event.key ?? ''];
    if (side && event.target === this.getDomRef('container')) {
      event.preventDefault();
      this._shiftTowards(side);
    }
  }

  private _shiftTowards(side: string): void {
    if ((side === 'right') !== Localization.getRTL()) {
      this.shiftNext();
    } else {
      this.shiftPrev();
    }
  }
}
export default ThingCollection;
