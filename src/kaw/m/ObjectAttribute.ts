import Localization from '../base/i18n/Localization.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { ManagedObjectWatcher } from '../ui/base/ManagedObjectWatcher.ts';
import type { AccessibilityInfo } from '../ui/core/Control.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import { Link } from './Link.ts';
import ObjectAttributeRenderer from './ObjectAttributeRenderer.ts';
import { PressableControl } from './shared/PressableControl.ts';
import withoutTurns from './shared/withoutTurns.ts';
import { Text } from './Text.ts';

/** What can stand for the value of an attribute. */
export type CustomContent = Text | Link;

/** The marks that keep a value's direction inside a text of the other one. */
const DIRECTION_MARKS = { LTR: '\u200e', RTL: '\u200f' };

/** A fact about an object: a title, a colon and the value, which may be a link. */
export class ObjectAttribute extends PressableControl {
  static {
    declareClass(this, 'kaw.m.ObjectAttribute', {
      metadata: {
        library: 'kaw.m',
        properties: {
          title: { type: 'string', defaultValue: '' },
          text: { type: 'string', defaultValue: '' },
          /** The value can be pressed like a link. */
          active: { type: 'boolean', defaultValue: false },
          textDirection: { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' },
          reactiveAreaMode: { type: 'kaw.m.ReactiveAreaMode', defaultValue: 'Inline' },
          ariaHasPopup: { type: 'kaw.ui.core.aria.HasPopup', defaultValue: 'None' },
        },
        aggregations: {
          /** A text or a link, which counts instead of `text`. */
          customContent: { type: 'kaw.ui.core.Control', multiple: false },
          _textControl: { type: 'kaw.m.Text', multiple: false, visibility: 'hidden' },
        },
        events: { press: { parameters: { domRef: { type: 'object' } } } },
      },
      renderer: ObjectAttributeRenderer,
    });
  }

  constructor(...args: Arguments<ObjectAttribute>) {
    super(...args);
  }

  /** Shows title and value in the look of the custom content, whose own text stays as it is. */
  declare _oCustomContentCloning: CustomContent | undefined;
  declare _oCustomContentObserver: ManagedObjectWatcher | undefined;

  override exit(): void {
    this._oCustomContentObserver?.disconnect();
    this._oCustomContentCloning?.destroy();
  }

  getCustomContent(): CustomContent | null {
    return this.getAggregation('customContent') as CustomContent | null;
  }

  setCustomContent(control: CustomContent | null | undefined): this {
    this._oCustomContentObserver ??= new ManagedObjectWatcher(() =>
      this._forgetClone().invalidate(),
    );
    this._oCustomContentObserver.disconnect();
    if (control) {
      this._oCustomContentObserver.observe(control, { properties: true });
    }
    return this._forgetClone().setAggregation('customContent', control);
  }

  override getFocusDomRef(): HTMLElement | null {
    const target = this._isSimulatedLink()
      ? this.getDomRef('text')
      : this._isClickable() && this.getCustomContent()?.getDomRef();
    return target || super.getFocusDomRef();
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    return { description: this._getTitleText() + this._getValue(), focusable: this._isClickable() };
  }

  override ontap(event: ControlEvent): void {
    if (this.getDomRef('text')?.contains(event.target)) {
      super.ontap(event);
    }
  }

  override _isPressable(): boolean {
    return this._isSimulatedLink();
  }

  override _press(): void {
    this.firePress({ domRef: this.getDomRef() });
  }

  /** The control that shows title and value as one text. */
  _getUpdatedTextControl(): CustomContent {
    const content = this.getCustomContent();
    if (content) {
      this._oCustomContentCloning ??= content
        .clone(undefined, undefined, { cloneBindings: false })
        .setParent(this, null, true);
    }
    const control = content ? this._oCustomContentCloning! : this._getTextControl();
    const direction = this.getTextDirection();
    const isOpposite = direction === (Localization.getRTL() ? 'LTR' : 'RTL');
    const value = this._getValue();
    const mark = isOpposite && value ? DIRECTION_MARKS[direction] : '';

    control.setText(this._getTitleText() + mark + value + mark);
    control.setTextDirection(direction);
    if (content) {
      // the indicator follows the title, as a control of its own
      control.setEmptyIndicatorMode('Off');
    }
    this._setControlWrapping(control, !this.getParent()?.isA('kaw.m.ObjectListItem'));
    return control;
  }

  /** Shows that the custom content is empty, where that asks for it. */
  _getEmptyIndicator(): Text | undefined {
    return this._isEmptyIndicatorMode()
      ? this._getTextControl().setText('').setEmptyIndicatorMode('On')
      : undefined;
  }

  _getTextControl(): Text {
    const text = this.getAggregation('_textControl') ?? new Text();
    this.setAggregation('_textControl', text, true);
    return text.setEmptyIndicatorMode('Off');
  }

  /** What doesn't wrap has a single line. */
  _setControlWrapping(control: CustomContent, wraps: boolean): void {
    control.setWrapping(wraps);
    if (control instanceof Text) {
      control.setMaxLines(wraps ? 0 : ObjectAttributeRenderer.MAX_LINES.SINGLE_LINE);
    }
  }

  /** The title with what sets it off from the value. French has a blank before the colon. */
  _getTitleText(): string {
    const isFrench = Localization.getLanguageTag().language.toLowerCase() === 'fr';
    const title = withoutTurns(this.getTitle());
    return title && `${title}${isFrench ? ' ' : ''}: `;
  }

  _getValue(): string {
    return (this.getCustomContent() ?? this).getText();
  }

  _isEmptyIndicatorMode(): boolean {
    const content = this.getCustomContent();
    return !!content && !content.getText() && content.getEmptyIndicatorMode() !== 'Off';
  }

  _isEmpty(): boolean {
    return !this._getValue().trim() && !this.getTitle().trim() && !this._isEmptyIndicatorMode();
  }

  _isSimulatedLink(): boolean {
    return this.getActive() && !!this.getText() && !this.getCustomContent();
  }

  _isClickable(): boolean {
    return this._isSimulatedLink() || this.getCustomContent() instanceof Link;
  }

  _forgetClone(): this {
    this._oCustomContentCloning?.destroy();
    this._oCustomContentCloning = undefined;
    return this;
  }
}

export default ObjectAttribute;
