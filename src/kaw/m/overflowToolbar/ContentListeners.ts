/** Listens to the children of an overflow toolbar for what may change their widths. */
import type { Event } from '../../ui/base/Event.ts';
import type { Control } from '../../ui/core/Control.ts';
import type { OverflowToolbar } from '../OverflowToolbar.ts';
import Controls from '../OverflowToolbarAssociativePopoverControls.ts';

export class ContentListeners {
  private readonly toolbar: OverflowToolbar;

  constructor(toolbar: OverflowToolbar) {
    this.toolbar = toolbar;
  }

  add(child: Control): void {
    child.attachEvent('_change', this.onPropertyChange, this);
    for (const name of Controls.getControlConfig(child)?.invalidationEvents ?? []) {
      child.attachEvent(name, this.onSizeChange, this);
    }
    this.announceIfFlexible(child);
  }

  remove(child: Control): void {
    child.detachEvent('_change', this.onPropertyChange, this);
    for (const name of Controls.getControlConfig(child)?.invalidationEvents ?? []) {
      child.detachEvent(name, this.onSizeChange, this);
    }
  }

  private onPropertyChange(event: Event): void {
    const child = event.getSource() as Control;
    const name: string = event.getParameter('name');
    const isUnrelated = Controls.getControlConfig(child)?.noInvalidationProps.includes(name);
    if (name === 'visible' || (child.getVisible() && !isUnrelated)) {
      this.onSizeChange(event);
    }
  }

  private onSizeChange(event: Event): void {
    const child = event.getSource() as Control;
    if (this.toolbar.indexOfContent(child) < 0) {
      // the copy of a child comes with its listeners
      this.remove(child);
    } else if (!this.toolbar._layout.isRunning) {
      this.announceIfFlexible(child);
      this.toolbar._resetAndInvalidateToolbar();
    }
  }

  /** Such a child takes what room it gets: whoever sizes the toolbar by its content has to let go. */
  private announceIfFlexible(child: Control): void {
    if (child.getVisible() && child.isA('kaw.m.IOverflowToolbarFlexibleContent')) {
      this.toolbar.fireEvent('_contentSizeChange', { contentSize: null });
    }
  }
}

export default ContentListeners;
