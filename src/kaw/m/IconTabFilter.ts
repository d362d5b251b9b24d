import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Icon } from '../ui/core/Icon.ts';
import { Item } from '../ui/core/Item.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import BadgeEnabler, { type BadgeOperations } from './BadgeEnabler.ts';
import type { IconTabHeader } from './IconTabHeader.ts';
import type { Image } from './Image.ts';
import ImageHelper from './ImageHelper.ts';
import type { Side } from './iconTabs/fitTabs.ts';
import { TabBadges } from './iconTabs/TabBadges.ts';
import { TabPopover } from './iconTabs/TabPopover.ts';
import tabTree, { type TabItem } from './iconTabs/tabTree.ts';
import type { BadgeState } from './library.ts';
import getText from './shared/getText.ts';
import './library.ts';

/** These show in the strip alone, so the content of a bar is not rendered for them. */
// biome-ignore format: one list
const LIGHT_PROPERTIES = new Set([
  'text', 'count', 'icon', 'iconColor', 'iconDensityAware', 'design', 'showAll', 'textDirection',
]);

const DRAG_OVER = 'kawMITHDragOver';

export interface IconTabFilter extends BadgeOperations {}

/**
 * A tab, with the content that a bar shows for it and its sub-tabs. The overflow buttons of a header
 * are tabs too, and so are the rows of the popover lists: copies of the tabs that they offer.
 */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: BadgeEnabler adds these
