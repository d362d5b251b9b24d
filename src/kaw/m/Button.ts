/*
 * Turns touches, mouse moves and keys into one press event and keeps the held-down look in step.
 * Pointer input goes to a ButtonPointer, while keys are handled here with the help of pressKeys;
 * key presses end in _press. The flag _bActive records that the button is held and outlives a
 * rendering, after which the look is applied again. The icon controls are created when the
 * renderer asks for them and then reused. Badge limits and formatting are left to a ButtonBadge
 * that exists only once it is needed.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import AccessKeysEnablement from '../ui/core/AccessKeysEnablement.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import EnabledPropagator, { type PropagatesEnabled } from '../ui/core/EnabledPropagator.ts';
import { Icon } from '../ui/core/Icon.ts';
import IconPool from '../ui/core/IconPool.ts';
import LabelEnablement from '../ui/core/LabelEnablement.ts';
import { ShortcutHintsMixin } from '../ui/core/ShortcutHintsMixin.ts';
import Device from '../ui/Device.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import isRealEnterOrLeave from '../ui/events/isRealEnterOrLeave.ts';
import Keys from '../ui/events/KeyCodeTable.ts';
import BadgeEnabler, { type BadgeOperations } from './BadgeEnabler.ts';
import ButtonRenderer from './ButtonRenderer.ts';
import { ButtonBadge } from './button/ButtonBadge.ts';
import { ButtonPointer } from './button/ButtonPointer.ts';
import { Image } from './Image.ts';
import type { BadgeState, ButtonAccessibilityType, ButtonType } from './library.ts';
import ariaAssociations from './shared/ariaAssociations.ts';
import getText from './shared/getText.ts';
import pressKeys from './shared/pressKeys.ts';
import './library.ts';

/**
 * Types that are not listed bring no icon. Back and Up share the same arrow.
 */
const TYPE_ICONS: Partial<Record<ButtonType, string>> = {
  Critical: 'kaw-icon://alert',
  Negative: 'kaw-icon://error',
  Success: 'kaw-icon://sys-enter-2',
  Neutral: 'kaw-icon://information',
  Back: 'kaw-icon://nav-back',
  Up: 'kaw-icon://nav-back',
};

export interface Button extends BadgeOperations, PropagatesEnabled {}

