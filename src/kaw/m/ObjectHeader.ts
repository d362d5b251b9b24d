import isSafeUrl from '../base/security/isSafeUrl.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { ManagedObjectWatcher } from '../ui/base/ManagedObjectWatcher.ts';
import { Control } from '../ui/core/Control.ts';
import Device from '../ui/Device.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { IconTabBar } from './IconTabBar.ts';
import type { BackgroundDesign } from './library.ts';
import ObjectHeaderRenderer from './ObjectHeaderRenderer.ts';
import type { ObjectMarker } from './ObjectMarker.ts';
import { HeaderParts } from './objectHeader/HeaderParts.ts';
import ariaAssociations from './shared/ariaAssociations.ts';
import pressKeys from './shared/pressKeys.ts';
import './library.ts';

const text = { type: 'string', defaultValue: '' } as const;
const flag = { type: 'boolean', defaultValue: false } as const;
const address = { type: 'kaw.ui.core.URI', defaultValue: null } as const;
const direction = { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' } as const;
const press = { parameters: { domRef: { type: 'object' } } } as const;

/** The head of a business object's page: its title, icon and number, with attributes and statuses. */
export class ObjectHeader extends Control {
  static {
    declareClass(this, 'kaw.m.ObjectHeader', {
      metadata: {
        library: 'kaw.m',
        properties: {
          /** The layout that follows the size of the screen, and the only one with a header container. */
          responsive: flag,
          /** Of the classic layout: title, number and first attribute only. */
          condensed: flag,
          /** Of the responsive layout: a wide screen has up to three states beside the title. */
          fullScreenOptimized: flag,
          /** Without one, the layout chooses. */
          backgroundDesign: { type: 'kaw.m.BackgroundDesign', defaultValue: null },

          title: text,
          titleActive: flag,
          titleHref: address,
          titleTarget: text,
          titleLevel: { type: 'kaw.ui.core.TitleLevel', defaultValue: 'Auto' },
          titleTextDirection: direction,
          showTitleSelector: flag,

          intro: text,
          introActive: flag,
          introHref: address,
          introTarget: text,
          introTextDirection: direction,

          number: text,
          numberUnit: text,
          numberState: { type: 'kaw.ui.core.ValueState', defaultValue: 'None' },
          numberTextDirection: direction,

          icon: address,
          iconActive: flag,
          iconAlt: text,
          imageShape: { type: 'kaw.m.ObjectHeaderPictureShape', defaultValue: 'Square' },
        },
        defaultAggregation: 'attributes',
        aggregations: {
          attributes: { type: 'kaw.m.ObjectAttribute', multiple: true, singularName: 'attribute' },
          /** Object statuses and progress indicators. */
          statuses: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'status' },
          /** These two come before `statuses`. */
          firstStatus: { type: 'kaw.m.ObjectStatus', multiple: false },
          secondStatus: { type: 'kaw.m.ObjectStatus', multiple: false },
          markers: { type: 'kaw.m.ObjectMarker', multiple: true, singularName: 'marker' },
          additionalNumbers: {
            type: 'kaw.m.ObjectNumber',
            multiple: true,
            singularName: 'additionalNumber',
          },
          /** An icon tab bar or a header container. */
          headerContainer: { type: 'kaw.ui.core.Control', multiple: false },
          _objectNumber: { type: 'kaw.m.ObjectNumber', multiple: false, visibility: 'hidden' },
        },
        associations: ariaAssociations,
        events: {
          titlePress: press,
          titleSelectorPress: press,
          introPress: press,
          iconPress: press,
        },
      },
      renderer: ObjectHeaderRenderer,
    });
  }

  declare _parts: HeaderParts;
  declare _containerWatcher: ManagedObjectWatcher;
  /** Of the last rendering in the responsive layout. */
  declare _iCountVisAttrStat: number;
  declare _iCountVisTabs: number;
  declare _bPressedSpace: boolean;
  declare _bPressedEscapeOrShift: boolean;

  constructor(...args: Arguments<ObjectHeader>) {
    super(...args);
  }

  override init(): void {
    this._parts = new HeaderParts(this);
    this._iCountVisAttrStat = 0;
    this._iCountVisTabs = 0;
    // a tab bar that leaves shows its own header again
    this._containerWatcher = new ManagedObjectWatcher(({ mutation, child }) => {
      if (mutation === 'remove' && child instanceof Control && child.isA('kaw.m.IconTabBar')) {
        (child as IconTabBar)._bHideHeader = false;
      }
    });
    this._containerWatcher.observe(this, { aggregations: ['headerContainer'] });
    Device.media.attachHandler(this._onScreenChange, this);
    Device.orientation.attachHandler(this._onScreenChange, this);
  }

  override exit(): void {
    Device.media.detachHandler(this._onScreenChange, this);
    Device.orientation.detachHandler(this._onScreenChange, this);
    this._containerWatcher.disconnect();
    this._parts.destroy();
  }

  override onBeforeRendering(): void {
    this._parts.update();
  }

  override getFocusDomRef(): HTMLElement | null {
    return this._getTitleLink() ?? super.getFocusDomRef();
  }

  // presses of the title

  override ontap(event: ControlEvent): void {
    if (this._isOnTitleLink(event)) {
      event.setMarked();
      this.fireTitlePress({ domRef: this._getTitleLink() });
    }
  }

  override onkeydown(event: ControlEvent): void {
    if (this._isOnTitleLink(event) && pressKeys.pressesOnDown(this, event)) {
      this._pressTitleByKey(event);
    }
  }

  override onkeyup(event: ControlEvent): void {
    if (pressKeys.pressesOnUp(this, event)) {
      this._pressTitleByKey(event);
    }
  }

  override onfocusout(): void {
    pressKeys.reset(this);
  }

  /** Keys follow the link by a click that doesn't bubble, and so is no second press. */
  _pressTitleByKey(event: ControlEvent): void {
    const link = this._getTitleLink();
    event.preventDefault();
    this.fireTitlePress({ domRef: link });
    link?.dispatchEvent(new MouseEvent('click', { bubbles: false, cancelable: true }));
  }

  _isOnTitleLink({ target }: ControlEvent): boolean {
    return !!this._getTitleLink()?.contains(target);
  }

  _getTitleLink(): HTMLElement | null {
    return this._isTitleLink() ? this.getDomRef(this.getResponsive() ? 'txt' : 'title') : null;
  }

  // what the renderer asks

  _isTitleLink(): boolean {
    return this.getTitleActive() && !!this.getTitle();
  }

  /** A URL that could run code leads nowhere. */
  _getTitleHref(): string {
    const href = this.getTitleHref();
    return href && isSafeUrl(href) ? href : '';
  }

  _getBackground(): BackgroundDesign {
    if (this.getResponsive()) {
      return this.getBackgroundDesign() ?? 'Translucent';
    }
    return this.getBackgroundDesign() ?? (this.getCondensed() ? 'Solid' : 'Transparent');
  }

  _hasIcon(): boolean {
    return !!this.getIcon()?.trim();
  }

  _getVisibleMarkers(): ObjectMarker[] {
    return this.getMarkers().filter((marker) => marker.getVisible());
  }

  /** A window of unknown width has none of the sizes. */
  _isMediaSize(name: 'Phone' | 'Tablet' | 'Desktop'): boolean {
    const { RANGESETS, _predefinedRangeSets: rangeSets } = Device.media;
    const { points, names } = rangeSets[RANGESETS.KAW_STANDARD];
    const width = window.innerWidth;
    return width > 0 && names?.[points.filter((point) => point <= width).length] === name;
  }

  _onScreenChange(): void {
    if (this.getResponsive()) {
      this.invalidate();
    }
  }
}

export default ObjectHeader;
