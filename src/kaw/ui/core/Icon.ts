/**
 * Shows one icon of the icon font. Once somebody listens to its `press`, it is a button: it takes the
 * focus and reacts to keys.
 */
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import type { ControlEvent } from '../events/ControlEvent.ts';
import Keys from '../events/KeyCodeTable.ts';
import { type AccessibilityInfo, Control } from './Control.ts';
import IconPool from './IconPool.ts';
import IconRenderer from './IconRenderer.ts';
import { InvisibleText } from './InvisibleText.ts';
import type { IconInfo } from './icons/IconInfo.ts';
import LabelEnablement from './LabelEnablement.ts';
import { Lib } from './Lib.ts';
import library from './library.ts';
import type { AccessibilityValues } from './rendering/accessibilityState.ts';

/**
 * Serves to tell a theme colour from a CSS one, and to remove whichever theme class was set
 * before.
 */
const colorNames = Object.keys(library.IconColor);

/** Style classes that stand for the colours of the theme. */
const colorClasses: Record<string, string> = {
  color: 'kawUiIconColor',
  'background-color': 'kawUiIconBGColor',
};

/**
 * The keys that `onkeydown` acts on: two that press, and two that take back a press begun with
 * Space.
 */
const keys: (number | undefined)[] = [Keys.ENTER, Keys.SPACE, Keys.ESCAPE, Keys.SHIFT];

/**
 * Mouse, touch and keys share the look of a pressed icon, which `_activeIcon` puts on and
 * `_deactiveIcon` takes off. The press itself comes from a click, from Enter going down or from
 * Space going up. Only the way by Space needs state between two events, and the two flags below
 * hold it.
 */
