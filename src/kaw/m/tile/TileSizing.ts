/** What follows from the size of the window, and from the lines that a rendered tile's header takes. */
import ResizeHandler from '../../ui/core/ResizeHandler.ts';
import Geometry from '../../ui/dom/Geometry.ts';
import type { GenericTile } from '../GenericTile.ts';
import type { TileContent } from '../TileContent.ts';
import surroundings, { type GridContainer } from './surroundings.ts';
import tileRoom from './tileRoom.ts';

const ONE_LINE = 'kawMGTHeaderOneLine';
const THREE_LINES = 'kawMGTHeaderThreeLine';

/** Links that fit under a header of one line, in a tile of full size. */
const LINKS_IN_SIGHT = 6;

/** The part of a line by which measured heights may be off. */
const TOLERANCE = 0.05;

export class TileSizing {
  private readonly tile: GenericTile;
  private resizeId: string | undefined;

  constructor(tile: GenericTile) {
    this.tile = tile;
  }

  /** After a rendering. */
  start(): void {
    const { tile } = this;
    window.addEventListener('resize', this.apply);
    this.apply();
    if (this.isSquareIcon()) {
      this.resizeId = ResizeHandler.register(tile, () => this.fitIconHeader());
    } else {
      tile.removeStyleClass(`${ONE_LINE} ${THREE_LINES}`);
    }
  }

  stop(): void {
    window.removeEventListener('resize', this.apply);
    ResizeHandler.deregister(this.resizeId);
  }

  readonly apply = (): void => {
    const { tile } = this;
    const grid = surroundings.gridOf(tile);
    const isSmallStretch = tile.getFrameType() === 'Stretch' && surroundings.isPhone();
    const isSmall =
      isSmallStretch || tile.getSizeBehavior() === 'Small' || surroundings.isSmallPhone();

    if (grid) {
      this.followGrid(grid);
    }
    tile.getDomRef()?.classList.toggle(surroundings.SMALL_CLASS, isSmall);
    tile.toggleStyleClass('kawMGTStretch', isSmallStretch);
    if (tile._hasLinks() || this.isWideWithActions()) {
      this.fitLowerArea(isSmall);
    }
    if (this.isSquareIcon()) {
      this.fitIconHeader();
    }
  };

  followGrid(grid: GridContainer): void {
    this.tile.toggleStyleClass('kawMGTGridContainerOneRemGap', surroundings.hasOneRemGap(grid));
  }

  /** The info texts share the bottom of the tile with the footer of a content. */
  placeAppInfo(content: TileContent): void {
    const { tile } = this;
    if (!tile.getSystemInfo() && !tile.getAppShortcut()) {
      return;
    }
    const hasFooter = tileRoom.showsFooter(tile, content) && !!content._getFooterText();
    if (!hasFooter || tile.getFrameType() !== 'OneByHalf') {
      const classes = tile.getDomRef('content')?.classList;
      classes?.toggle('appInfoWithFooter', hasFooter);
      classes?.toggle('appInfoWithoutFooter', !hasFooter);
    }
  }

  private isSquareIcon(): boolean {
    return this.tile._isIconMode() && this.tile.getFrameType() === 'OneByOne';
  }

  /** A title of three lines takes one from the subtitle, except on phones. */
  private fitIconHeader(): void {
    const { tile } = this;
    const { title, subtitle } = tile._parts;
    const lines = this.countLines(title.getDomRef());
    if (!lines) {
      return;
    }
    const hasSubtitle = !!subtitle.getDomRef();
    const isCrowded = lines === 3 && hasSubtitle && !surroundings.isPhone();
    tile.toggleStyleClass(ONE_LINE, lines === 1).toggleStyleClass(THREE_LINES, isCrowded);
    if (hasSubtitle) {
      subtitle.setMaxLines(isCrowded ? 1 : 2);
    }
  }

  private isWideWithActions(): boolean {
    const { tile } = this;
    return (
      tile.getFrameType() === 'TwoByOne' &&
      tile.getMode() === 'ActionMode' &&
      tile.getState() === 'Loaded' &&
      !tile.isA('kaw.m.ActionTile')
    );
  }

  /** A low header leaves a margin; Tab passes over the links that a high one pushes out of sight. */
  private fitLowerArea(isSmall: boolean): void {
    const { tile } = this;
    const lines = this.countLines(tile.getDomRef('hdr-text'));
    if (lines) {
      const isLow = lines === 1 && !tile.getHeaderImage();
      tile.getDomRef('content')?.classList.toggle('kawMGTFtrMarginTop', isLow);
    }
    const inSight = LINKS_IN_SIGHT - Number(isSmall) - Number(lines === 2);
    for (const [index, entry] of tile.getLinkTileContents().entries()) {
      const link = entry._getLink()?.getDomRef();
      link?.setAttribute('tabindex', index < inSight ? '0' : '-1');
    }
  }

  /** How many lines of the title an element is high; 0 where that is unknown. */
  private countLines(element: HTMLElement | null): number {
    const height = element ? Geometry.boxOf(element).height : 0;
    const lineHeight = height && this.tile._parts.title.getLineHeight();
    return lineHeight && Math.ceil(height / lineHeight - TOLERANCE);
  }
}

export default TileSizing;
