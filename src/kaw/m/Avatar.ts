/*
 * Decides what an avatar shows, and falls back step by step when a picture or the initials turn
 * out not to work. Before a rendering a new image source is test-loaded; after it, the width of
 * the initials is measured. Either check may record a failure and invalidate, and the next
 * rendering then gets another answer from _getActualDisplayType. The failures are stored with the
 * values they apply to, so a new source or other initials get a fresh chance. The renderer asks
 * for type, icon, badge and colour through the underscore methods.
 */
import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { AccessibilityInfo, Control } from '../ui/core/Control.ts';
import { Icon } from '../ui/core/Icon.ts';
import IconPool from '../ui/core/IconPool.ts';
import AvatarRenderer from './AvatarRenderer.ts';
import testLoad from './imageUtils/testLoad.ts';
import library, {
  type AvatarBadgeColor,
  type AvatarColor,
  type AvatarShape,
  type AvatarType,
} from './library.ts';
import ariaAssociations from './shared/ariaAssociations.ts';
import getText from './shared/getText.ts';
import { PressableControl } from './shared/PressableControl.ts';

/** Shows the avatar's picture in full. */
export interface DetailBox extends Control {
  open(): unknown;
}

const DEFAULT_ICONS: Record<AvatarShape, string> = {
  Circle: 'kaw-icon://person',
  Square: 'kaw-icon://product',
};
const ZOOM_ICON = 'kaw-icon://zoom-in';
/**
 * One to three letters of any script, each with its combining marks: AB passes, while A1 and ABCD
 * do not and lead to the icon.
 */
const INITIALS = /^(\p{L}\p{M}*){1,3}$/u;
/**
 * Serves twice: as the style classes to toggle for the badge, and as the pool for a random
 * background.
 */
const ACCENTS = Object.values(library.AvatarBadgeColor);

/**
 * Shows a person or a thing: by its source (an image or an icon), else by its initials, else by the
 * icon that goes with the shape.
 */
export class Avatar extends PressableControl {
  /** The `badgeIcon` of a badge that shows no icon. */
  static readonly EMPTY_BADGE = 'kaw-icon://avatar-icon-none';

  static {
    declareClass(this, 'kaw.m.Avatar', {
      metadata: {
        library: 'kaw.m',
        properties: {
          src: { type: 'kaw.ui.core.URI', group: 'Data', defaultValue: null },
          /** One to three letters. */
          initials: { type: 'string', group: 'Data', defaultValue: null },
          displayShape: { type: 'kaw.m.AvatarShape', defaultValue: 'Circle' },
          displaySize: { type: 'kaw.m.AvatarSize', defaultValue: 'S' },
          /** These two count for the size Custom. */
          customDisplaySize: { type: 'kaw.ui.core.CSSSize', defaultValue: '3rem' },
          customFontSize: { type: 'kaw.ui.core.CSSSize', defaultValue: '1.125rem' },
          backgroundColor: { type: 'kaw.m.AvatarColor', defaultValue: 'Accent6' },
          imageFitType: { type: 'kaw.m.AvatarImageFitType', defaultValue: 'Cover' },
          badgeIcon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          badgeIconColor: { type: 'kaw.m.AvatarBadgeColor', defaultValue: 'Accent6' },
          badgeTooltip: { type: 'string', defaultValue: null },
        },
        aggregations: {
          /** Opened by a press. */
          detailBox: { type: 'kaw.ui.core.Control', multiple: false },
          _icon: { type: 'kaw.ui.core.Icon', multiple: false, visibility: 'hidden' },
          _badge: { type: 'kaw.ui.core.Icon', multiple: false, visibility: 'hidden' },
        },
        associations: ariaAssociations,
        events: { press: {} },
      },
      renderer: AvatarRenderer,
    });
  }

  constructor(...args: Arguments<Avatar>) {
    super(...args);
  }

