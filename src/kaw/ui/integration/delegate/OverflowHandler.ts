/** Watches whether a content is higher than its card has room for, and tells the card and its footer. */
import { BaseObject } from '../../base/BaseObject.ts';
import { declareClass } from '../../base/declareClass.ts';
import Geometry from '../../dom/Geometry.ts';
import type { BaseContent } from '../cards/BaseContent.ts';
import { PreventKeyboardScrolling } from './PreventKeyboardScrolling.ts';

/**
 * Compares the height of the card's content section with that of the content inside it, and
 * reports to the card only when the answer changes. After attach, each rendering of the content
 * sets up a ResizeObserver, whose calls lead through _resize to report. The last answer is kept in
 * `overflows`, which both suppresses repeated reports and tells destroy whether there is something
 * to take back.
 */
export class OverflowHandler extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.integration.delegate.OverflowHandler');
  }

  private readonly content: BaseContent;
  private readonly delegate = { onAfterRendering: () => this._onAfterRendering() };
  private overflows = false;
  private observer: ResizeObserver | undefined;
  private keyboardScrolling: PreventKeyboardScrolling | undefined;

  constructor(content: BaseContent) {
    super();
    this.content = content;
  }

  attach(): void {
    this.content.addEventDelegate(this.delegate);
  }

  /** The card outlives its content, and the next one may fit. */
  override destroy(): void {
    // Comes before the rest of the cleanup, because report still switches the keyboard handling
    // off through its object.
    if (this.overflows) {
      this.report(false);
    }
    this.keyboardScrolling?.destroy();
    this.observer?.disconnect();
    this.content.removeEventDelegate(this.delegate);
    super.destroy();
  }

  _onAfterRendering(): void {
    const [section, inner] = [this._getContentSection(), this._getInnerContent()];
    if (section && inner) {
      // A rendering may have replaced both elements, so the old observer is dropped. The new one
      // also calls back once after observing starts, which makes the first comparison.
      this.observer?.disconnect();
      this.observer = new ResizeObserver(() => this._resize());
      this.observer.observe(section);
      this.observer.observe(inner);
    }
  }

  _resize(): void {
    // With a section of 200, content growing to 260 reports true, growing on to 300 reports
    // nothing, and shrinking to 180 reports false.
    if (this._isOverflowing() !== this.overflows) {
      this.report(!this.overflows);
    }
  }

  /** A section whose height is unknown changes nothing. */
  _isOverflowing(): boolean {
    const [section, inner] = [this._getContentSection(), this._getInnerContent()];
    const room = section && Geometry.boxOf(section).height;
    // Content exactly as high as the section still fits. A height of 0 counts as unknown and keeps
    // the last answer.
    return room && inner ? Geometry.boxOf(inner).height > room : this.overflows;
  }

  _getContentSection(): HTMLElement | null {
    return this.content.getCardInstance().getDomRef('contentSection');
  }

  _getInnerContent(): Element | null | undefined {
    const { content } = this;
    // Where the `_content` aggregation is empty or not rendered, the first child of the content's
    // own element is measured.
    return (
      content.getAggregation('_content')?.getDomRef() ?? content.getDomRef()?.firstElementChild
    );
  }

  private report(overflows: boolean): void {
    // a card that is being destroyed can't be looked up any more
    const card = this.content.getCardInstance();
    this.overflows = overflows;
    card?.getCardFooter()?.setShowMoreButton(overflows);
    card?.toggleStyleClass('kawUiIntCardIsOverflowing', overflows);
    if (overflows) {
      // Made at the first overflow and then reused, so a card whose content has always fitted
      // never gets one.
      this.keyboardScrolling ??= new PreventKeyboardScrolling(this.content);
    }
    this.keyboardScrolling?.toggle(overflows);
  }
}

export default OverflowHandler;
