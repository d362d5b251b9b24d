/*
 * Shows controls in a row that scrolls natively, between two arrow buttons that init makes once.
 * After each rendering the row gets a scroll handler, and a single resize registration lasts until
 * exit. Both lead to _updateArrows, which measures the row and enables or disables the arrows. A
 * press only changes scrollLeft; the scroll event that follows brings the arrows up to date.
 */
import Localization from '../../base/i18n/Localization.ts';
import { Button } from '../../m/Button.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Control } from '../core/Control.ts';
import followLanguage from '../core/followLanguage.ts';
import ResizeHandler from '../core/ResizeHandler.ts';
import CarouselRenderer from './CarouselRenderer.ts';
import getText from './getText.ts';
import './library.ts';

/** Towards the end of the row, or back. */
type Direction = 1 | -1;

/** Shows controls in a row that scrolls, also by an arrow at each end. */
export class Carousel extends Control {
  static {
    const arrow = { type: 'kaw.m.Button', multiple: false, visibility: 'hidden' } as const;
    declareClass(this, 'kaw.ui.commons.Carousel', {
      metadata: {
        library: 'kaw.ui.commons',
        defaultAggregation: 'content',
        aggregations: {
          content: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'content' },
          _previous: arrow,
          _next: arrow,
        },
      },
      renderer: CarouselRenderer,
    });
  }

  declare _resizeId: string | undefined;

  constructor(...args: Arguments<Carousel>) {
    super(...args);
  }

  override init(): void {
    this.setAggregation('_previous', this._createArrow('previous', 'left', -1));
    this.setAggregation('_next', this._createArrow('next', 'right', 1));
  }

  override exit(): void {
    ResizeHandler.deregister(this._resizeId);
  }

  override onAfterRendering(): void {
    const row = this._getRow();
    // Later renderings keep the first registration. Its handler looks the row up at each call, so
    // it also works with a new row element.
    this._resizeId ??= ResizeHandler.register(this, () => this._updateArrows());
    if (row) {
      row.onscroll = () => this._updateArrows();
    }
    this._updateArrows();
  }

  scrollToStart(): void {
    const row = this._getRow();
    if (row) {
      row.scrollLeft = 0;
    }
  }

  /** By as much as shows, less a bit, so that the user sees where he was. */
  _scroll(direction: Direction): void {
    const row = this._getRow();
    if (row) {
      // From right to left, scrollLeft goes from 0 down to negative values, so the sign turns. A
      // row 500 pixels wide moves by 450.
      row.scrollLeft += direction * (Localization.getRTL() ? -1 : 1) * row.clientWidth * 0.9;
    }
  }

  /** An arrow that leads nowhere can't be pressed. */
  _updateArrows(): void {
    const row = this._getRow();
    if (row) {
      // The distance from the start in either reading direction. With a scrollWidth of 1200, a
      // clientWidth of 500 and a scrollLeft of -300, 300 lie before and 400 after.
      const before = Math.abs(row.scrollLeft);
      const after = row.scrollWidth - row.clientWidth - before;
      // Positions can be fractions of a pixel, so less than one whole pixel counts as having
      // arrived.
      this.getAggregation('_previous')?.setEnabled(before >= 1);
      this.getAggregation('_next')?.setEnabled(after >= 1);
    }
  }

  private _createArrow(name: string, side: 'left' | 'right', direction: Direction): Button {
    const arrow = new Button(this.getId(name), {
      icon: `kaw-icon://slim-arrow-${side}`,
      type: 'Transparent',
      press: () => this._scroll(direction),
    });
    return followLanguage(arrow, () => arrow.setTooltip(getText(`CAROUSEL_${name.toUpperCase()}`)));
  }

  private _getRow(): HTMLElement | null {
    return this.getDomRef('row');
  }
}
export default Carousel;
