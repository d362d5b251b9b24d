/*
 * Defines the element that stands between tabs and can be drawn in two places, as a div in the
 * strip or as a list item in a select list. Both ways in open their tag and leave it unfinished,
 * so that a shared last step can add classes, role and content and close it. Whether an icon is
 * set decides between a plain line and an image. The image control is kept from one rendering to
 * the next.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Element } from '../ui/core/Element.ts';
import type { Icon } from '../ui/core/Icon.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { Image } from './Image.ts';
import ImageHelper from './ImageHelper.ts';
import tabTree, { type TabItem } from './iconTabs/tabTree.ts';
import getText from './shared/getText.ts';
import './library.ts';

/** A line between tabs, or an icon that leads from one step of a process to the next. */
export class IconTabSeparator extends Element {
  static {
    declareClass(this, 'kaw.m.IconTabSeparator', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.m.IconTab'],
        designtime: 'kaw/m/designtime/IconTabSeparator.designtime',
        properties: {
          icon: { type: 'kaw.ui.core.URI', group: 'Misc', defaultValue: '' },
          visible: { type: 'boolean', group: 'Behavior', defaultValue: true },
          iconDensityAware: { type: 'boolean', group: 'Appearance', defaultValue: true },
        },
      },
    });
  }

  /** Of a copy in a popover list. */
  declare _oRealItem: TabItem | undefined;
  /**
   * Stays undefined until an icon is first drawn; after that it is handed back to the helper at
   * each rendering with an icon.
   */
  declare _oImageControl: Icon | Image | undefined;

  constructor(...args: Arguments<IconTabSeparator>) {
    super(...args);
  }

  override exit(): void {
    // The metadata declares no aggregation for the image, so it is destroyed by hand here.
    this._oImageControl?.destroy();
  }

  /**
   * An original has no _oRealItem and returns itself, so callers need not ask whether they hold a
   * copy.
   */
  _getRealTab(): TabItem {
    return this._oRealItem ?? this;
  }

  render(rm: RendererInterface): void {
    rm.openStart('div', this).class('kawMITBItem');
    this._renderRest(rm, 'div');
  }

  /** The padding is in rem. */
  renderInSelectList(rm: RendererInterface, padding: number): void {
    rm.openStart('li', this).class('kawMITBSelectItem');
    // Only a plain line is indented here. A padding of 0 writes no style.
    if (padding && !this.getIcon()) {
      rm.style('padding-left', `${padding}rem`);
    }
    this._renderRest(rm, 'li');
  }

  /**
   * Needs a start tag that is still open, and closes it with the same tag name: a caller that
   * opened "li" must pass "li".
   */
  _renderRest(rm: RendererInterface, tag: string): void {
    const src = this.getIcon();
    rm.class('kawMITBSep');
    if (!src) {
      rm.class('kawMITBSepLine').accessibilityState({ role: 'separator' }).openEnd().close(tag);
      return;
    }

    this._oImageControl = ImageHelper.getImageControl(
      this.getId('icon'),
      this._oImageControl,
      tabTree.headerOf(this) ?? this,
      { src, densityAware: this.getIconDensityAware(), useIconTooltip: false },
      ['kawMITBSepIcon'],
    );
    rm.accessibilityState({ role: 'img', label: getText('ICONTABBAR_NEXTSTEP') }).openEnd();
    rm.renderControl(this._oImageControl).close(tag);
  }
}

export default IconTabSeparator;
