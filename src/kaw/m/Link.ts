/*
 * A link control whose presses, by tap or by key, all end in one routine that fires the press
 * event and decides whether the browser may go on to follow the link. A disabled link, a listener
 * that prevents the default and a link without a usable target each stop it there. For keys the
 * following itself is done by a click made in code. The renderer asks the control for its target,
 * style texts and icons, so what the document shows rests on the same decisions as a press.
 */
import isSafeUrl from '../base/security/isSafeUrl.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import EnabledPropagator, { type PropagatesEnabled } from '../ui/core/EnabledPropagator.ts';
import { Icon } from '../ui/core/Icon.ts';
import Device from '../ui/Device.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import Keys from '../ui/events/KeyCodeTable.ts';
import LinkRenderer from './LinkRenderer.ts';
import type { OverflowToolbarConfig } from './overflowToolbar/configs.ts';
import ariaAssociations from './shared/ariaAssociations.ts';
import getText from './shared/getText.ts';
import pressKeys from './shared/pressKeys.ts';
import './library.ts';

/** The target of a link that only fires its event. */
const PLACEHOLDER = '#';

export interface Link extends PropagatesEnabled {}

/** A text that leads to its `href`, tells the application that it was pressed, or both. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the static block adds the members
export class Link extends Control {
  static {
    declareClass(this, 'kaw.m.Link', {
      metadata: {
        library: 'kaw.m',
        interfaces: [
          'kaw.ui.core.IShrinkable',
          'kaw.ui.core.IFormContent',
          'kaw.m.IOverflowToolbarContent',
          'kaw.m.IToolbarInteractiveControl',
        ],
        properties: {
          text: { type: 'string', group: 'Data', defaultValue: '' },
          /** A URL that could run code leads nowhere. */
          href: { type: 'kaw.ui.core.URI', group: 'Data', defaultValue: null },
          target: { type: 'string', defaultValue: null },
          rel: { type: 'string', defaultValue: null },
          /** Icon URIs, shown before and after the text. */
          icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          endIcon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          enabled: { type: 'boolean', defaultValue: true },
          emphasized: { type: 'boolean', defaultValue: false },
          subtle: { type: 'boolean', defaultValue: false },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          wrapping: { type: 'boolean', defaultValue: false },
          textAlign: { type: 'kaw.ui.core.TextAlign', defaultValue: 'Initial' },
          textDirection: { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' },
          accessibleRole: { type: 'kaw.m.LinkAccessibleRole', defaultValue: 'default' },
          ariaHasPopup: { type: 'kaw.ui.core.aria.HasPopup', defaultValue: 'None' },
          reactiveAreaMode: { type: 'kaw.m.ReactiveAreaMode', defaultValue: 'Inline' },
          emptyIndicatorMode: { type: 'kaw.m.EmptyIndicatorMode', defaultValue: 'Off' },
        },
        aggregations: {
          _icon: { type: 'kaw.ui.core.Icon', multiple: false, visibility: 'hidden' },
          _endIcon: { type: 'kaw.ui.core.Icon', multiple: false, visibility: 'hidden' },
        },
        associations: ariaAssociations,
        events: {
          /** Preventing the default keeps the link from being followed. */
          press: {
            allowPreventDefault: true,
            parameters: { ctrlKey: { type: 'boolean' }, metaKey: { type: 'boolean' } },
          },
        },
      },
      renderer: LinkRenderer,
    });
    // Puts the members that the merged interface above describes onto the prototype, once for the
    // class and not for each link.
    EnabledPropagator.call(this.prototype);
  }

  constructor(...args: Arguments<Link>) {
    super(...args);
  }

  declare _bPressedSpace: boolean;
  declare _bPressedEscapeOrShift: boolean;

  override onAfterRendering(): void {
    // Goes by the rendered attribute and not by the property. A link without an href is rendered
    // with '#' and gets the listener; a disabled link is rendered without the attribute and gets
    // none.
    if (Device.system.phone || Device.system.tablet) {
      const root = this.getDomRef();
      // This runs after each rendering, and the element may still carry the listener from a time
      // when it led nowhere. Taking it off works because the module has one function for all
      // links; removing a listener that was not added does nothing.
      root?.removeEventListener('touchstart', suppressLinkMenu);
      if (root?.getAttribute('href') === PLACEHOLDER) {
        // The listener only sets a style and never prevents the default, so the browser need not
        // wait for it before it scrolls.
        root.addEventListener('touchstart', suppressLinkMenu, { passive: true });
      }
    }
  }

  override exit(): void {
    this.getDomRef()?.removeEventListener('touchstart', suppressLinkMenu);
  }

  override ontouchstart(event: ControlEvent): void {
    // A disabled link leaves the event unmarked, so that a parent that looks for the mark can
    // still take the touch as its own.
    if (this.getEnabled()) {
      event.setMarked();
    }
  }

  override ontap(event: ControlEvent): void {
    this._handlePress(event);
  }

  override onkawenter(event: ControlEvent): void {
    this._pressByKey(event);
  }

  override onkeydown(event: ControlEvent): void {
    // Any other key may call off a Space that is being held. Space is also taken up by a disabled
    // link that has an href; the press on key up is then refused in _handlePress.
    if (event.which !== Keys.SPACE) {
      pressKeys.interrupts(this, event);
    } else if (this.getEnabled() || this.getHref()) {
      pressKeys.pressesOnDown(this, event);
    }
  }

  override onkeyup(event: ControlEvent): void {
    // Space presses when it is let go, and only if the helper still counts the press that began on
    // key down.
    if (pressKeys.pressesOnUp(this, event)) {
      this._pressByKey(event);
    }
  }

  override onfocusout(): void {
    // Once the focus is elsewhere, the key up for a held Space no longer arrives here, so the
    // begun press has to be forgotten.
    pressKeys.reset(this);
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    const text = this.getText();
    const isLink = this.getAccessibleRole() === 'default';
    // Each role other than 'default' is announced with the type text of a button.
    const type = getText(isLink ? 'ACC_CTR_TYPE_LINK' : 'ACC_CTR_TYPE_BUTTON');
    return {
      role: isLink ? 'link' : this.getAccessibleRole(),
      type: text ? type : undefined,
      description: text && [text, ...this._getStyleTextKeys().map((key) => getText(key))].join(' '),
      focusable: this.getEnabled(),
      enabled: this.getEnabled(),
    };
  }

  getOverflowToolbarConfig(): OverflowToolbarConfig {
    return {
      canOverflow: true,
      autoCloseEvents: ['press'],
      propsUnrelatedToSize: ['enabled', 'href'],
    };
  }

  _getToolbarInteractive(): boolean {
    return true;
  }

  /** The document follows the link afterwards, unless the event's default is prevented here. */
  _handlePress(event: ControlEvent): void {
    if (!this.getEnabled()) {
      event.preventDefault();
      return;
    }
    event.setMarked();
    const isPlaceholder = this._getTarget() === PLACEHOLDER;
    // The event is fired first in the condition on purpose: with the placeholder test in front, a
    // link without an href would never tell the application of its press. firePress answers false
    // when a listener has prevented the default.
    if (!this.firePress({ ctrlKey: !!event.ctrlKey, metaKey: !!event.metaKey }) || isPlaceholder) {
      event.preventDefault();
    }
  }

  /** Keys follow the link by a click that doesn't bubble, and so is no second press. */
  _pressByKey(event: ControlEvent): void {
    this._handlePress(event);
    // Still unprevented means that the link is enabled, has a real target and no listener
    // objected. The key's own default is then stopped, as the browser could follow the link for it
    // a second time.
    if (!event.isDefaultPrevented()) {
      event.preventDefault();
      this.getDomRef()?.dispatchEvent(
        new MouseEvent('click', { bubbles: false, cancelable: true }),
      );
    }
  }

  /** Where the link leads. */
  _getTarget(): string {
    const href = this.getHref();
    // An href that is missing or refused by isSafeUrl gives '#', while getHref still answers the
    // value that was set. Whatever follows or writes the target has to ask here.
    return href && isSafeUrl(href) ? href : PLACEHOLDER;
  }

  /** Keys of the texts that tell screen readers how the link looks. */
  _getStyleTextKeys(): string[] {
    // The renderer and the accessibility info both use this list. A link that is emphasized and
    // subtle gets both keys, in this order; a plain one gets an empty list.
    return [
      this.getEmphasized() ? 'LINK_EMPHASIZED' : '',
      this.getSubtle() ? 'LINK_SUBTLE' : '',
    ].filter(Boolean);
  }

  _getIcon(name: '_icon' | '_endIcon', src: string): Icon {
    let icon = this.getAggregation(name);
    if (!icon) {
      // The id suffix is the aggregation's name without its underscore, so '_endIcon' gives
      // 'endIcon' and the two icons of a link never share an id.
      icon = new Icon(this.getId(name.slice(1)), { decorative: true, useIconTooltip: false });
      // The icon is made while the link is being rendered; the last argument keeps this from
      // asking for yet another rendering.
      this.setAggregation(
        name,
        icon.addStyleClass(name === '_icon' ? 'kawMLnkIcon' : 'kawMLnkEndIcon'),
        true,
      );
    }
    return icon.setSrc(src);
  }
}

/** A finger that rests on a link is offered to open or copy it: pointless where it leads nowhere. */
function suppressLinkMenu({ currentTarget }: Event): void {
  // The touch may begin on the text or an icon inside; currentTarget is the link's element, which
  // carries the listener.
  (currentTarget as HTMLElement).style.setProperty('-webkit-touch-callout', 'none');
}

export default Link;
