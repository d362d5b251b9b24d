/*
 * Keeps the toolbar's content as a list of ids in an association instead of owning the controls.
 * Reading turns the ids back into controls through toControls, which drops those that no longer
 * resolve. Changes go through the three underscore methods, which work on that list alone.
 * Removing or destroying the content therefore never destroys a control.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import { Element } from '../ui/core/Element.ts';
import { OverflowToolbar } from './OverflowToolbar.ts';
import OverflowToolbarRenderer from './OverflowToolbarRenderer.ts';

/** An overflow toolbar that shows controls which belong to somebody else, as the buttons of a dialog. */
export class AssociativeOverflowToolbar extends OverflowToolbar {
  static {
    declareClass(this, 'kaw.m.AssociativeOverflowToolbar', {
      metadata: {
        library: 'kaw.m',
        associations: {
          /** Stands in for the aggregation, whose settings and accessors lead here. */
          _content: { type: 'kaw.ui.core.Control', multiple: true, visibility: 'hidden' },
        },
      },
      renderer: OverflowToolbarRenderer,
    });
  }

  constructor(...args: Arguments<AssociativeOverflowToolbar>) {
    super(...args);
  }

  /** Controls that were destroyed are left out. */
  override getContent(): Control[] {
    return toControls(this.getAssociation('_content', []));
  }

  /** The controls live on. */
  override destroyContent(): this {
    this.removeAllContent();
    return this;
  }

  override indexOfContent(child: Control): number {
    return this.getContent().indexOf(child);
  }

  override _insertContent(child: Control, index: number): void {
    // The child goes out first, so it is never listed twice, and the index counts without it: in
    // A, B, C, moving A to 2 gives B, C, A.
    this.removeContent(child);
    const children = this._removeAllContent();
    // A negative index means the front, and one past the end appends.
    children.splice(Math.max(0, index), 0, child);
    for (const control of children) {
      this.addAssociation('_content', control);
    }
  }

  override _removeContent(child: Control | string | number): Control | null {
    const id = this.removeAssociation(
      '_content',
      typeof child === 'number' ? this.getContent()[child] : child,
    );
    return toControls(id ? [id] : [])[0] ?? null;
  }

  override _removeAllContent(): Control[] {
    return toControls(this.removeAllAssociation('_content'));
  }
}

function toControls(ids: string[]): Control[] {
  return ids
    .map((id) => Element.getElementById(id))
    .filter((element) => element instanceof Control);
}

export default AssociativeOverflowToolbar;