/** A push button with a text, an icon or both, and perhaps a number as its badge. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the static block adds the members
export class Button extends Control {
  static {
    declareClass(this, 'kaw.m.Button', {
      metadata: {
        library: 'kaw.m',
        interfaces: [
          'kaw.ui.core.IFormContent',
          'kaw.m.IBadge',
          'kaw.m.IToolbarInteractiveControl',
        ],
        properties: {
          text: { type: 'string', defaultValue: '' },
          type: { type: 'kaw.m.ButtonType', defaultValue: 'Default' },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          enabled: { type: 'boolean', defaultValue: true },
          /** An icon URI or the URL of an image. */
          icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          /** Shown instead while the button is held down. */
          activeIcon: { type: 'kaw.ui.core.URI', defaultValue: null },
          iconFirst: { type: 'boolean', defaultValue: true },
          iconDensityAware: { type: 'boolean', defaultValue: true },
          textDirection: { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' },
          accessibleRole: { type: 'kaw.m.ButtonAccessibleRole', defaultValue: 'Default' },
          ariaHasPopup: { type: 'kaw.ui.core.aria.HasPopup', defaultValue: 'None' },
          badgeStyle: { type: 'kaw.m.BadgeStyle', defaultValue: 'Default' },
          accesskey: { type: 'string', defaultValue: '', visibility: 'hidden' },
          highlightAccKeysRef: { type: 'boolean', defaultValue: false, visibility: 'hidden' },
        },
        associations: ariaAssociations,
        events: {
          press: {},
          /** Just before a press that comes from a finger or the mouse. */
          tap: {},
        },
      },
      renderer: ButtonRenderer,
    });
    EnabledPropagator.call(this.prototype);
    BadgeEnabler.call(this.prototype);
  }

  constructor(...args: Arguments<Button>) {
    super(...args);
  }

  declare _image: Icon | Image | undefined;
  /** The arrow of the types Back and Up. */
  declare _iconBtn: Icon | undefined;
  /**
   * True while the button is held down and enabled.
   */
  declare _bActive: boolean;
  declare _bPressedSpace: boolean;
  declare _bPressedEscapeOrShift: boolean;
  /** Set by owners that take the button out of the tab order. */
  declare _bExcludeFromTabChain: boolean | undefined;
  declare _pointer: ButtonPointer;
  /**
   * Undefined until a badge method is called, so readers that should not create it have to allow
   * for that.
   */
  declare _badgeRules: ButtonBadge | undefined;

  override init(): void {
    this._bActive = false;
    this._pointer = new ButtonPointer(this);
    ShortcutHintsMixin.addConfig(this, {
      event: 'press',
      position: '0 0',
      addAccessibilityLabel: true,
    });
    // The badge is attached to the element with the id suffix "inner", which ButtonRenderer
    // writes; the suffix must stay the same in both.
    this.initBadgeEnablement({ position: 'topRight', selector: { suffix: 'inner' } });
    AccessKeysEnablement.registerControl(this);
  }

  /**
   * The two icons have this button as parent but no aggregation name, so they are destroyed by
   * hand.
   */
  override exit(): void {
    this._image?.destroy();
    this._iconBtn?.destroy();
    this._badge?.discard();
    this._badgeRules?.destroy();
    this._pointer.expectTaps();
  }

  override onAfterRendering(): void {
    // The badge reads its style from this configuration, so a changed badgeStyle is copied over
    // after each rendering.
    this._oBadgeConfig.style = this.getBadgeStyle();
    this._pointer.onRendered();
    // The new DOM lacks the active class. Going through _activeButton also checks enabled again,
    // so a button disabled while held loses its active state here.
    if (this._bActive) {
      this._activeButton();
    }
  }

  // badge

  /** Smaller numbers hide the badge. A limit outside 1 and the maximum is refused. */
  setBadgeMinValue(value: number): this {
    this._getBadgeRules().setMin(value);
    return this;
  }

  /** Larger numbers show with a plus sign. A limit outside the minimum and 9999 is refused. */
  setBadgeMaxValue(value: number): this {
    this._getBadgeRules().setMax(value);
    return this;
  }

  badgeValueFormatter(value: string): string | false {
    return this._getBadgeRules().format(value);
  }

  onBadgeUpdate(value: string, state: BadgeState): void {
    this._getBadgeRules().onUpdate(value, state);
  }

  _getBadgeRules(): ButtonBadge {
    this._badgeRules ??= new ButtonBadge(this);
    return this._badgeRules;
  }

  // input

  override ontouchstart(event: ControlEvent): void {
    // Lets controls further up see that the button has taken the event.
    event.setMarked();
    this._pointer.start(event);
  }

  override ontouchend(event: ControlEvent): void {
    this._pointer.end(event);
  }

  override ontouchcancel(): void {
    this._pointer.cancel();
  }

  override ontap(event: ControlEvent): void {
    this._pointer.tap(event);
  }

  override onmouseover(event: ControlEvent): void {
    // The browser also fires this when the mouse moves between the elements inside the button;
    // only crossing the outer edge counts.
    if (isRealEnterOrLeave(event, event.currentTarget)) {
      this._pointer.hover(event, true);
    }
  }

  override onmouseout(event: ControlEvent): void {
    if (isRealEnterOrLeave(event, event.currentTarget)) {
      this._pointer.hover(event, false);
    }
  }

  /**
   * Enter can press only here, as its release merely clears the look. The space bar can also press
   * on release, in onkeyup; pressKeys decides which of the two moments counts.
   */
  override onkeydown(event: ControlEvent): void {
    const isPressKey = event.which === Keys.ENTER || event.which === Keys.SPACE;
    // With Ctrl or the meta key held, Enter and Space are no press and are treated like other
    // keys, which may interrupt one.
    if (isPressKey && !event.ctrlKey && !event.metaKey) {
      this._activeButton();
      // else the document would click the button too
      event.preventDefault();
      // pressKeys is asked first, so it sees the key even when the button cannot be pressed.
      if (pressKeys.pressesOnDown(this, event) && this._isPressable()) {
        this._press();
      }
    } else if (pressKeys.interrupts(this, event)) {
      this._inactiveButton();
    }
  }

  override onkeyup(event: ControlEvent): void {
    if (event.which === Keys.ENTER) {
      event.setMarked();
      this._inactiveButton();
    } else if (event.which === Keys.SPACE) {
      // Browsers click a focused button when the space bar is released, which would come on top of
      // the press below.
      event.preventDefault();
      // The look is cleared before the press, so handlers of the event find the button at rest.
      this._inactiveButton();
      if (pressKeys.pressesOnUp(this, event) && this._isPressable()) {
        this._press();
      }
    }
  }

  /** A press often opens something that takes the focus, and with it the release of the key. */
  override onfocusout(): void {
    pressKeys.reset(this);
    this._inactiveButton();
  }

  /** What a press does, whatever it comes from. */
  _press(): void {
    this.firePress();
  }

  _isPressable(): boolean {
    return this.getEnabled() && this.getVisible();
  }

  _getToolbarInteractive(): boolean {
    return true;
  }

  // look

  /** Where popups dock: the part that is seen, without the margin for fingers. */
  getPopupAnchorDomRef(): HTMLElement | null {
    return this.getDomRef('inner');
  }

  /**
   * On a disabled button this sets the flag to false and takes the look away instead of showing
   * it.
   */
  _activeButton(): void {
    this._bActive = this.getEnabled();
    this._showActive(this._bActive);
  }

  /**
   * Does nothing on a button that is not active, so a key release followed by a loss of focus
   * changes the look only once.
   */
  _inactiveButton(): void {
    if (this._bActive) {
      this._bActive = false;
      this._showActive(false);
    }
  }

  /**
   * Changes the existing DOM and image without a rendering. With icon A and activeIcon B, holding
   * shows B and letting go shows A again. Without an activeIcon the image stays as it is, and an
   * unstyled button never gets the class.
   */
  _showActive(isActive: boolean): void {
    const icon = this._getAppliedIcon();
    this.getDomRef('inner')?.classList.toggle('kawMBtnActive', isActive && !this._isUnstyled());
    if (icon && this.getActiveIcon()) {
      this._image?.setSrc(isActive ? this.getActiveIcon() : icon);
    }
  }

  /** The text that is shown. */
  _getText(): string {
    return this.getText();
  }

  /** A button without a text falls back to what its icon shows. */
  _getTooltip(): string {
    const tooltip = this.getTooltip_AsString();
    // The set tooltip comes first, and a visible text makes any other needless. The middle
    // fallback matters where a subclass overrides _getText to hide the text: the hidden text then
    // becomes the tooltip, before the icon's description.
    return tooltip || (this._getText() ? '' : this.getText() || this._describeIcon());
  }

  /** The button's own icon, else the one that its type brings. */
  _getAppliedIcon(): string {
    return this.getIcon() || (TYPE_ICONS[this.getType()] ?? '');
  }

  _isUnstyled(): boolean {
    return this.getType() === 'Unstyled';
  }

  /**
   * Touch devices often keep a hover look after a tap, so only desktops get one.
   */
  _isHoverable(): boolean {
    return this.getEnabled() && Device.system.desktop;
  }

  /**
   * Returns the one icon control of the button, updated to the current properties. It is reused
   * while the source stays of the same kind, and replaced when an icon URI gives way to an image
   * URL or the other way round.
   */
  _getImage(
    id: string,
    src: string,
    activeSrc: string | null,
    densityAware: boolean,
  ): Icon | Image {
    const isIcon = IconPool.isIconURI(src);
    // instanceof binds tighter than the comparison, so this compares two booleans.
    if (!this._image || isIcon !== this._image instanceof Icon) {
      // The new control may take the same id, so the old one has to be gone first.
      this._image?.destroy();
      const created = isIcon
        ? new Icon(id, { useIconTooltip: false, decorative: true })
        : new Image(id);
      this._image = created
        .addStyleClass('kawMBtnCustomIcon kawMBtnIcon')
        .setParent(this, null, true);
    }
    const image = this._image;
    // A button rendered while it is held starts with its active icon; without one, src is used in
    // both states.
    image.setSrc((this._bActive && activeSrc) || src);
    if (image instanceof Image) {
      image.setActiveSrc(activeSrc).setDensityAware(densityAware);
    }
    image.toggleStyleClass('kawMBtnIconLeft', this.getIconFirst());
    return image.toggleStyleClass('kawMBtnIconRight', !this.getIconFirst());
  }

  /**
   * Kept apart from _image, so a Back or Up button can show its arrow and an icon of its own side
   * by side.
   */
  _getInternalIconBtn(id: string, src: string): Icon {
    this._iconBtn ??= new Icon(id, { useIconTooltip: false, decorative: true })
      .addStyleClass('kawMBtnIcon kawMBtnIconLeft')
      .setParent(this, null, true);
    return this._iconBtn.setSrc(src);
  }

  // screen readers

  override getAccessibilityInfo(): AccessibilityInfo {
    return {
      role: this.getAccessibleRole() === 'Link' ? 'link' : 'button',
      type: getText('ACC_CTR_TYPE_BUTTON'),
      description: this._getText() || this._getTooltip(),
      focusable: this.getEnabled(),
      enabled: this.getEnabled(),
    };
  }

  /**
   * Any type but Default counts as a description, as do a badge text and ariaDescribedBy. A
   * labelled Emphasized button gives "Combined", an unlabelled one "Described", and a plain button
   * with neither "Default".
   */
  _determineAccessibilityType(): ButtonAccessibilityType {
    const isDescribed =
      this.getAriaDescribedBy().length > 0 ||
      this.getType() !== 'Default' ||
      !!this._badgeRules?.getTextId();
    if (this._getLabelIds().length > 0) {
      return isDescribed ? 'Combined' : 'Labelled';
    }
    return isDescribed ? 'Described' : 'Default';
  }

  /** Labels replace a button's text as its name, so the text has to join them unless it is one. */
  _determineSelfReferencePresence(): boolean {
    const ids = this._getLabelIds();
    // One foreign label gives true. No labels, or a list that already holds the button's own id,
    // give false.
    return ids.length > 0 && !ids.includes(this.getId());
  }

  /**
   * Joins labels that point at the button with those that the button points at.
   */
  _getLabelIds(): string[] {
    return [...LabelEnablement.getReferencingLabels(this), ...this.getAriaLabelledBy()];
  }

  _describeIcon(): string {
    // A source without icon information, or no icon at all, ends in an empty string.
    const info = IconPool.getIconInfo(this._getAppliedIcon());
    return info?.text || info?.name || '';
  }
}

export default Button;
