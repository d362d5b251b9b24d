import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { AccessibilityInfo, Control } from '../ui/core/Control.ts';
import EnabledPropagator, { type PropagatesEnabled } from '../ui/core/EnabledPropagator.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import { BarBase } from './BarBase.ts';
import { Button } from './Button.ts';
import type { ToolbarDesign } from './library.ts';
import type { Title } from './Title.ts';
import ToolbarRenderer from './ToolbarRenderer.ts';
import arrowKeys from './toolbar/arrowKeys.ts';
import keepWidthLimits from './toolbar/keepWidthLimits.ts';
import shrinking from './toolbar/shrinking.ts';

export interface Toolbar extends PropagatesEnabled {}

/** A row of controls. Those with a relative width shrink when room runs out; arrow keys lead through them. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the static block adds the members
export class Toolbar extends BarBase {
  /** Style class of a child that may shrink. */
  static readonly shrinkClass = shrinking.CLASS;
  static readonly checkShrinkable = shrinking.checkShrinkable;
  static readonly isRelativeWidth = shrinking.isRelativeWidth;

  static {
    declareClass(this, 'kaw.m.Toolbar', {
      metadata: {
        library: 'kaw.m',
        properties: {
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
          /** The toolbar can be pressed as a whole. */
          active: { type: 'boolean', defaultValue: false },
          /** Counts for the content too. */
          enabled: { type: 'boolean', defaultValue: true },
          design: { type: 'kaw.m.ToolbarDesign', defaultValue: 'Auto' },
          style: { type: 'kaw.m.ToolbarStyle', defaultValue: 'Standard' },
        },
        defaultAggregation: 'content',
        aggregations: {
          content: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'content' },
          _activeButton: { type: 'kaw.m.Button', multiple: false, visibility: 'hidden' },
        },
        events: { press: { parameters: { srcControl: { type: 'kaw.ui.core.Element' } } } },
      },
      renderer: ToolbarRenderer,
    });
    EnabledPropagator.call(this.prototype);
  }

  constructor(...args: Arguments<Toolbar>) {
    super(...args);
  }

  declare _autoDesign: ToolbarDesign | undefined;

  override onAfterRendering(): void {
    this._checkContents(this.getContent());
  }

  /** With `onlyForAuto` a container says which design Auto stands for, and the property stays. */
  setDesign(design: ToolbarDesign | null | undefined, onlyForAuto = false): this {
    if (!onlyForAuto) {
      return this.setProperty('design', design);
    }
    this._autoDesign = design ?? undefined;
    return this;
  }

  getActiveDesign(): ToolbarDesign {
    const design = this.getDesign();
    return design === 'Auto' ? (this._autoDesign ?? design) : design;
  }

  /** The first visible title among the content. */
  getTitleControl(): Title | undefined {
    return this.getContent().find(
      (child): child is Title => child.isA('kaw.m.Title') && child.getVisible(),
    );
  }

  getTitleId(): string {
    return this.getTitleControl()?.getId() ?? '';
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    return { children: this.getContent().filter((child) => child.getVisible()) };
  }

  override getFocusDomRef(): HTMLElement | null {
    return this.getActive() ? this._getActiveButton().getDomRef() : super.getFocusDomRef();
  }

  /** A tap on a child that has handled it is not one on the toolbar. */
  override ontap(event: ControlEvent): void {
    if (this.getActive() && this.getEnabled() && !event.isMarked()) {
      event.setMarked();
      this.focus();
      this.firePress({ srcControl: event.srcControl });
    }
  }

  override onkeydown(event: ControlEvent): void {
    this._handleKeyNavigation(event);
  }

  _handleKeyNavigation(event: ControlEvent): void {
    if (this.getDomRef()?.contains(document.activeElement)) {
      arrowKeys.moveFocus(event, this._getToolbarInteractiveControls());
    }
  }

  _getToolbarInteractiveControls(): Control[] {
    return this.getContent().filter(arrowKeys.isInteractive);
  }

  /** Takes the focus and the keys for an active toolbar. */
  _getActiveButton(): Button {
    let button = this.getAggregation('_activeButton');
    if (!button) {
      button = new Button(`kawMTBActiveButton${this.getId()}`).addStyleClass('kawMTBActiveButton');
      button.attachPress(() => this.firePress({ srcControl: this }));
      button.addDelegate({
        onfocusin: () => this.addStyleClass('kawMTBFocused'),
        onfocusout: () => this.removeStyleClass('kawMTBFocused'),
      });
      this.setAggregation('_activeButton', button, true);
    }
    return button;
  }

  /** Lets those of the children shrink that may, within the limits of their layout data. */
  _checkContents(children: Control[]): void {
    for (const child of children) {
      shrinking.checkShrinkable(child);
      keepWidthLimits(child);
    }
  }
}

export default Toolbar;
