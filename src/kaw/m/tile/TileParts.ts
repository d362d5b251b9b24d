/** The inner controls of a generic tile. They are brought up to date before each rendering. */
import type { Control } from '../../ui/core/Control.ts';
import cssTypes from '../../ui/core/cssTypes.ts';
import { Icon } from '../../ui/core/Icon.ts';
import IconPool from '../../ui/core/IconPool.ts';
import { InvisibleText } from '../../ui/core/InvisibleText.ts';
import Parameters from '../../ui/core/theming/Parameters.ts';
import { Button } from '../Button.ts';
import type { GenericTile } from '../GenericTile.ts';
import { HBox } from '../HBox.ts';
import type { Image } from '../Image.ts';
import ImageHelper, { type ImageSettings } from '../ImageHelper.ts';
import URLHelper from '../library/URLHelper.ts';
import getText from '../shared/getText.ts';
import { Text } from '../Text.ts';
import surroundings from './surroundings.ts';
import tileRoom from './tileRoom.ts';

/**
 * Undefined while the tile has no source for the picture.
 */
type Picture = Icon | Image | undefined;

/**
 * Used where the tile's background colour is neither a CSS colour nor found in the theme.
 */
const DEFAULT_ICON_BACKGROUND = '#5f6b78';

/**
 * The constructor makes the fixed parts once and hands them to the tile through `own`. `update`
 * then copies the tile's current properties into them, so a change to the tile shows up in them
 * after the next `update`. The two pictures are different: `renew` may replace or drop them, so
 * references to them should not be kept across updates.
 */
export class TileParts {
  readonly title: Text;
  readonly subtitle: Text;
  readonly appShortcut: Text;
  readonly systemInfo: Text;
  readonly failedText: Text;
  /** Holds the tooltip for screen readers. */
  readonly description: InvisibleText;
  readonly errorIcon: Icon;
  readonly badgeIcon: Icon;
  /** An empty box, there for its busy indicator. */
  readonly busy: Control;
  readonly navigateAction: Button;
  headerImage: Picture;
  tileIcon: Picture;
  /**
   * Assigned in icon mode; in other modes it keeps its last value.
   */
  iconBackground = DEFAULT_ICON_BACKGROUND;
  private readonly tile: GenericTile;

  constructor(tile: GenericTile) {
    // Must come first, since `createText` and `own` both read it.
    this.tile = tile;
    this.title = this.createText('title').addStyleClass('kawMGTTitle');
    this.subtitle = this.createText('subTitle');
    this.appShortcut = this.createText('appShortcut');
    this.systemInfo = this.createText('systemInfo');
    // The limit of two lines is fixed here, while `updateTexts` sets those of the other four texts
    // anew.
    this.failedText = this.createText('failed-txt', 2).addStyleClass('kawMGTFailed');
    this.description = this.own(new InvisibleText(tile.getId('ariaText')));
    this.errorIcon = this.own(new Icon(tile.getId('warn-icon'), { src: 'kaw-icon://error' }));
    this.errorIcon.addStyleClass('kawMGTFtrFldIcnMrk');
    this.badgeIcon = this.own(new Icon(tile.getId('badgeIcon')));
    // No delay, so that the indicator appears as soon as the box is busy.
    this.busy = this.own(new HBox(tile.getId('busy'), { busyIndicatorDelay: 0 }));
    this.navigateAction = this.own(new Button(tile.getId('navigateAction')));
    // The address is read at the press, so a later change of it needs no new handler.
    this.navigateAction.attachPress(() => URLHelper.redirect(tile.getUrl(), true));
    // Out of the tab order from the start; in a slide tile, `SlideControls` lets the button of the
    // shown tile back in.
    this.navigateAction._bExcludeFromTabChain = true;
  }

  update(): void {
    const { tile } = this;
    this.updateTexts();
    this.updateState();
    this.updatePictures();
    // The button keeps its old text and state while the navigate action is off. An empty button
    // text falls back to the general one.
    if (tile._isNavigateActionEnabled()) {
      this.navigateAction.setText(tile.getNavigationButtonText() || getText('ACTION_READ_MORE'));
      this.navigateAction.setEnabled(tile.getState() !== 'Disabled');
    }
  }

