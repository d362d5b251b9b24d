/*
 * Builds the frame that sections share: a header with triangle, check box, title, icon and
 * settings button, and a panel below it. A click on the header only raises a request to expand or
 * hide; the owner answers by calling _expandSectionHandler() or _hideSectionHandler(), and the
 * first expansion has the subclass build the panel. Ticking the box changes the section itself and
 * then tells the owner. Sortable sections share one sortable list on their container, and the
 * section that was dragged reports its old and new position.
 */
import dragByFinger from '../../../../ui/dom/dragByFinger.ts';
import interactions from '../../../../ui/dom/interactions.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import className from '../../common/utils/className.ts';
import PropertyTriangle from '../components/PropertyTriangle.ts';
import GeoEvent from '../events/GeoEvent.ts';
import WidgetBase, { type Wrapped } from '../widgets/WidgetBase.ts';

export interface SectionConfig {
  title?: string;
  checkable?: boolean;
  configable?: boolean;
  sortable?: boolean;
  vizType?: string;
}

const { MAPBUILDER_PREFIX } = CSSConst;
const EXPANDED = `${MAPBUILDER_PREFIX}section-header-expand`;
const ORIGIN = '__origIdx';
const OWNER = '__section';
/** What sorting leaves on an element until the click that can follow. */
const DRAGGED = 'sortable.preventClickEvent';

/**
 * A block in the list of the map builder, whose owner opens and closes it. The newest stands at the top.
 */
export abstract class SectionBase<
  Config extends SectionConfig = SectionConfig,
