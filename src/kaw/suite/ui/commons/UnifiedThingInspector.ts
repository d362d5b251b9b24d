import Log from '../../../base/Log.ts';
import { Timers } from '../../../base/util/Timers.ts';
import type { ActionSheet } from '../../../m/ActionSheet.ts';
import type { Bar } from '../../../m/Bar.ts';
import type { Button } from '../../../m/Button.ts';
import type { NavContainer } from '../../../m/NavContainer.ts';
import type { Page } from '../../../m/Page.ts';
import type { ScrollContainer } from '../../../m/ScrollContainer.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments, EventOf } from '../../../ui/base/declared.ts';
import { ManagedObjectWatcher } from '../../../ui/base/ManagedObjectWatcher.ts';
import { Control } from '../../../ui/core/Control.ts';
import ResizeHandler from '../../../ui/core/ResizeHandler.ts';
import Device from '../../../ui/Device.ts';
import isDisplayed from '../../../ui/dom/isDisplayed.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import Keys from '../../../ui/events/KeyCodeTable.ts';
import type { Grid } from '../../../ui/layout/Grid.ts';
import type { LinkActionSheet } from './LinkActionSheet.ts';
import './library.ts';
import { FacetNavigation } from './things/FacetNavigation.ts';
import facetLayout from './things/facetLayout.ts';
import { InspectorPages } from './things/InspectorPages.ts';
import metadata from './things/inspectorMetadata.ts';
import UnifiedThingInspectorRenderer from './UnifiedThingInspectorRenderer.ts';

const COMPONENT = 'kaw.suite.ui.commons.UnifiedThingInspector';

/**
 * Presents a business object: a page with its facets, one with the content of a facet, and those that the
 * application adds.
 */
export class UnifiedThingInspector extends Control {
  static {
    declareClass(this, COMPONENT, { metadata, renderer: UnifiedThingInspectorRenderer });
  }

  declare _pages: InspectorPages;
  declare _navigation: FacetNavigation;
  declare _timers: Timers;
  /** Until the transition to the detail page has ended. */
  declare _isDetailPageTransitioning: boolean;
  declare _isAltSeen: boolean;
  declare _headerResizeId: string | undefined;
  /** The pages of the application that lead back here, each with the footer that it got. */
  declare _pushed: WeakMap<Page, Bar | undefined>;
  declare _facetDelegate: object;

  constructor(...args: Arguments<UnifiedThingInspector>) {
    super(...args);
  }

  override init(): void {
    this._isDetailPageTransitioning = false;
    this._isAltSeen = false;
    this._pushed = new WeakMap();
    this._timers = new Timers();
    this._navigation = new FacetNavigation(() => this.getDomRef());
    this._pages = new InspectorPages(this);
    this._pages.container.attachAfterNavigate(this._onNavigated, this);
    this._pages.facets.addEventDelegate({ onAfterRendering: () => this._onFacetsRendered() });
    this._facetDelegate = this._createFacetDelegate();
    // while it has none, the row of KPIs is hidden: those that a service sends later have to be made room for
    const watcher = new ManagedObjectWatcher(() => this.invalidate());
    watcher.observe(this._pages.kpis, { aggregations: ['content'] });
    this.setAggregation('_navContainer', this._pages.container, true);
    this.setAggregation('_actionSheet', this._pages.actions, true);
    this.setAggregation('_transactionSheet', this._pages.transactions, true);
    Device.orientation.attachHandler(this._updateHeaderLayoutData, this);
  }

  override exit(): void {
    Device.orientation.detachHandler(this._updateHeaderLayoutData, this);
    ResizeHandler.deregister(this._headerResizeId);
    this._timers.stopAll();
  }

  // what holds its aggregations

  _getFacets(): Grid {
    return this._pages.facets;
  }

  _getKpis(): ScrollContainer {
    return this._pages.kpis;
  }

  _getDetailPage(): Page {
    return this._pages.detail;
  }

  _getActionSheet(): ActionSheet {
    return this._pages.actions;
  }

  _getTransactionSheet(): LinkActionSheet {
    return this._pages.transactions;
  }

  // navigation

  /** Shows the content on the detail page. */
  navigateToDetailWithContent(content: Control | Control[]): this {
    const { container, detail } = this._pages;
    if (!this._isDetailPageTransitioning) {
      this.removeAllFacetContent();
      for (const control of [content].flat()) {
        this.addFacetContent(control);
      }
      this._isDetailPageTransitioning = container.getCurrentPage() !== detail;
      container.to(detail);
      detail.scrollTo(0);
    }
    return this;
  }

  /** Shows a page of the application, which leads back by its own button. */
  navigateToPage(page: Page, withFooter = true): this {
    const { container, master } = this._pages;
    if (!this._pushed.has(page)) {
      page.attachNavButtonPress(() => container.back());
    }
    this._pushed.get(page)?.destroy();
    const footer = withFooter ? (master.getFooter() as Bar).clone() : undefined;
    this._pushed.set(page, footer);
    if (footer) {
      page.setFooter(footer);
    }
    container.addPage(page).to(page);
    return this;
  }

