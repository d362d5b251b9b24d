/*
 * Frames several generic tiles and leaves the behaviour to helper objects, which init creates with
 * a reference back to this control. Touch, tap, key and focus events go on to the input helper. A
 * rendering first aborts the show and begins it again once the new elements are there. The index
 * of the show is the shared state from which the shown tile is found.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { GenericTile } from './GenericTile.ts';
import type { GenericTileScope } from './library.ts';
import SlideTileRenderer from './SlideTileRenderer.ts';
import { ScopeButtons } from './tile/ScopeButtons.ts';
import { SlideControls } from './tile/SlideControls.ts';
import { SlideDescription } from './tile/SlideDescription.ts';
import { SlideInput } from './tile/SlideInput.ts';
import { SlideShow } from './tile/SlideShow.ts';
import surroundings from './tile/surroundings.ts';
import './library.ts';

/** Shows generic tiles in one frame, one after the other and round and round. */
export class SlideTile extends Control {
  static {
    declareClass(this, 'kaw.m.SlideTile', {
      metadata: {
        library: 'kaw.m',
        properties: {
          /** Milliseconds for which a tile stays, and which a slide takes. */
          displayTime: { type: 'int', defaultValue: 5000 },
          transitionTime: { type: 'int', defaultValue: 500 },
          /** Display or Actions. In Actions nothing slides, and presses are the slide tile's. */
          scope: { type: 'kaw.m.GenericTileScope', defaultValue: 'Display' },
          sizeBehavior: { type: 'kaw.m.TileSizeBehavior', defaultValue: 'Responsive' },
        },
        defaultAggregation: 'tiles',
        aggregations: {
          tiles: { type: 'kaw.m.GenericTile', singularName: 'tile', bindable: true },
          _parts: { type: 'kaw.ui.core.Control', visibility: 'hidden' },
        },
        events: {
          /** As that of a generic tile. */
          press: {
            parameters: { scope: 'kaw.m.GenericTileScope', action: 'string', domRef: 'object' },
          },
        },
      },
      renderer: SlideTileRenderer,
    });
  }

  /**
   * "declare" emits no field, so a helper that is set while the super constructor runs isn't reset
   * to undefined afterwards.
   */
  declare _show: SlideShow;
  declare _description: SlideDescription;
  declare _controls: SlideControls;
  declare _scopeButtons: ScopeButtons;
  declare _input: SlideInput;
  declare _onResize: () => void;

  constructor(...args: Arguments<SlideTile>) {
    super(...args);
  }

  override init(): void {
    // setScope pauses the show when the scope becomes Actions, so the show has to exist before
    // that setter is used.
    this._show = new SlideShow(this);
    this._description = new SlideDescription(this);
    this._controls = new SlideControls(this);
    this._scopeButtons = new ScopeButtons(this, 'kawMST');
    this._input = new SlideInput(this);
    // Kept as one function for the life of the control, since removeEventListener needs the very
    // reference that addEventListener was given.
    this._onResize = () => this._setupResizeClassHandler();
  }

  override exit(): void {
    // The window outlives the control and would go on calling it, and hold it in memory, if the
    // listener stayed.
    window.removeEventListener('resize', this._onResize);
    this._show.abort();
    this._controls.stop();
    this._input.stop();
    this._scopeButtons.destroy();
  }

  /** The actions come when a slide that is under way has ended. */
  setScope(scope: GenericTileScope): this {
    // Just the change from Display to Actions needs the delayed way below. The way back, or
    // setting Actions again, goes through the plain setter.
    if (scope !== 'Actions' || this._isInActionScope()) {
      return this.setProperty('scope', scope);
    }
    // Set without invalidation, because a rendering now would run onBeforeRendering and abort the
    // slide halfway. The show invalidates the control later, when it is at rest.
    this.setProperty('scope', scope, true);
    this._show.pause();
    this._show.invalidateAtRest();
    return this;
  }

  override onBeforeRendering(): void {
    this._show.abort();
    this._controls.prepare();
    this._scopeButtons.update();
  }

  override onAfterRendering(): void {
    // This runs after each rendering, but adding the same function again has no effect, so there
    // is one listener at most.
    window.addEventListener('resize', this._onResize);
    this._setupResizeClassHandler();
    this._show.begin();
    this._description.update();
  }

  override ontouchstart(): void {
    this._input.pointerDown();
  }

  override ontouchend(): void {
    this._input.pointerUp();
  }

  /**
   * A cancelled touch gets no touchend, so the press that pointerDown began has to be ended here.
   */
  override ontouchcancel(): void {
    this._input.pointerUp();
  }

  override ontap(event: ControlEvent): void {
    this._input.tap(event);
  }

  override onkeydown(event: ControlEvent): void {
    this._input.keyDown(event);
  }

  override onkeyup(event: ControlEvent): void {
    this._input.keyUp(event);
  }

  override onfocusin(event: ControlEvent): void {
    this._input.focusIn(event);
  }

  override onfocusout(event: ControlEvent): void {
    this._input.focusOut(event);
  }

  /**
   * Any one of three things makes the frame small: the size behaviour, a small phone, or a single
   * tile of frame type Stretch among the others. The class is set straight on the element, without
   * a rendering, so this has to run again after each rendering as well as on a resize of the
   * window.
   */
  _setupResizeClassHandler(): void {
    const tiles = this.getTiles();
    const grid = surroundings.gridOf(this);
    const isSmall =
      this.getSizeBehavior() === 'Small' ||
      surroundings.isSmallPhone() ||
      tiles.some((tile) => tile.getFrameType() === 'Stretch');

    this.getDomRef()?.classList.toggle(surroundings.SMALL_CLASS, isSmall);
    if (grid) {
      this.toggleStyleClass('kawMSTGridContainerOneRemGap', surroundings.hasOneRemGap(grid));
      // All tiles follow the grid, also those that are not on show at the moment.
      for (const tile of tiles) {
        tile._sizing.followGrid(grid);
      }
    }
  }

  _isInActionScope(): boolean {
    return this.getScope() === 'Actions';
  }

  _canSlide(): boolean {
    // With no tile or a single one there is nothing to slide to, so the renderer leaves out the
    // controls as well.
    return !this._isInActionScope() && this.getTiles().length > 1;
  }

  _getShownTile(): GenericTile | undefined {
    // Undefined when there are no tiles or the index lies beyond the last one, so callers have to
    // allow for that.
    return this.getTiles()[this._show.index];
  }

  /** The shown tile may have been handed an Enter whose release it will not get. */
  _forgetKeysOfShownTile(): void {
    this._getShownTile()?._press.forgetKeys();
  }
}

export default SlideTile;
