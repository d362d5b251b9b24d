import enumOf from '../base/util/enumOf.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import GenericTileRenderer from './GenericTileRenderer.ts';
import type { SlideTile } from './SlideTile.ts';
import type { TileContent } from './TileContent.ts';
import genericTileMetadata from './tile/genericTileMetadata.ts';
import { LineDecoration } from './tile/LineDecoration.ts';
import { ScopeButtons } from './tile/ScopeButtons.ts';
import { TileLabels } from './tile/TileLabels.ts';
import { TileParts } from './tile/TileParts.ts';
import { TilePress } from './tile/TilePress.ts';
import { TileSizing } from './tile/TileSizing.ts';
import tileRoom from './tile/tileRoom.ts';
import tileTexts from './tile/tileTexts.ts';
import './library.ts';

const BADGE_LENGTH = 3;

/** A box that launches something. Its mode says what it shows, and its frame how large it is. */
export class GenericTile extends Control {
  static {
    declareClass(this, 'kaw.m.GenericTile', {
      metadata: genericTileMetadata,
      renderer: GenericTileRenderer,
    });
  }

  static readonly _Action = enumOf('Press', 'Remove', 'More');

  declare _parts: TileParts;
  declare _scopeButtons: ScopeButtons;
  declare _sizing: TileSizing;
  declare _decoration: LineDecoration;
  declare _labels: TileLabels;
  declare _press: TilePress;

  constructor(...args: Arguments<GenericTile>) {
    super(...args);
  }

  override init(): void {
    this._parts = new TileParts(this);
    this._scopeButtons = new ScopeButtons(this, 'kawMGT');
    this._sizing = new TileSizing(this);
    this._decoration = new LineDecoration(this);
    this._labels = new TileLabels(this);
    this._press = new TilePress(this);
  }

  override exit(): void {
    this._sizing.stop();
    this._decoration.stop();
    this._scopeButtons.destroy();
    this._parts.destroy();
  }

  override onBeforeRendering(): void {
    this._sizing.stop();
    this._decoration.prepare();
    if (this.getFrameType() === 'Auto') {
      this.setFrameType('OneByOne');
    }
    const isDisabled = this.getState() === 'Disabled';
    for (const content of this.getTileContent()) {
      content.setDisabled(isDisabled);
    }
    if (!isDisabled) {
      this._scopeButtons.update(this._isIconModeOfTypeTwoByHalf());
    }
    this._parts.update();
  }

  override onAfterRendering(): void {
    this._sizing.start();
    this._decoration.start();
    this._labels.onRendered();
    this.onDragComplete();
  }

  // input

  override ontouchstart(event: ControlEvent): void {
    this._press.touch(event);
  }

  override ontouchend(): void {
    this._press.release();
  }

  override ontouchcancel(): void {
    this._press.release();
  }

  override ontap(event: ControlEvent): void {
    this._press.tap(event);
  }

  override onkeydown(event: ControlEvent): void {
    this._press.keyDown(event);
  }

  override onkeyup(event: ControlEvent): void {
    this._press.keyUp(event);
  }

  /** Contents change without the tile, so its label may be out of date. */
  override onfocusin(): void {
    this._labels.updateLabel();
  }

  override onfocusout(): void {
    this._press.forgetKeys();
  }

  override ondragend(): void {
    this.onDragComplete();
  }

  /** A touch that turns into a drag has no end of its own. */
  onDragComplete(): void {
    this._press.release();
  }

  // what contents and containers ask for

  /** Tells a content, which may render without the tile, what there is room for. */
  _fitContent(content: TileContent): void {
    content.setRenderContent(tileRoom.showsContents(this));
    content.setRenderFooter(tileRoom.showsFooter(this, content));
  }

  _applyCssStyle(content: TileContent): void {
    this._sizing.placeAppInfo(content);
  }

  _setupResizeClassHandler(): void {
    this._sizing.apply();
  }

  _getAriaText(withoutSize = false): string {
    return tileTexts.label(this, withoutSize);
  }

  // what the settings amount to

  /** The mode alone is not enough: the frame must fit, and there must be something to show. */
  _isIconMode(): boolean {
    const frame = this.getFrameType();
    if (this.getMode() !== 'IconMode' || (frame !== 'OneByOne' && frame !== 'TwoByHalf')) {
      return false;
    }
    const hasSymbol = !!(this.getTileIcon() || this._getShortBadge());
    return (hasSymbol && !!this.getBackgroundColor()) || !this.getIconLoaded();
  }

  _isIconModeOfTypeTwoByHalf(): boolean {
    return this._isIconMode() && this.getFrameType() === 'TwoByHalf';
  }

  _getShortBadge(): string {
    const badge = this.getFrameType() === 'TwoByHalf' ? this.getTileBadge().trim() : '';
    return [...badge].slice(0, BADGE_LENGTH).join('');
  }

  _isInActionScope(): boolean {
    return this.getScope() !== 'Display';
  }

  /** The slide tile around it is being personalised, and takes the presses. */
  _showsActionsView(): boolean {
    return this._getSlideTile()?.getScope() === 'Actions';
  }

  _isLink(): boolean {
    return !!this.getUrl() && !this._isInActionScope() && this.getState() !== 'Disabled';
  }

  _isNavigateActionEnabled(): boolean {
    return this.getMode() === 'ArticleMode' && !!this.getUrl();
  }

  _hasLinks(): boolean {
    return this.getLinkTileContents().length > 0;
  }

  _getSlideTile(): SlideTile | undefined {
    const parent = this.getParent<SlideTile>();
    return parent?.isA('kaw.m.SlideTile') ? parent : undefined;
  }

  // what an action tile replaces

  /** A priority takes the place of the subheader. */
  _getPriority(): { level: string; text: string } | undefined {
    return undefined;
  }

  _getHeaderImage(): Control | undefined {
    return this._parts.headerImage;
  }
}

export default GenericTile;