export class Icon extends Control {
  static {
    declareClass(this, 'kaw.ui.core.Icon', {
      metadata: {
        library: 'kaw.ui.core',
        properties: {
          src: { type: 'kaw.ui.core.URI', group: 'Data', defaultValue: null },
          size: { type: 'kaw.ui.core.CSSSize', group: 'Dimension', defaultValue: null },
          /** Colours are those of CSS, or names of colours of the theme. */
          color: { type: 'kaw.ui.core.IconPaint', defaultValue: null },
          backgroundColor: { type: 'kaw.ui.core.IconPaint', defaultValue: null },
          activeColor: { type: 'kaw.ui.core.IconPaint', defaultValue: null },
          activeBackgroundColor: { type: 'kaw.ui.core.IconPaint', defaultValue: null },
          width: { type: 'kaw.ui.core.CSSSize', group: 'Dimension', defaultValue: null },
          height: { type: 'kaw.ui.core.CSSSize', group: 'Dimension', defaultValue: null },
          /** Screen readers pass over the icon. */
          decorative: { type: 'boolean', group: 'Accessibility', defaultValue: false },
          alt: { type: 'string', group: 'Accessibility', defaultValue: null },
          noTabStop: { type: 'boolean', group: 'Accessibility', defaultValue: false },
          /** Without a tooltip of its own, the icon has one that tells what it shows. */
          useIconTooltip: { type: 'boolean', group: 'Accessibility', defaultValue: true },
          /** For images, which take the same settings: an icon is sharp on every screen. */
          densityAware: { type: 'boolean', defaultValue: false },
        },
        aggregations: {
          _invisibleText: {
            type: 'kaw.ui.core.InvisibleText',
            multiple: false,
            visibility: 'hidden',
          },
        },
        associations: {
          ariaLabelledBy: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'ariaLabelledBy',
          },
        },
        events: { press: {} },
      },
      renderer: IconRenderer,
    });
  }

  /**
   * True from the moment Space goes down until Space or Escape is released, or the focus leaves.
   */
  declare _bPressedSpace: boolean;
  /** A key that takes the press back, while Space is held. */
  declare _bPressedEscapeOrShift: boolean;

  constructor(...args: Arguments<Icon>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this._bPressedSpace = false;
    this._bPressedEscapeOrShift = false;
  }

  setColor(color: string | null | undefined): this {
    // The colour is read back after it was stored, and goes straight to the element and its style
    // classes.
    return this.setProperty('color', color, true)._addColorClass(this.getColor(), 'color');
  }

  setBackgroundColor(color: string | null | undefined): this {
    this.setProperty('backgroundColor', color, true);
    return this._addColorClass(this.getBackgroundColor(), 'background-color');
  }

  override getAccessibilityInfo(): AccessibilityInfo | null {
    if (this.getDecorative()) {
      return null;
    }
    const focusable = this.hasListeners('press');
    // The icon may be unknown, so whatever uses the info has to cope with undefined.
    const info = IconPool.getIconInfo(this.getSrc(), undefined, 'sync');
    return {
      role: focusable ? 'button' : 'img',
      type: Lib.getResourceBundleFor('kaw.ui.core').getText(
        focusable ? 'ACC_CTR_TYPE_BUTTON' : 'ACC_CTR_TYPE_IMAGE',
      ),
      description: this._getDescription(info),
      focusable,
    };
  }

  _getDescription(info: IconInfo | undefined): string {
    // An empty text counts as none and lets the next source speak: with an empty `alt` and the
    // tooltip "Remove", the description is "Remove". The technical name of the icon comes last.
    return this.getAlt() || this.getTooltip_AsString() || info?.text || info?.name || '';
  }

  /** The text that users see when they point at the icon. */
  _getOutputTitle(info: IconInfo | undefined): string | undefined {
    // `alt` plays no part here. Without a tooltip and with `useIconTooltip` off, there is no title
    // at all.
    return this.getTooltip_AsString() || (this.getUseIconTooltip() ? info?.text : undefined);
  }

  /** The icon's own text follows the texts of the elements that label it. */
  _getAccessibilityAttributes(info: IconInfo): AccessibilityValues {
    if (this.getDecorative()) {
      return { role: 'presentation', hidden: 'true', labelledby: null };
    }
    const role = this.hasListeners('press') ? 'button' : 'img';
    const description = this._getDescription(info);
    // Without labels the description can stand in the attribute itself. With labels it needs an
    // element whose id can be appended to theirs, which is the invisible text.
    if (!this._isLabelled()) {
      return { role, label: description };
    }
    const label = this._getInvisibleText().setText(description);
    return { role, labelledby: { value: label.getId(), append: true } };
  }

  _isLabelled(): boolean {
    // Labels can be named by the icon or point to it from their side; either is enough.
    return (
      this.getAriaLabelledBy().length > 0 || LabelEnablement.getReferencingLabels(this).length > 0
    );
  }

  /**
   * Created when first needed and then kept in the hidden aggregation; the caller sets its text
   * anew each time.
   */
  _getInvisibleText(): InvisibleText {
    let text = this.getAggregation('_invisibleText') as InvisibleText | null;
    if (!text) {
      text = new InvisibleText(this.getId('label'));
      this.setAggregation('_invisibleText', text, true);
    }
    return text;
  }

  override onclick(event: ControlEvent): void {
    // Without a listener the icon is mere decoration for a click, which stays unmarked for the
    // controls around it.
    if (this.hasListeners('press')) {
      event.setMarked();
    }
    this.firePress();
  }

  override onmousedown(): void {
    if (this.hasListeners('press')) {
      this._activeIcon();
    }
  }

  override onmouseup(): void {
    this._deactiveIcon();
  }

  override onmouseout(): void {
    this._deactiveIcon();
  }

  override ontouchstart(): void {
    this.onmousedown();
  }

  override ontouchend(): void {
    // Ends only the pressed look. The press is fired by `onclick`, so firing it here too would
    // give two for one tap.
    this._deactiveIcon();
  }

  override ontouchcancel(): void {
    this._deactiveIcon();
  }

  /** Enter presses at once, Space when it is released. */
  override onkeydown(event: ControlEvent): void {
    const key = event.which;
    if (!keys.includes(key) || event.ctrlKey || event.metaKey) {
      // While Space is held, other keys lose their default action; Tab, for one, doesn't move the
      // focus away before the release.
      if (this._bPressedSpace) {
        event.preventDefault();
      }
      return;
    }

    const isPressable = this.hasListeners('press');
    if (isPressable && (key === Keys.SPACE || key === Keys.ENTER)) {
      event.setMarked();
      this._activeIcon();
    }
    if (key === Keys.ENTER) {
      this.firePress();
    } else if (key === Keys.SPACE) {
      if (isPressable) {
        event.preventDefault(); // no scrolling
      }
      this._bPressedSpace = true;
    } else if (this._bPressedSpace) {
      // Space down, Shift down, Space up: the flag set here makes `onkeyup` skip the press, and
      // the icon already looks released.
      this._bPressedEscapeOrShift = true;
      this._deactiveIcon();
    }
  }

  override onkeyup(event: ControlEvent): void {
    const key = event.which;
    if (key === Keys.ENTER) {
      event.setMarked();
      this._deactiveIcon();
    } else if (key === Keys.SPACE) {
      // Both flags are cleared below, so the outcome is noted first. `_bPressedSpace` isn't asked
      // here: it is the mark that keeps a Space which went down elsewhere from pressing this icon.
      const isCancelled = this._bPressedEscapeOrShift || event.isMarked('pressedElsewhere');
      this._bPressedSpace = false;
      this._bPressedEscapeOrShift = false;
      if (!isCancelled) {
        event.setMarked();
        this._deactiveIcon();
        this.firePress();
      }
    } else if (key === Keys.ESCAPE) {
      // The cancel flag stays set, so when Space is released after Escape, it still doesn't press.
      this._bPressedSpace = false;
    }
  }

  /** The release of a key may go elsewhere: a press often opens something that takes the focus. */
  override onfocusout(): void {
    this._bPressedSpace = false;
    this._bPressedEscapeOrShift = false;
    this._deactiveIcon();
  }

  /**
   * Changes only the element and the style classes, not the properties `color` and
   * `backgroundColor`, from which `_deactiveIcon` later restores the look. An active colour that
   * isn't set leaves its normal one in place.
   */
  _activeIcon(): void {
    const color = this.getActiveColor();
    const backgroundColor = this.getActiveBackgroundColor();
    if (color || backgroundColor) {
      this.getDomRef()?.classList.add('kawUiIconActive');
    }
    if (color) {
      this._addColorClass(color, 'color');
    }
    if (backgroundColor) {
      this._addColorClass(backgroundColor, 'background-color');
    }
  }

  _deactiveIcon(): void {
    // Without active colours there is nothing to restore, so callers needn't know whether the icon
    // was active. Both colours are put back, even if only one was changed.
    if (this.getActiveColor() || this.getActiveBackgroundColor()) {
      this.getDomRef()?.classList.remove('kawUiIconActive');
      this._addColorClass(this.getColor(), 'color');
      this._addColorClass(this.getBackgroundColor(), 'background-color');
    }
  }

  /** Applies a colour: one of the theme as a style class, any other to the icon's own style. */
  _addColorClass(color: string | null | undefined, property: string): this {
    const prefix = colorClasses[property];
    if (!prefix) {
      return this;
    }
    const isNamed = !!color && colorNames.includes(color);
    // The former theme colour isn't known here, so the classes of all names go, or two of them
    // could apply together.
    for (const name of colorNames) {
      this.removeStyleClass(prefix + name);
    }
    // An inline colour would win over the theme class, so a named colour empties it. "#f00" is
    // written as it is, and null removes the property. Before the first rendering there is no
    // element, and only the class is kept.
    this.getDomRef()?.style.setProperty(property, isNamed ? '' : (color ?? ''));
    return isNamed ? this.addStyleClass(prefix + color) : this;
  }
}
export default Icon;