  /** The other parts go with the tile's aggregations. */
  destroy(): void {
    // These two do not pass through `own`, so they are destroyed here by hand.
    this.headerImage?.destroy('KeepDom');
    this.tileIcon?.destroy('KeepDom');
  }

  private createText(suffix: string, maxLines = 0): Text {
    const text = new Text(this.tile.getId(suffix), { maxLines });
    text.cacheLineHeight = false;
    return this.own(text);
  }

  /**
   * Returns the part with its own type, so that creating, adopting and assigning fit in one
   * expression.
   */
  private own<Part extends Control>(part: Part): Part {
    this.tile.addAggregation('_parts', part, true);
    return part;
  }

  private updateTexts(): void {
    const { tile } = this;
    // In line mode both info texts get a limit of 0; otherwise `tileRoom` shares out the lines.
    const [shortcutLines, infoLines] =
      tile.getMode() === 'LineMode' ? [0, 0] : tileRoom.infoLines(tile);

    this.title.setText(tile.getHeader()).setMaxLines(tileRoom.titleLines(tile));
    this.subtitle.setText(tile.getSubheader()).setMaxLines(tileRoom.subtitleLines(tile));
    this.appShortcut.setText(tile.getAppShortcut()).setMaxLines(shortcutLines);
    this.systemInfo.setText(tile.getSystemInfo()).setMaxLines(infoLines);
    this.description.setText(tile.getTooltip_AsString());
  }

  private updateState(): void {
    const { tile, errorIcon } = this;
    // Set on each update, so that leaving the loading state also ends the busy indicator.
    this.busy.setBusy(tile.getState() === 'Loading');
    // The failed text and the error icon are touched in this state alone. The style class is
    // toggled and not just added, as the mode may have changed since the last failure.
    if (tile.getState() === 'Failed') {
      const isInline = tile.getMode() === 'LineMode';
      this.failedText.setText(getText('INFOTILE_CANNOT_LOAD_TILE'));
      errorIcon.setColor(this.themeColor('kawNegativeTextColor'));
      errorIcon.setSize(isInline && surroundings.isCompact(tile) ? '1.25rem' : '1.375rem');
      errorIcon.toggleStyleClass('kawMGTLineModeFailedIcon', isInline);
    }
  }

  private updatePictures(): void {
    const { tile } = this;
    const isIconTile = tile._isIconMode();
    const header = { src: tile.getHeaderImage(), alt: tile.getImageDescription() };
    const src = isIconTile ? tile.getTileIcon() : '';
    // A tile of `OneByOne` gets an icon of 2rem, other frames 1.25rem. An icon font takes this as
    // one `size`, an image as equal width and height.
    const size = tile.getFrameType() === 'OneByOne' ? '2rem' : '1.25rem';
    const icon = IconPool.isIconURI(src)
      ? { src, size, useIconTooltip: false }
      : { src, width: size, height: size };

    // The old control goes in and the one to use comes back, so the result has to be stored.
    this.headerImage = this.renew(this.headerImage, 'icon-image', header, 'kawMGTHdrIconImage');
    this.tileIcon = this.renew(this.tileIcon, 'tileIcon', icon, 'kawMPointer kawMGTTileIcon');
    this.badgeIcon.setSrc(tile.getBadge()?.getSrc());
    if (isIconTile) {
      const color = tile.getBackgroundColor();
      // A CSS colour is taken as it is, and another value is looked up as a theme parameter. While
      // the theme is still loading the default fills in, and the rendering that follows sets the
      // real colour.
      this.iconBackground =
        (cssTypes.isColor(color) ? color : this.themeColor(color)) || DEFAULT_ICON_BACKGROUND;
    }
  }

  private renew(old: Picture, suffix: string, settings: ImageSettings, classes: string): Picture {
    const { tile } = this;
    // Without a source the old control is destroyed and the field becomes undefined, so that no
    // destroyed control stays referenced.
    if (settings.src) {
      return ImageHelper.getImageControl(tile.getId(suffix), old, tile, settings, [classes]);
    }
    old?.destroy();
    return undefined;
  }

  /** Where the theme is still on its way, the tile is rendered again when it has come. */
  private themeColor(name: string): string | undefined {
    return Parameters.get({ name, callback: () => this.tile.invalidate() });
  }
}

export default TileParts;