export class IconTabFilter extends Item {
  static {
    declareClass(this, 'kaw.m.IconTabFilter', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.m.IconTab', 'kaw.m.IBadge'],
        properties: {
          count: { type: 'string', defaultValue: '' },
          icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          iconColor: { type: 'kaw.ui.core.IconColor', defaultValue: 'Default' },
          iconDensityAware: { type: 'boolean', defaultValue: true },
          /** Whether the text stands below the icon or beside it. */
          design: { type: 'kaw.m.IconTabDesign', defaultValue: 'Vertical' },
          /** The tab stands for all others together: its count takes the place of the icon. */
          showAll: { type: 'boolean', defaultValue: false },
          visible: { type: 'boolean', defaultValue: true },
          /** With Auto, a tab that has sub-tabs and nothing to show only opens their list. */
          interactionMode: { type: 'kaw.m.IconTabFilterInteractionMode', defaultValue: 'Auto' },
        },
        defaultAggregation: 'content',
        aggregations: {
          content: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'content' },
          items: { type: 'kaw.m.IconTab', multiple: true, singularName: 'item' },
          _expandIcon: { type: 'kaw.ui.core.Icon', multiple: false, visibility: 'hidden' },
          _expandButtonBadge: {
            type: 'kaw.m.IconTabFilterExpandButtonBadge',
            multiple: false,
            visibility: 'hidden',
          },
        },
      },
    });
    BadgeEnabler.call(this.prototype);
  }

  declare _badges: TabBadges;
  /** Made at the first opening. */
  declare _popover: TabPopover | undefined;
  declare _oImageControl: Icon | Image | undefined;
  /** Of an overflow button. */
  declare _overflowSide: Side | undefined;
  /** These two link a tab and its copy in a list. */
  declare _oCloneInList: IconTabFilter | undefined;
  declare _oRealItem: TabItem | undefined;

  constructor(...args: Arguments<IconTabFilter>) {
    super(...args);
  }

  override init(): void {
    this._badges = new TabBadges(this);
    this.initBadgeEnablement({
      style: 'Attention',
      selector: { selector: '.kawMITBBadgeHolder' },
      reportsUnseen: true,
    });
  }

  override exit(): void {
    const real = this._getRealTab();
    if (real._oCloneInList === this) {
      real._oCloneInList = undefined;
    }
    this._oCloneInList?.destroy();
    this._oImageControl?.destroy();
    this._badges.stopHiding();
  }

  override setProperty(name: string, value: unknown, suppressInvalidate?: boolean): this {
    const isLight = LIGHT_PROPERTIES.has(name);
    const before = this.getProperty(name);
    const parent = this.getParent();

    super.setProperty(name, value, isLight || suppressInvalidate);
    this._oCloneInList?.setProperty(name, this.getProperty(name));
    const isDrawn = tabTree.isHeader(parent) || !!this._oRealItem;
    if (isLight && isDrawn && !suppressInvalidate && before !== this.getProperty(name)) {
      parent?.invalidate();
    }
    return this;
  }

  /** A tab is rendered by its header, and its content by the bar. */
  override invalidate(): void {
    const parent = this.getParent();
    if (tabTree.isHeader(parent)) {
      parent._invalidateWithBar();
    } else {
      parent?.invalidate();
    }
  }

  // relatives

  _getRealTab(): IconTabFilter {
    return tabTree.isFilter(this._oRealItem) ? this._oRealItem : this;
  }

  _getRootTab(): IconTabFilter {
    return tabTree.ancestorsOf(this).at(-1) ?? this._getRealTab();
  }

  _getNestedLevel(): number {
    return tabTree.levelOf(this);
  }

  _getIconTabHeader(): IconTabHeader | undefined {
    return tabTree.headerOf(this);
  }

  _getAllSubItems(): TabItem[] {
    return tabTree.flatten(tabTree.itemsOf(this));
  }

  _getAllSubFilters(): IconTabFilter[] {
    return this._getAllSubItems().filter(tabTree.isFilter);
  }

  _getNonEmptyKey(): string {
    return this.getKey() || this._getRealTab().getId();
  }

  // the list

  _hasList(): boolean {
    return !!this._overflowSide || this.getItems().length > 0;
  }

  _expandButtonPress(): void {
    if (this.getEnabled() && this._hasList()) {
      this.focus();
      this._popover ??= new TabPopover(this);
      this._popover.open();
    }
  }

  override onkawdown(event: ControlEvent): void {
    if (this.getEnabled() && this._hasList()) {
      event.preventDefault();
      event.stopImmediatePropagation();
      this._expandButtonPress();
    }
  }

  /** The way on from the last tab of the strip leads into the overflow, as does the way back from the first. */
  override onkawnext(event: ControlEvent): void {
    if (this._overflowSide === 'end') {
      this.onkawdown(event);
    }
  }

  override onkawprevious(event: ControlEvent): void {
    if (this._overflowSide === 'start') {
      this.onkawdown(event);
    }
  }

  // dragging

  override ondragover(event: ControlEvent): void {
    this.getDomRef()?.classList.toggle(DRAG_OVER, this._isDropPossible(event));
  }

  override onlongdragover(event: ControlEvent): void {
    if (this._isDropPossible(event)) {
      this._expandButtonPress();
    }
  }

  override ondragleave(): void {
    this.getDomRef()?.classList.remove(DRAG_OVER);
  }

  override ondrop(): void {
    this.ondragleave();
  }

  _isDropPossible(event: ControlEvent): boolean {
    return !!this._getIconTabHeader()?._reordering.canTake(this, event);
  }

  // parts

  onBadgeUpdate(_value: string, state: BadgeState, badgeId: string): void {
    this._badges.onUpdate(state, badgeId);
  }

  getAriaLabelBadgeText(): string {
    return getText('ICONTABFILTER_BADGE');
  }

  /** A tab has no rendering of its own, after which its badge would come back. */
  _onAfterParentRendering(): void {
    this._badge?.attach();
    this._badges.updateExpandBadge();
  }

  _getImageControl(classes: string[]): Icon | Image | undefined {
    const src = this.getIcon();
    if (src) {
      this._oImageControl = ImageHelper.getImageControl(
        this.getId('icon'),
        this._oImageControl,
        this._getIconTabHeader() ?? this,
        { src, densityAware: this.getIconDensityAware(), useIconTooltip: false },
        classes,
      );
    } else {
      this._oImageControl?.destroy();
      this._oImageControl = undefined;
    }
    return this._oImageControl;
  }

  _getExpandIcon(): Icon {
    let icon = this.getAggregation('_expandIcon');
    if (!icon) {
      icon = new Icon(this.getId('expandIcon'), {
        src: 'kaw-icon://slim-arrow-down',
        noTabStop: true,
        press: () => this._expandButtonPress(),
      }).addStyleClass('kawMITBFilterExpandIcon');
      this.setAggregation('_expandIcon', icon, true);
    }
    return icon.setAggregation('tooltip', getText('ICONTABHEADER_OVERFLOW_MORE'), true);
  }
}

export default IconTabFilter;
