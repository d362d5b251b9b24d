/** The children of a toolbar that are in its overflow area, and the popover that shows them. */
import type { Event } from '../../ui/base/Event.ts';
import type { Control } from '../../ui/core/Control.ts';
import finishTypingBelow from '../../ui/core/element/finishTypingBelow.ts';
import focusedElement from '../../ui/core/element/focusedElement.ts';
import type { OverflowToolbar } from '../OverflowToolbar.ts';
import type { OverflowToolbarAssociativePopover } from '../OverflowToolbarAssociativePopover.ts';
import Controls from '../OverflowToolbarAssociativePopoverControls.ts';
import type { ControlConfig } from './configs.ts';
import priorities from './priorities.ts';

export class OverflowArea {
  private readonly toolbar: OverflowToolbar;
  private readonly held = new Map<Control, ControlConfig | undefined>();
  private popover: OverflowToolbarAssociativePopover | undefined;

  constructor(toolbar: OverflowToolbar) {
    this.toolbar = toolbar;
  }

  isOpen(): boolean {
    return this.popover?.isOpen() ?? false;
  }

  /** Whether somebody is in a field there, or in what that has opened. Buttons may go back to the toolbar. */
  isInUse(): boolean {
    const focused = focusedElement();
    const isInField = !!focused && focused !== this.popover && !focused.isA('kaw.m.Button');
    return isInField && !!this.popover?.oPopup._isShown();
  }

  open(controls: Control[]): void {
    this.take(controls);
    this.popover ??= this.createPopover();
    this.popover.setAssociatedContent(controls);
    this.popover.openBy(this.toolbar._getOverflowButton());
  }

  close(): void {
    if (this.isOpen()) {
      this.popover?.close();
    }
  }

  /** Prepares those of the controls for the area that it doesn't hold yet. An open one shows them. */
  take(controls: Control[]): void {
    for (const control of controls.filter((candidate) => !this.held.has(candidate))) {
      // the field is shown again when the area opens, and keeps no text until then
      finishTypingBelow(control);
      const config = Controls.getControlConfig(control);
      this.held.set(control, config);
      config?.preProcess?.(control);
      for (const name of config?.listenForEvents ?? []) {
        control.attachEvent(name, this.onInteraction, this);
      }
    }
    if (this.isInUse()) {
      this.popover?.setAssociatedContent(controls);
    }
  }

  /** Closes the area and gives all its controls back. */
  release(): void {
    this.close();
    this.popover?.setAssociatedContent([]);
    for (const [control, config] of this.held) {
      for (const name of config?.listenForEvents ?? []) {
        control.detachEvent(name, this.onInteraction, this);
      }
      config?.postProcess?.(control);
    }
    this.held.clear();
  }

  private onInteraction(event: Event): void {
    if (priorities.closesOverflow(event.getSource() as Control)) {
      this.closeAfterChildren();
    }
  }

  /** What a press has opened stands at its button, and would close together with the area. */
  private closeAfterChildren(): void {
    const [opened] = this.popover?.oPopup._getOpenChildren() ?? [];
    if (opened) {
      opened.attachEventOnce('closed', () => this.closeAfterChildren());
    } else {
      this.close();
    }
  }

  private createPopover(): OverflowToolbarAssociativePopover {
    const Popover = kaw.ui.requireSync('kaw/m/OverflowToolbarAssociativePopover');
    const popover = new Popover(this.toolbar.getId('popover'));
    popover.attachBeforeClose(() => this.toolbar._onAreaClosing());
    popover.attachAfterClose(() => this.toolbar._onAreaClosed());
    this.toolbar.setAggregation('_popover', popover, true);
    return popover;
  }
}

export default OverflowArea;
