/*
 * Shows a title, a text and an icon in the colour of a state, and works out from them whether the
 * status can be pressed, is empty or needs an indicator for a missing value. These answers rest on
 * _hasNoValue, which looks at the text and the icon but not at the title. The renderer and the
 * touch handling both ask _isActive, so what looks like a button also acts as one.
 */
import { DataType } from '../ui/base/DataType.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { AccessibilityInfo } from '../ui/core/Control.ts';
import type { Icon } from '../ui/core/Icon.ts';
import IndicationColorSupport from '../ui/core/IndicationColorSupport.ts';
import ValueStateSupport from '../ui/core/ValueStateSupport.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { Image } from './Image.ts';
import ImageHelper from './ImageHelper.ts';
import ObjectStatusRenderer from './ObjectStatusRenderer.ts';
import ariaAssociations from './shared/ariaAssociations.ts';
import getText from './shared/getText.ts';
import { PressableControl } from './shared/PressableControl.ts';
import './library.ts';

/**
 * The property itself is a plain string, so setState does the checking against these two enums.
 */
const STATE_TYPES = ['kaw.ui.core.ValueState', 'kaw.ui.core.IndicationColor'];

/** The state of an object, as a text and an icon in the colour of that state. */
export class ObjectStatus extends PressableControl {
  static {
    declareClass(this, 'kaw.m.ObjectStatus', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.ui.core.IFormContent'],
        properties: {
          title: { type: 'string', defaultValue: '' },
          text: { type: 'string', defaultValue: '' },
          /** A value state or an indication colour. */
          state: { type: 'string', defaultValue: 'None' },
          /** Once set, screen readers say this instead of the state's own text. */
          stateAnnouncementText: { type: 'string', defaultValue: '' },
          icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          iconDensityAware: { type: 'boolean', defaultValue: true },
          /** The status can be pressed. */
          active: { type: 'boolean', defaultValue: false },
          textDirection: { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' },
          emptyIndicatorMode: { type: 'kaw.m.EmptyIndicatorMode', defaultValue: 'Off' },
        },
        associations: ariaAssociations,
        events: { press: {} },
      },
      renderer: ObjectStatusRenderer,
    });
  }

  constructor(...args: Arguments<ObjectStatus>) {
    super(...args);
  }

  declare _oImageControl: Icon | Image | undefined;

  /**
   * The image is held in a field and not in an aggregation, so it would outlive the status if it
   * were not destroyed here.
   */
  override exit(): void {
    this._oImageControl?.destroy();
  }

  /** Throws for what is neither a value state nor an indication colour. */
  setState(state: string | null | undefined): this {
    // Null and undefined mean the default, None. The check comes before the property is set, so a
    // wrong value throws and leaves the old state in place.
    const value = state ?? 'None';
    if (!STATE_TYPES.some((name) => DataType.getType(name)?.isValid(value))) {
      throw new Error(
        `"${value}" is not a value of the enums ${STATE_TYPES.join(' or ')} for property "state" of ${this}`,
      );
    }
    return this.setProperty('state', value);
  }

  override ontouchstart(event: ControlEvent): void {
    if (this._isActive()) {
      // The mark tells controls further out that this touch is taken care of. An inactive status
      // leaves it to them.
      event.setMarked();
    }
  }

  override _isPressable(): boolean {
    return this._isActive();
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    // The indicator's text stands in for the missing value, so that it is heard as well as seen.
    const value = this._shouldRenderEmptyIndicator()
      ? getText('EMPTY_INDICATOR_TEXT')
      : this.getText();
    const parts = [this.getTitle(), value, this._getStateText(), this.getTooltip_AsString() ?? ''];
    const description = parts.join(' ').trim();
    return {
      description:
        description && this.getActive()
          ? `${description} ${getText('OBJECT_STATUS_ACTIVE')}`
          : description,
    };
  }

  _getStateText(): string {
    if (!this.isPropertyInitial('stateAnnouncementText')) {
      return this.getStateAnnouncementText();
    }
    const state = this.getState();
    // Value states are asked first, then indication colours. Only null or undefined leads on to
    // the next step; an empty string from the first is already the answer.
    return (
      ValueStateSupport.getAdditionalText(state) ??
      IndicationColorSupport.getAdditionalText(state) ??
      ''
    );
  }

  _getImageControl(): Icon | Image {
    // The control made last time is handed in and the result is kept in its place, so the field
    // holds the one that exit has to destroy.
    this._oImageControl = ImageHelper.getImageControl(
      this.getId('icon'),
      this._oImageControl,
      this,
      {
        src: this.getIcon(),
        densityAware: this.getIconDensityAware(),
        useIconTooltip: !this.getText() && !this.getTitle() && !this.getTooltip_AsString(),
        decorative: !this.getActive(),
      },
    );
    return this._oImageControl;
  }

  /**
   * Being set to active is not enough: with the text " " and no icon there is nothing to press, so
   * the answer is false.
   */
  _isActive(): boolean {
    return this.getActive() && !this._hasNoValue();
  }

  _hasNoValue(): boolean {
    return !this.getText().trim() && !this.getIcon().trim();
  }

  /** Nothing at all is shown. */
  _isEmpty(): boolean {
    // A title alone keeps the status visible, and so does the indicator. With the mode Off and
    // neither title, text nor icon, the renderer hides the element.
    return this._hasNoValue() && !this.getTitle().trim() && !this._shouldRenderEmptyIndicator();
  }

  _shouldRenderEmptyIndicator(): boolean {
    return this.getEmptyIndicatorMode() !== 'Off' && this._hasNoValue();
  }
}

export default ObjectStatus;