  declare _sPickedRandomColor: AvatarColor | undefined;
  declare preloadedImage: HTMLImageElement | undefined;
  /** The source that was checked last, and the last one that could not be loaded. */
  declare _validatedSrc: string | null;
  /**
   * Holds the source rather than a flag, so that a failure hides only the source it belongs to.
   */
  declare _failedSrc: string | undefined;
  /** The initials, with the size, that were found not to fit. */
  declare _tooWide: string | undefined;

  override exit(): void {
    // A load still under way must not report back to an avatar that is gone.
    testLoad.cancel(this.preloadedImage);
  }

  override onBeforeRendering(): void {
    this._validateSrc(this.getSrc());
  }

  override onAfterRendering(): void {
    // Widths can be measured only once the initials are in the DOM.
    this._checkInitialsHolderWidth();
  }

  setDetailBox(box: DetailBox | null | undefined): this {
    // Null and undefined both mean no box, so clearing an avatar that has none changes nothing.
    if ((box ?? null) === this.getDetailBox()) {
      return this;
    }
    // Detaching first keeps one handler when a box replaces another; otherwise a single press
    // would open the new box twice.
    this.detachPress(this._openDetailBox, this);
    if (box) {
      this.attachPress(this._openDetailBox, this);
    }
    return this.setAggregation('detailBox', box);
  }

  destroyDetailBox(): this {
    // The handler goes with the box, since _openDetailBox relies on there being one.
    return this.detachPress(this._openDetailBox, this).destroyAggregation('detailBox');
  }

  /** Shows at once, without a rendering. */
  setBadgeIconColor(color: AvatarBadgeColor | null | undefined): this {
    this.setProperty('badgeIconColor', color, true);
    // Every accent is visited so that the class of the former colour goes as the new one comes.
    for (const accent of ACCENTS) {
      this.toggleStyleClass(`kawFAvatarBadgeColor${accent}`, accent === color);
    }
    return this;
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    // A detail box attaches a press listener of its own, so an avatar with a box is a button even
    // if nobody else listens.
    const focusable = this.hasListeners('press');
    return {
      role: focusable ? 'button' : 'img',
      type: getText(focusable ? 'ACC_CTR_TYPE_BUTTON' : 'ACC_CTR_TYPE_IMAGE'),
      description: this._getDescription(),
      focusable,
    };
  }

  /** A new image is loaded on the side: one that fails makes way for the initials or the icon. */
  _validateSrc(src: string | null): this {
    // Runs before every rendering, but the same source is tested once only. Without this check,
    // the rendering that follows a failure would forget it and load the image again, without end.
    if (src !== this._validatedSrc) {
      this._validatedSrc = src;
      this._failedSrc = undefined;
      testLoad.cancel(this.preloadedImage);
      // Icons come from the icon pool and need no test load.
      if (src && !IconPool.isIconURI(src)) {
        this.preloadedImage = testLoad.start(
          src,
          () => {},
          () => this._onImageError(src),
        );
      }
    }
    return this;
  }

  _onImageError(src: string): void {
    this._failedSrc = src;
    this.invalidate();
  }

  _getActualDisplayType(): AvatarType {
    const src = this.getSrc();
    // An image counts as good until its test load fails, so it is shown while the load is still
    // running.
    if (src && src !== this._failedSrc) {
      // An icon URI gives Icon even if the pool does not know it; _getIcon then picks the icon of
      // the shape.
      return IconPool.isIconURI(src) ? 'Icon' : 'Image';
    }
    if (INITIALS.test(this.getInitials() ?? '')) {
      // The record matches only while initials and sizes are the same as when they were measured.
      return this._tooWide === this._describeInitials() ? 'Icon' : 'Initials';
    }
    // An image that failed has a source, so it ends at the icon without this warning.
    if (!src) {
      Log.warning('No src and initials were provided', String(this));
    }
    return 'Icon';
  }

  /** The source's icon where there is such an icon, else that of the shape. */
  _getIcon(): Icon {
    let icon = this.getAggregation('_icon');
    if (!icon) {
      icon = new Icon(this.getId('icon'), { alt: 'Image placeholder', useIconTooltip: false });
      this.setAggregation('_icon', icon, true);
    }
    const src = this.getSrc();
    // Set on each call, as the one icon is reused when source or shape change. A failed image also
    // ends here: its source is no known icon, so a Square avatar shows the product icon.
    return icon.setSrc(isKnownIcon(src) ? src : DEFAULT_ICONS[this.getDisplayShape()]);
  }