  _onNavigated(event: EventOf<NavContainer, 'afterNavigate'>): void {
    const left = event.getParameter('from') as Control;
    const index = this._pages.container.indexOfPage(left);
    this._isDetailPageTransitioning = false;
    if (this.getDestroyPageOnBack() && event.getParameter('isBack') && index > 1) {
      left.destroy(true);
    }
    // listeners get the container's event in place of parameters
    this.fireEvent('afterNavigate', event);
  }

  // sheets

  _openActions(caller: Button): void {
    const { actions } = this._pages;
    if (actions.isOpen()) {
      actions.close();
    } else if (this.fireActionsButtonPress({ caller })) {
      openSheet(actions, actions.getButtons(), caller, 'actions');
    }
  }

  _openTransactions(caller: Button): void {
    const { transactions } = this._pages;
    if (transactions.isOpen()) {
      transactions.close();
    } else if (this.fireTransactionsButtonPress({ caller })) {
      openSheet(transactions, transactions.getItems(), caller, 'transactions');
    }
  }

  // rendering

  override onBeforeRendering(): void {
    this._pages.update();
  }

  override onAfterRendering(): void {
    ResizeHandler.deregister(this._headerResizeId);
    this._headerResizeId = this.getDomRef('header')
      ? ResizeHandler.register(this._pages.header, () => this._adjustFacetLayout())
      : undefined;
    this._updateHeaderLayoutData(Device.orientation);
  }

  /** On an upright tablet the KPIs have a row of their own. */
  getScrollClass(): string {
    return 'kawSuiteUtiKpiScrollPortrait';
  }

  _updateHeaderLayoutData({ landscape }: { landscape: boolean }): void {
    const row = this._pages.kpis.getDomRef('scroll');
    const isUpright = Device.system.tablet && !landscape;
    row?.classList.toggle(this.getScrollClass(), isUpright);
    row?.style.setProperty('width', isUpright ? '100%' : '');
  }

  // facets

  _adjustFacetLayout(): void {
    const [root, grid] = [this.getDomRef(), this._pages.facets.getDomRef()];
    if (root && grid) {
      facetLayout.arrange(root, grid, this._getFacetElements());
    }
  }

  _getFacetElements(): HTMLElement[] {
    return this.getFacets().flatMap((facet) => facet.getDomRef() ?? []);
  }

  private _onFacetsRendered(): void {
    for (const facet of this.getFacets()) {
      facet.removeEventDelegate(this._facetDelegate).addEventDelegate(this._facetDelegate);
    }
    this._timers.stop('layout');
    this._adjustFacetLayout();
    this._navigation.anchor(this._getFacetElements());
  }

  /** A facet that is rendered by itself loses what the layout has written, and may be higher now. */
  private _createFacetDelegate(): object {
    return {
      onkeydown: (event: ControlEvent) => {
        const facet = this._getFacetElements().find((element) => element === event.target);
        this._navigation.handleKey(event, facet ?? null);
      },
      onAfterRendering: () =>
        this._timers.restart('layout', () => {
          this._adjustFacetLayout();
          this._navigation.anchor(this._getFacetElements());
        }),
    };
  }

  // keys

  /** Alt with S, O or K leads to the buttons of the page that shows. */
  override onkeydown(event: ControlEvent): void {
    const buttons = new Map<number, string | false>([
      [Keys.S, this.getConfigurationVisible() && '-settings-button'],
      [Keys.O, this.getTransactionsVisible() && '-transaction-button'],
      [Keys.K, this.getActionsVisible() && '-action-button'],
    ]);
    const suffix = buttons.get(event.which!);
    this._isAltSeen ||= event.which === Keys.ALT;
    if (suffix && (this._isAltSeen || event.altKey) && !typesOtherLetter(event)) {
      const found = this.getDomRef()!.querySelectorAll<HTMLElement>(`button[id*="${suffix}"]`);
      [...found].find(isDisplayed)?.focus();
      event.stopPropagation();
    }
  }

  override onkeyup(event: ControlEvent): void {
    this._isAltSeen &&= event.which !== Keys.ALT;
  }

  /** Where Alt leads to another window, its release is never seen. */
  override onfocusout(): void {
    this._isAltSeen = false;
  }
}
export default UnifiedThingInspector;

/** In a field, Alt brings the further letters of a keyboard: a Polish one has "ó" on the key O. */
function typesOtherLetter({ key = '', which, target }: ControlEvent): boolean {
  const isOther = key.length === 1 && key.toUpperCase() !== String.fromCharCode(which!);
  return isOther && target.matches('input, textarea, [contenteditable]');
}

function openSheet(sheet: ActionSheet, entries: Control[], caller: Button, name: string): void {
  if (entries.length > 0) {
    sheet.openBy(caller);
  } else {
    Log.info(`The are no ${name} for displaying`, null, COMPONENT);
  }
}
