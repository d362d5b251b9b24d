import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { ManagedObject } from '../ui/base/ManagedObject.ts';
import { Control } from '../ui/core/Control.ts';
import finishTypingBelow from '../ui/core/element/finishTypingBelow.ts';
import isWithin from '../ui/core/element/isWithin.ts';
import { RenderManager } from '../ui/core/RenderManager.ts';
import IconTabBarRenderer from './IconTabBarRenderer.ts';
import { IconTabHeader } from './IconTabHeader.ts';
import headerMetadata from './iconTabs/headerMetadata.ts';
import './library.ts';

/** A strip of tabs above the content of the selected one. */
export class IconTabBar extends Control {
  static {
    declareClass(this, 'kaw.m.IconTabBar', {
      metadata: {
        library: 'kaw.m',
        properties: {
          ...headerMetadata.properties,
          /** With a key that no tab has, the first one is selected at the next rendering. */
          selectedKey: { type: 'string', defaultValue: '' },
          /** A press on the selected tab hides the content, and shows it again. */
          expandable: { type: 'boolean', defaultValue: true },
          expanded: { type: 'boolean', defaultValue: true },
          upperCase: { type: 'boolean', defaultValue: false },
          stretchContentHeight: { type: 'boolean', defaultValue: false },
          applyContentPadding: { type: 'boolean', defaultValue: true },
          backgroundDesign: { type: 'kaw.m.BackgroundDesign', defaultValue: 'Solid' },
        },
        defaultAggregation: 'items',
        aggregations: {
          items: {
            type: 'kaw.m.IconTab',
            multiple: true,
            singularName: 'item',
            forwarding: { getter: '_getIconTabHeader', aggregation: 'items', forwardBinding: true },
          },
          /** Shown for the tabs that have none of their own. */
          content: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'content' },
          _header: { type: 'kaw.m.IconTabHeader', multiple: false, visibility: 'hidden' },
        },
        events: headerMetadata.events,
      },
      renderer: IconTabBarRenderer,
    });
  }

  declare _header: IconTabHeader;
  /** Set by an object header, which renders the header itself. */
  declare _bHideHeader: boolean | undefined;
  /** A selection by code fires `select` too. */
  declare _bFireSelectEvent: boolean | undefined;

  constructor(...args: Arguments<IconTabBar>) {
    super(...args);
  }

  override init(): void {
    this._header = new IconTabHeader(this.getId('header'));
    this.setAggregation('_header', this._header, true);
  }

  setSelectedKey(key: string | null | undefined): this {
    this._header.setSelectedKey(key);
    return this;
  }

  override setProperty(name: string, value: unknown, suppressInvalidate?: boolean): this {
    const isOfHeader = Object.hasOwn(headerMetadata.properties, name);
    if (isOfHeader) {
      this._header.setProperty(name, value, suppressInvalidate);
    }
    return super.setProperty(name, value, isOfHeader || suppressInvalidate);
  }

  /** An object header renders the header of its bar itself, and the two must agree. */
  override invalidate(origin?: ManagedObject): void {
    const parent = this.getParent();
    if (parent?.isA('kaw.m.ObjectHeader')) {
      parent.invalidate(this);
    } else {
      super.invalidate(origin);
    }
  }

  override onBeforeRendering(): void {
    this._header._selection.verify();
  }

  _getIconTabHeader(): IconTabHeader {
    return this._header;
  }

  _getShownContent(): Control[] {
    const own = this._header.oSelectedItem?.getContent() ?? [];
    if (!this.getExpanded()) {
      return [];
    }
    return own.length > 0 ? own : this.getContent();
  }

  /** These two change the document at once, and leave the header as it is. */
  _toggleExpandCollapse(expand = !this.getExpanded()): void {
    this.setProperty('expanded', expand, true);
    const isExpanded = this.getExpanded();

    this.getDomRef('containerContent')?.classList.toggle('kawMITBContentClosed', !isExpanded);
    this.getDomRef('content')?.style.setProperty('display', isExpanded ? '' : 'none');
    this._rerenderContent(this._getShownContent());
    this._header._selection.mark(true);
  }

  /** What is being typed into a tab that goes counts: a page that turns the tab by its address has nobody leave it. */
  _rerenderContent(controls: Control[]): void {
    const element = this.getDomRef('content');
    if (!element) {
      return;
    }
    finishTypingBelow(
      this,
      undefined,
      (_, field) => !controls.some((each) => isWithin(field, each)),
    );
    const rm = new RenderManager();
    try {
      for (const control of controls) {
        rm.renderControl(control);
      }
      rm.flush(element);
    } finally {
      rm.destroy();
    }
  }
}

export default IconTabBar;