  _getBadge(): Icon | undefined {
    // EMPTY_BADGE is checked first and so wins over the zoom icon. It gives a badge without a
    // source, whereas undefined gives no badge.
    const src = this.getBadgeIcon() === Avatar.EMPTY_BADGE ? '' : this._getBadgeIconSource();
    if (src === undefined) {
      return undefined;
    }
    let badge = this.getAggregation('_badge');
    if (!badge) {
      badge = new Icon(this.getId('badge'));
      this.setAggregation('_badge', badge, true);
    }
    const standardTooltip = src === ZOOM_ICON ? getText('AVATAR_TOOLTIP_ZOOMIN') : null;
    // The avatar's own tooltip wins; the standard one exists for the zoom icon alone.
    return badge.setSrc(src).setTooltip(this.getBadgeTooltip() || standardTooltip);
  }

  _getBadgeIconSource(): string | undefined {
    const badgeIcon = this.getBadgeIcon();
    // With a detail box and no icon as source, the zoom icon takes precedence and badgeIcon is not
    // used.
    if (this.getDetailBox() && !IconPool.isIconURI(this.getSrc())) {
      return ZOOM_ICON;
    }
    if (isKnownIcon(badgeIcon)) {
      return badgeIcon;
    }
    if (badgeIcon) {
      Log.warning('No valid Icon URI source for badge affordance was provided');
    }
    return undefined;
  }

  /** A random colour is drawn once, and stays for as long as the colour is Random. */
  _getActualBackgroundColor(): AvatarColor {
    const color = this.getBackgroundColor();
    if (color !== 'Random') {
      // The draw is forgotten only when this runs with another colour set. Going to Accent1 and
      // back to Random between two renderings keeps the old draw.
      this._sPickedRandomColor = undefined;
      return color;
    }
    // Math.random stays below 1, so the index stays within the list: with ten accents, 0.37 gives
    // index 3 and 0.99 gives 9.
    this._sPickedRandomColor ??= ACCENTS[Math.floor(ACCENTS.length * Math.random())];
    return this._sPickedRandomColor;
  }

  _getDescription(): string {
    return (
      this.getTooltip_AsString() ||
      `${getText('AVATAR_TOOLTIP')} ${this.getInitials() ?? ''}`.trim()
    );
  }

  /** Three initials that are as wide as the avatar make way for the icon. */
  _checkInitialsHolderWidth(): void {
    const root = this.getInitials()?.length === 3 ? this.getDomRef() : null;
    const holder = root?.querySelector<HTMLElement>(':scope > .kawFAvatarInitialsHolder');
    // A root that is not laid out has the width 0 and is skipped, as 0 >= 0 would count as too
    // wide. In an avatar 48 pixels wide, a holder of 48 gives way and one of 47 stays.
    if (holder && root?.offsetWidth && holder.offsetWidth >= root.offsetWidth) {
      this._tooWide = this._describeInitials();
      // This cannot go round in circles: the next rendering shows the icon, so there is no holder
      // left to measure.
      this.invalidate();
    }
  }

  _describeInitials(): string {
    // Takes in all that bears on the fit, for example ABC,S,3rem,1.125rem. Changing any of the
    // four makes an old record stop matching, and the initials are tried again.
    return [
      this.getInitials(),
      this.getDisplaySize(),
      this.getCustomDisplaySize(),
      this.getCustomFontSize(),
    ].join();
  }

  _openDetailBox(): void {
    (this.getDetailBox() as DetailBox).open();
  }
}

function isKnownIcon(uri: string | null): boolean {
  // The form of the URI is not enough; the pool must also have an entry for it.
  return IconPool.isIconURI(uri) && !!IconPool.getIconInfo(uri);
}

export default Avatar;
