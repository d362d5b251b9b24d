/*
 * Keeps a panel's expanded state and its display in step, whether the change comes from code or
 * from the user. User actions go through `_toggleByUser`, which marks them and then calls
 * `setExpanded` like any other caller; that starts the animation, turns the arrow and fires
 * `expand`. No rendering happens until the animation has ended. The control that shows the arrow
 * is a button beside a header toolbar and otherwise a mere icon, because then the whole header is
 * the button.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import { Icon } from '../ui/core/Icon.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import { Button } from './Button.ts';
import PanelRenderer from './PanelRenderer.ts';
import pixels from './popup/pixels.ts';
import animation from './shared/animation.ts';
import getText from './shared/getText.ts';

/** Content below a header, by which the user may fold it away. */
export class Panel extends Control {
  static {
    declareClass(this, 'kaw.m.Panel', {
      metadata: {
        library: 'kaw.m',
        properties: {
          headerText: { type: 'string', defaultValue: '' },
          expandable: { type: 'boolean', defaultValue: false },
          /** Counts only for a panel that is expandable. */
          expanded: { type: 'boolean', defaultValue: false },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: '100%' },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: 'auto' },
        },
        defaultAggregation: 'content',
        aggregations: {
          content: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'content' },
          /** Takes the place of the header text. */
          headerToolbar: { type: 'kaw.m.Toolbar', multiple: false },
        },
        events: {
          expand: {
            parameters: {
              expand: { type: 'boolean' },
              triggeredByInteraction: { type: 'boolean' },
            },
          },
        },
      },
      renderer: PanelRenderer,
    });
  }

  constructor(...args: Arguments<Panel>) {
    super(...args);
  }

  declare _oExpandButton: Button | Icon | undefined;
  declare _bInteractiveExpand: boolean;
  declare _cancelAnimation: (() => void) | undefined;

  override exit(): void {
    this._cancelAnimation?.();
  }

  setExpanded(value: boolean | null | undefined): this {
    const before = this.getExpanded();
    // The mark is read and cleared before anything else happens. If a handler of `expand` calls
    // `setExpanded` itself, that call is therefore reported as not triggered by the user.
    const triggeredByInteraction = !!this._bInteractiveExpand;
    this._bInteractiveExpand = false;
    // The value is read back, since the argument may be null or undefined and the comparison needs
    // the state that really holds. Rendering is suppressed so that the animation can run on the
    // existing elements.
    const expand = this.setProperty('expanded', value, true).getExpanded();
    // For a panel that is not expandable the property is still stored, but nothing moves and no
    // event is fired.
    if (expand !== before && this.getExpandable()) {
      this._toggleExpandCollapse();
      this._toggleButtonIcon();
      this.fireExpand({ expand, triggeredByInteraction });
    }
    return this;
  }

  override onBeforeRendering(): void {
    const needsButton = !!this.getHeaderToolbar();
    // Also true when there is no control yet. If a toolbar is added later, the `Icon` is not a
    // `Button`, so it is destroyed and replaced; the same holds the other way round.
    if (this.getExpandable() && !(this._oExpandButton instanceof (needsButton ? Button : Icon))) {
      this._oExpandButton?.destroy();
      this._oExpandButton = this._createExpandButton();
    }
    this._toggleButtonIcon();
  }

  /** Of a height that the panel is given, the content has what the header leaves. */
  override onAfterRendering(): void {
    const content = this.getDomRef('content');
    const header = pixels.heightOf(content?.previousElementSibling);
    // The renderer gives the content the full height of the panel, which is corrected here once
    // the header can be measured: at a height of 200px and a header of 48 pixels the content gets
    // `calc(100% - 48px)`, or 152. For 'auto' `parseFloat` yields NaN, and the comparison fails.
    if (header && Number.parseFloat(this.getHeight()) > 0) {
      pixels.write(content, { height: `calc(100% - ${header}px)` });
    }
  }

  /**
   * A header toolbar has controls of its own, so tapping it must not fold the panel; there the
   * expand button does this.
   */
  override ontap({ target }: ControlEvent): void {
    if (
      this.getExpandable() &&
      !this.getHeaderToolbar() &&
      this.getDomRef('header')?.contains(target)
    ) {
      this._toggleByUser();
    }
  }

  override onkawselect(event: ControlEvent): void {
    // Only the header itself counts, not an element inside it. `contains` is also true for the
    // node itself, so the call of `ontap` below passes its check and applies the same conditions
    // as a tap.
    if (event.target === this.getDomRef('header')) {
      event.preventDefault();
      this.ontap(event);
    }
  }

  _toggleByUser(): void {
    this._bInteractiveExpand = true;
    this.setExpanded(!this.getExpanded());
  }

  /** The content shows for as long as the animation runs, either way. */
  _toggleExpandCollapse(): void {
    const content = this.getDomRef('content');
    // When the user toggles again during an animation, the end of the former one must no longer
    // remove the class and invalidate the panel.
    this._cancelAnimation?.();
    if (content) {
      // Clears the 'none' that the renderer writes for a collapsed panel. After the animation the
      // invalidation leads to a rendering, which writes the `display` that fits the final state.
      content.style.display = '';
      this.addStyleClass('kawMPanelAnimating');
      this._cancelAnimation = animation.whenEnded(content, () => {
        this.removeStyleClass('kawMPanelAnimating').invalidate();
      });
    }
  }

  _toggleButtonIcon(): void {
    const control = this._oExpandButton;
    const icon = `kaw-icon://slim-arrow-${this.getExpanded() ? 'down' : 'right'}`;
    control
      ?.setProperty(control instanceof Button ? 'icon' : 'src', icon)
      .setTooltip(getText('PANEL_ICON'));
  }

  _createExpandButton(): Button | Icon {
    const control = this.getHeaderToolbar()
      ? new Button(this.getId('expandButton'), {
          type: 'Transparent',
          press: () => this._toggleByUser(),
        })
      : new Icon();
    if (control instanceof Button) {
      // The panel adds these attributes from outside the button's own renderer, so they are
      // written after each rendering of the button. An `Icon` needs none, as the header element
      // carries the state in that case.
      control.addDelegate({
        onAfterRendering: () =>
          control
            .$()
            .attr({ 'aria-expanded': this.getExpanded(), 'aria-controls': this.getId('content') }),
      });
    }
    this.addDependent(control);
    return control;
  }
}

export default Panel;
