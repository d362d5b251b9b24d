/*
 * A list whose role can be changed from "list" to another, and which tells screen readers how many
 * groups it has. The role decides how rows are counted: within their group for "list", through the
 * whole list otherwise. The base class calls the hooks here after rendering and when rows come or
 * go.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import { ListBase } from './ListBase.ts';
import ListRenderer from './ListRenderer.ts';
import getText from './shared/getText.ts';

/** Rows one below the other. */
export class List extends ListBase {
  static {
    declareClass(this, 'kaw.m.List', {
      metadata: {
        library: 'kaw.m',
        properties: { backgroundDesign: { type: 'kaw.m.BackgroundDesign', defaultValue: 'Solid' } },
      },
      renderer: ListRenderer,
    });
  }

  declare _sAriaRole: string | undefined;
  declare _oInvisibleGroupText: InvisibleText | undefined;

  constructor(...args: Arguments<List>) {
    super(...args);
  }

  override exit(): void {
    super.exit();
    // The text was moved to the static area and is no child of the list, so it has to be destroyed
    // by hand.
    this._oInvisibleGroupText?.destroy();
  }

  override getAriaRole(): string {
    return this._sAriaRole ?? 'list';
  }

  /** Lists of suggestions are a "listbox". */
  applyAriaRole(role: string): void {
    this._sAriaRole = role;
    // The role decides whether rows are counted by group, so positions counted under the old role
    // no longer hold.
    this._positions.reset();
  }

  override _hasNestedGrouping(): boolean {
    return this.getAriaRole() === 'list';
  }

  override _skipGroupHeaderFocus(): boolean {
    return (
      this.getAriaRole() === 'listbox' &&
      !!new URLSearchParams(window.location.search).get('kaw-ui-xx-list-skip-group-header-focus')
    );
  }

  override _updateInvisibleGroupText(): void {
    const isNested = this._hasNestedGrouping();
    // The root is missing before the first rendering; there is then nothing to describe yet.
    const root =
      this.isGrouped() && (isNested || this._skipGroupHeaderFocus()) && this.getNavigationRoot();
    if (!root) {
      return;
    }
    const groups = this._positions.getGroupCount();
    this._oInvisibleGroupText ??= new InvisibleText().toStatic();
    // With 3 groups, a "list" passes 3 and its size, a "listbox" only the 3.
    this._oInvisibleGroupText.setText(
      isNested
        ? getText('LIST_ROLE_LIST_GROUP_DESCRIPTION', groups, this.getSize())
        : getText('LIST_ROLE_LISTBOX_GROUP_DESCRIPTION', groups),
    );
    root.setAttribute('aria-describedby', this._oInvisibleGroupText.getId());
  }
}
export default List;
