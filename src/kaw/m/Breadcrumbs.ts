/*
 * Shows the visible links and then the current location as one trail. The overflow object's count
 * says how many entries at the start have moved into the select, and both the renderer and the
 * position texts work on the rest. Before a rendering the links are watched anew and get hidden
 * texts with their positions. Afterwards the keyboard stops are collected, the minimum width is
 * measured and the overflow gets its turn. A change to a watched link invalidates the control,
 * which runs the whole cycle again.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { ManagedObjectWatcher } from '../ui/base/ManagedObjectWatcher.ts';
import { Control } from '../ui/core/Control.ts';
import { ItemNavigation } from '../ui/core/delegate/ItemNavigation.ts';
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import Parameters from '../ui/core/theming/Parameters.ts';
import Rem from '../ui/dom/Rem.ts';
import BreadcrumbsRenderer from './BreadcrumbsRenderer.ts';
import { TrailOverflow } from './breadcrumbs/TrailOverflow.ts';
import { Link } from './Link.ts';
import ariaAssociations from './shared/ariaAssociations.ts';
import getText from './shared/getText.ts';
import widths from './shared/widths.ts';
import { Text } from './Text.ts';
import shrinking from './toolbar/shrinking.ts';

/**
 * BreadcrumbsRenderer tests for this same class name to leave out the last separator, so change
 * both together.
 */
const CURRENT_CLASS = 'kawMBreadcrumbsCurrentLocation';
const PAGE_SIZE = 5;