> extends WidgetBase<Config> {
  static {
    className(this, 'kaw.viz.controls.geo.sections.SectionBase');
  }

  readonly _section$ = this._part('section');
  readonly _icon$ = this._part('section-icon');
  private readonly _triangle = new PropertyTriangle();
  private readonly _triangle$ = this._triangle
    .createTriangle()
    .addClass(`${MAPBUILDER_PREFIX}section-expand`);
  private readonly _header$ = this._part('section-header');
  private readonly _box$ = this._part('section-block', 'input');
  readonly _label$ = this._part('section-title');
  private readonly _setting$ = this._part('section-setting');
  /**
   * Undefined until the first opening; afterwards it is hidden and shown, never built again, so
   * its widgets keep their state.
   */
  private _panel$: Wrapped | undefined;
  private _storedTitle: string | undefined;
  private _isIconShown = false;
  /**
   * True between a press on the box and the next release on it, so a release whose press began
   * elsewhere does not tick.
   */
  private _isArmed = false;
  _isExpanded = false;
  /** Whether the layer shows. */
  _isTicked = true;

  constructor(container$: Wrapped, config: Config) {
    super(container$, config);
    const { title, checkable, configable, sortable, vizType } = config;

    this._storedTitle = title;
    this._box$.attr('type', 'checkbox').prop({ checked: true, disabled: !checkable });
    this._header$.append(this._triangle$, this._box$, this._label$.text(title ?? ''), this._icon$);
    if (configable) {
      this._header$.append(this._setting$);
    }
    this._section$.append(this._header$).prependTo(container$);
    this._listen();
    this.showIcon(false);
    if (vizType) {
      this.setIcon(vizType);
      this._icon$.css('visibility', '');
    }
    if (sortable) {
      this._makeSortable();
    }
  }

  /** Builds the controls of the section, when it is first opened. */
  abstract _createChildControlPanel(panel$: Wrapped): void;

  /**
   * The place among the siblings, counted from 0 at the top. It shifts when sections are added,
   * moved or removed, so it is read when an event is raised and not stored.
   */
  getSectionIdx(): number {
    return this._section$.index();
  }

  getSectionDom(): Wrapped {
    return this._section$;
  }

  title(): string;
  title(text: string, isFixed?: boolean): void;
  title(...given: [] | [string, boolean?]) {
    if (given.length === 0) {
      return this._label$.text();
    }
    const [text, isFixed] = given;
    this._label$.text(text);
    if (isFixed || this._storedTitle !== undefined) {
      this._storedTitle = text;
    }
    return undefined;
  }

  showIcon(): boolean;
  showIcon(isShown: boolean): void;
  showIcon(...given: [] | [boolean]) {
    if (given.length === 0) {
      return this._isIconShown;
    }
    [this._isIconShown] = given;
    this._icon$.css('visibility', this._isIconShown ? '' : 'hidden');
    return undefined;
  }

  setIcon(layerType: string): void {
    // Replaces the whole class attribute, which also removes the class of the former type.
    this._icon$.attr('class', `${MAPBUILDER_PREFIX}section-icon-${layerType}`);
  }

  /**
   * Changes flag, box and label colour together and raises nothing, so it can also apply a saved
   * state.
   */
  _tick(isTicked: boolean): void {
    this._isTicked = isTicked;
    this._box$.prop('checked', isTicked);
    this._label$.css('color', isTicked ? '' : '#a6a6a6');
  }

  _expandSectionHandler(): void {
    this._triangle.turnToShrinkTriangle(this._triangle$);
    this._section$.addClass(EXPANDED);
    // Removes the hover handlers of the closed state; left bound, they would hide the settings
    // when the pointer leaves an open section. The namespace spares the click handler.
    this._header$.off('.setting');
    this._setting$.show();
    if (this._panel$) {
      this._panel$.show();
    } else {
      this._panel$ = this._part('section-panel').appendTo(this._section$);
      this._createChildControlPanel(this._panel$);
    }
    this._isExpanded = true;
  }

  /** The settings of a closed section show under the pointer. */
  _hideSectionHandler(): void {
    this._panel$?.hide();
    this._section$.removeClass(EXPANDED);
    this._triangle.turnToExpandTriangle(this._triangle$);
    this._setting$.hide();
    // Unbinding first keeps repeated calls from stacking handlers.
    this._header$
      .off('.setting')
      .on('mouseenter.setting', () => this._setting$.show())
      .on('mouseleave.setting', () => this._setting$.hide());
    this._isExpanded = false;
  }

  _raiseWithIdx(type: string, data?: object): void {
    // An index inside data would win, because data is spread last.
    this._raise(type, { sectionIdx: this.getSectionIdx(), ...data });
  }

  private _listen(): void {
    this._header$.on('click', ({ target }) => {
      // A drag that ends on the element where it began can be followed by a click, which would
      // also open or close the section. The header sees that click before the list does, while the
      // mark is still set.
      if (!interactions(target).data(DRAGGED)) {
        this._raiseWithIdx(this._isExpanded ? GeoEvent.HIDE_SECTION : GeoEvent.EXPAND_SECTION);
      }
    });
    this._setting$.on('click', (event) => {
      // Otherwise the header would take the click as a request to open or close.
      event.stopPropagation();
      this._raiseWithIdx(GeoEvent.DISPLAY_SETTINGMENU);
    });
    // Returning false from click refuses the browser's own toggle and keeps the click from the
    // header. The tick is therefore made by a press and a release on the box.
    this._box$
      .on('click', () => false)
      .on('mousedown', () => {
        this._isArmed = true;
      })
      .on('mouseup', () => {
        if (this._isArmed && this._config.checkable) {
          // the browser puts the box back after the click, which is refused
          setTimeout(() => this._box$.prop('checked', this._isTicked));
          // The state is flipped first: the event type below and the timer above both read the new
          // value. From ticked, this gives HIDE_LAYER.
          this._tick(!this._isTicked);
          this._raiseWithIdx(this._isTicked ? GeoEvent.SHOW_LAYER : GeoEvent.HIDE_LAYER);
        }
        this._isArmed = false;
      });
  }

  /** One list answers the drags of all its sections, and outlives the one that has made it. */
  private _makeSortable(): void {
    const list$ = interactions(this._container$[0]);
    const positionOf = (item: HTMLElement) => interactions(item).index();
    // Stored for every sortable section, even when the list exists already, because the shared
    // update handler finds the dragged section through it.
    this._section$.data(OWNER, this);
    dragByFinger(this._header$);
    if (list$.data('ui-sortable')) {
      return;
    }
    list$.sortable({
      axis: 'y',
      handle: `.${MAPBUILDER_PREFIX}section-header`,
      start: (_event, { item }) => void item.data(ORIGIN, positionOf(item[0])),
      update: (_event, { item }) => {
        // Dragging the top section below its neighbour gives from 0 and to 1. The start position
        // was noted before the move, as it can no longer be read here.
        const positions = { from: item.data(ORIGIN), to: positionOf(item[0]) };
        (item.data(OWNER) as SectionBase)._raise(GeoEvent.REORDER_LAYER, positions);
      },
    });
  }
}
export default SectionBase;