/** The way to the current location, as links. The first of them move into a select when room is short. */
export class Breadcrumbs extends Control {
  static {
    declareClass(this, 'kaw.m.Breadcrumbs', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.ui.core.IShrinkable', 'kaw.m.IToolbarInteractiveControl'],
        properties: {
          currentLocationText: { type: 'string', group: 'Data', defaultValue: '' },
          separatorStyle: { type: 'kaw.m.BreadcrumbsSeparatorStyle', defaultValue: 'Slash' },
        },
        defaultAggregation: 'links',
        aggregations: {
          links: { type: 'kaw.m.Link', multiple: true, singularName: 'link' },
          _select: { type: 'kaw.m.Select', multiple: false, visibility: 'hidden' },
          _currentLocation: { type: 'kaw.m.Text', multiple: false, visibility: 'hidden' },
        },
        associations: { ariaLabelledBy: ariaAssociations.ariaLabelledBy },
      },
      renderer: BreadcrumbsRenderer,
    });
  }

  constructor(...args: Arguments<Breadcrumbs>) {
    super(...args);
  }

  /**
   * Its count is the index in the entries at which the trail begins.
   */
  declare _overflow: TrailOverflow;
  declare _navigation: ItemNavigation;
  declare _linkWatcher: ManagedObjectWatcher;
  /** They live from one rendering to the next. */
  declare _positionTexts: Map<Link, InvisibleText>;
  /** In pixels; measured once, in a toolbar that shrinks its content. */
  declare _minWidth: number | undefined;

  /**
   * The watcher is made here but observes nothing until the first rendering.
   */
  override init(): void {
    this._overflow = new TrailOverflow(this);
    this._positionTexts = new Map();
    this._linkWatcher = new ManagedObjectWatcher(() => this.invalidate());
    this._navigation = new ItemNavigation().setCycling(false).setPageSize(PAGE_SIZE);
    // Held with these modifiers, the keys are not handled by the navigation.
    this._navigation.setDisabledModifiers({
      kawnext: ['alt', 'meta'],
      kawprevious: ['alt', 'meta'],
      kawhome: ['alt'],
      kawend: ['alt'],
    });
    this.addDelegate(this._navigation);
  }

  /**
   * The position texts are held only in the map and by id in the links, so nothing else here would
   * destroy them.
   */
  override exit(): void {
    this._overflow.destroy();
    this._navigation.destroy();
    this._linkWatcher.disconnect();
    this._destroyPositionTexts();
  }

  /**
   * Creates the text control on first use and refreshes its text on every call. Both happen
   * without invalidating, because the method is also called in the middle of a rendering.
   */
  getCurrentLocation(): Text {
    let text = this.getAggregation('_currentLocation');
    if (!text) {
      text = new Text(this.getId('currentText'), { wrapping: false }).addStyleClass(CURRENT_CLASS);
      // The attributes go straight into the DOM, so they have to be set again each time the text
      // control renders.
      text.addEventDelegate({ onAfterRendering: () => this._describeCurrentLocation() });
      this.setAggregation('_currentLocation', text, true).addStyleClass(CURRENT_CLASS);
    }
    return text.setProperty('text', this.getCurrentLocationText(), true);
  }

  /**
   * Before the first rendering, or when there are no stops, the inherited answer is used.
   */
  override getFocusDomRef(): HTMLElement | null {
    return this._navigation.getItemDomRefs()[0] ?? super.getFocusDomRef();
  }

  override onBeforeRendering(): void {
    // Dropping all links first keeps removed ones from being watched and the others from being
    // watched twice.
    this._linkWatcher.disconnect();
    for (const link of this.getLinks()) {
      this._linkWatcher.observe(link, { properties: ['visible', 'text', 'enabled'] });
    }
    this._overflow.beforeRendering();
    // The old texts must go before new ones are built: the map holds one text for each link, and a
    // newer one would push out the older without destroying it.
    this._destroyPositionTexts();
    this._buildPositionTexts();
  }

  override onAfterRendering(): void {
    // Disabled links are no keyboard stops. The select may be missing and an entry may have no
    // element; the empty array makes flatMap drop both.
    const stops = [this._overflow.getShownSelect(), ...this._getControlsForBreadcrumbTrail()]
      .filter((entry) => !(entry instanceof Link) || entry.getEnabled())
      .flatMap((entry) => entry?.getFocusDomRef() ?? []);
    this._navigation.setRootDomRef(this.getDomRef()).setItemDomRefs(stops).setSelectedIndex(-1);
    this._measureMinWidth();
    // Comes last, when the root already carries any minimum width set by the measurement.
    this._overflow.afterRendering();
  }

  /** Those of the trail and those of the select. */
  _getEntries(): (Link | Text)[] {
    const links = this.getLinks().filter((link) => link.getVisible());
    // Without a text there is no current location, and the trail ends with a link.
    return this.getCurrentLocationText() ? [...links, this.getCurrentLocation()] : links;
  }

  /**
   * With five entries and a count of 2, the entries at indexes 2, 3 and 4 stay in the trail.
   */
  _getControlsForBreadcrumbTrail(): (Link | Text)[] {
    return this._getEntries().slice(this._overflow.count);
  }

  _getToolbarInteractive(): boolean {
    return true;
  }

  /**
   * Three links and a current location give the links positions 1, 2 and 3 of 4. The current
   * location counts in the total but gets its own position in _describeCurrentLocation.
   */
  _buildPositionTexts(): void {
    const trail = this._getControlsForBreadcrumbTrail();
    for (const [index, link] of trail.entries()) {
      if (link instanceof Link) {
        const text = getText('BREADCRUMB_ITEM_POS', index + 1, trail.length);
        const position = new InvisibleText({ text }).toStatic();
        // aria-labelledby replaces the text of a link as its name, so the link has to refer to
        // itself or only its position would be read.
        if (!link.getAriaLabelledBy().includes(link.getId())) {
          link.addAssociation('ariaLabelledBy', link, true);
        }
        this._positionTexts.set(link.addAssociation('ariaLabelledBy', position, true), position);
      }
    }
  }

  _destroyPositionTexts(): void {
    for (const [link, position] of this._positionTexts) {
      // A link may have been destroyed since the last rendering; its position text still has to
      // go.
      if (!link.isDestroyed()) {
        link.removeAssociation('ariaLabelledBy', position, true);
      }
      position.destroy();
    }
    this._positionTexts.clear();
  }

  /**
   * The current location is the last entry, so its position equals the length of the trail.
   */
  _describeCurrentLocation(): void {
    const count = this._getControlsForBreadcrumbTrail().length;
    const label = `${this.getCurrentLocationText()} ${getText('BREADCRUMB_ITEM_POS', count, count)}`;
    const attributes = { 'aria-current': 'page', tabindex: '0', role: 'link', 'aria-label': label };
    for (const [name, value] of Object.entries(attributes)) {
      this.getCurrentLocation().getDomRef()?.setAttribute(name, value);
    }
  }

  /** The toolbar must not shrink the current location away. */
  _measureMinWidth(): void {
    const root = this.getDomRef();
    const current = this.getAggregation('_currentLocation')?.getDomRef();
    // A width of 0 counts as not measured, so the next rendering tries again.
    if (this._minWidth || !current || !root?.classList.contains(shrinking.CLASS)) {
      return;
    }
    // The class is taken off for the measurement, to get the width without the toolbar's
    // shrinking, and put back at once.
    root.classList.remove(shrinking.CLASS);
    this._minWidth = widths.outer(current);
    root.classList.add(shrinking.CLASS);
    // The theme's value is in rem and has to become pixels before the two can be compared.
    if (this._minWidth > Rem.toPx(Parameters.get('_kaw_m_Toolbar_ShrinkItem_MinWidth'))) {
      root.style.minWidth = `${this._minWidth}px`;
    }
    if (this._minWidth) {
      this.fireEvent('_minWidthChange');
    }
  }
}
export default Breadcrumbs;
