/**
 * A card that is made from a manifest. It processes the manifest when it is rendered, and fires
 * "stateChanged" whenever what it shows has changed. This class is its face; the work is done by the
 * collaborators in card/.
 */
import '../library.ts';
import deepEqual from '../../../base/util/deepEqual.ts';
import { CardBase } from '../../../f/CardBase.ts';
import type { HeaderPosition } from '../../../f/library.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';
import { Element } from '../../core/Element.ts';
import type { ActionDefinition } from '../ActionDefinition.ts';
import { CardActions } from '../cards/actions/CardActions.ts';
import { BaseContent } from '../cards/BaseContent.ts';
import type { ShownMessage } from '../cards/content/ContentMessage.ts';
import type { FormKey } from '../cards/content/UnsentForms.ts';
import type { Footer } from '../cards/Footer.ts';
import type { CardFilter } from '../cards/filters/CardFilter.ts';
import type { CardFilterBar } from '../cards/filters/CardFilterBar.ts';
import type { CardHeader, FormFieldValue } from '../cards/parts.ts';
import type { ActionsToolbar } from '../controls/ActionsToolbar.ts';
import type {
  BlockingMessage,
  BlockingMessageDescription,
  BlockingMessageSettings,
} from '../controls/BlockingMessage.ts';
import type { Designtime } from '../Designtime.ts';
import type { Extension } from '../Extension.ts';
import { IconFormatter } from '../formatters/IconFormatter.ts';
import type { Host } from '../Host.ts';
import type { CardArea, CardDataMode, CardDisplayVariant, CardMessageType } from '../library.ts';
import type {
  CardAction,
  CardManifest,
  CardMenuAction,
  ChildCardSettings,
  ContentSection,
  DataRequest,
} from '../manifest.ts';
import type { CardDestinations } from '../util/CardDestinations.ts';
import { CardObserver } from '../util/CardObserver.ts';
import type { CardPaginator } from '../util/CardPaginator.ts';
import type { CardServiceManager } from '../util/CardServiceManager.ts';
import cardLog from '../util/cardLog.ts';
import type { DataProvider } from '../util/DataProvider.ts';
import type { DataProviderFactory } from '../util/DataProviderFactory.ts';
import { DelayedLoadingProvider } from '../util/DelayedLoadingProvider.ts';
import type { ErrorInfo } from '../util/errorMessages.ts';
import type { ManifestChange, ParameterValues } from '../util/Manifest.ts';
import CardRenderer from './CardRenderer.ts';
import bindingNamespaces from './card/bindingNamespaces.ts';
import { CardData } from './card/CardData.ts';
import { CardErrors, type CardFailure } from './card/CardErrors.ts';
import { CardFilters } from './card/CardFilters.ts';
import { CardModels } from './card/CardModels.ts';
import { CardParts } from './card/CardParts.ts';
import { CardReadiness } from './card/CardReadiness.ts';
import cardMetadata from './card/cardMetadata.ts';
import createChildCard from './card/createChildCard.ts';
import handedRecords from './card/handedRecords.ts';
import itemCounts from './card/itemCounts.ts';
import limitedInterface, { type LimitedCardInterface } from './card/limitedInterface.ts';
import loadDesigntime from './card/loadDesigntime.ts';
import loadingPlaceholders from './card/loadingPlaceholders.ts';
import { ManifestProcessing } from './card/ManifestProcessing.ts';
import manifestReaders from './card/manifestReaders.ts';
import measures from './card/measures.ts';
import { Outbox } from './card/Outbox.ts';

export class Card extends CardBase {
  static {
    declareClass(this, 'kaw.ui.integration.widgets.Card', {
      metadata: cardMetadata,
      renderer: CardRenderer,
    });
  }

  declare _processing: ManifestProcessing;
  declare _readiness: CardReadiness;
  declare _models: CardModels;
  declare _data: CardData;
  declare _filters: CardFilters;
  declare _parts: CardParts;
  declare _errors: CardErrors;
  declare _outbox: Outbox;
  /** That of a card which has ended, while its form is on its way. */
  declare _sendingExtension: Extension | undefined;
  declare _viewObserver: CardObserver;
  declare _iconFormatter: IconFormatter;
  declare _limitedInterface: LimitedCardInterface;
  /** What extensions have added to the menu of the header. */
  declare _guestEntries: Set<ActionDefinition>;
  declare _toolbar: ActionsToolbar | undefined;
  declare _opener: Card | undefined;
  declare _opening: FormKey['opening'];
  declare _designtime: Promise<Designtime> | undefined;
  declare _stateTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(...args: Arguments<Card>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this.setAggregation('_loadingProvider', new DelayedLoadingProvider());
    this._processing = new ManifestProcessing(this);
    this._readiness = new CardReadiness(this);
    this._models = new CardModels(this);
    this._data = new CardData(this);
    this._filters = new CardFilters(this);
    this._parts = new CardParts(this);
    this._errors = new CardErrors(this);
    this._outbox = new Outbox();
    this._viewObserver = new CardObserver(this);
    this._iconFormatter = new IconFormatter({ card: this });
    this._guestEntries = new Set();
    this._limitedInterface = limitedInterface(this, this._guestEntries);
  }

  /** All ends at once, but for what a form needs that is on its way: that stays until it is answered. */
  override exit(): void {
    const opener = this.getOpener();
    if (opener && !opener._bIsBeingDestroyed) {
      this.getBaseContent()?._unsentForms.leaveTo(opener);
    }
    clearTimeout(this._stateTimer);
    this._readiness.destroy();
    this._viewObserver.destroy();
    this._iconFormatter.destroy();
    this._toolbar?.destroy();
    handedRecords.forget(this);

    this._processing.abandon();
    this._data.endFeed();
    this._sendingExtension = this.getExtension();
    this.setAggregation('_extension', null, true);
    this._outbox.whenEmpty(() => {
      this._processing.destroy();
      this._data.destroy();
      this._models.destroy();
      this._sendingExtension?.destroy();
      this._sendingExtension = undefined;
    });
  }

  /** Where the host draws the card, only what works in the document needs to be rendered there. */
  override invalidate(origin?: ManagedObject): void {
    if (!this._isDrawnByHost() || this._processing.isPending() || this._needsDocument()) {
      super.invalidate(origin);
    }
  }

  override onBeforeRendering(): void {
    const showsMore = this.getOverflow() === 'ShowMore';
    this.getBaseContent()?.setDesign(this.getDesign()).setOverflowWithShowMore(showsMore);
    this.getCardFooter()?.setDetectVisibility(showsMore);
    if (this._getActualDataMode() === 'Active') {
      this.startManifestProcessing();
    }
  }

  override onAfterRendering(): void {
    if (this._processing.isManifestReady()) {
      measures.end(this, 'firstRenderingWithStaticData');
      if (this._readiness.isDataReady()) {
        measures.end(this, 'firstRenderingWithDynamicData');
      }
    }
    const root = this.getDomRef();
    if (root && this.getDataMode() === 'Auto') {
      this._viewObserver.observe(root);
    } else {
      this._viewObserver.unobserve(root);
    }
  }

  // settings

  setManifest(manifest: CardManifest | string | null | undefined): this {
    return this._setManifestSource('manifest', manifest);
  }

  setBaseUrl(baseUrl: string | null | undefined): this {
    return this._setManifestSource('baseUrl', baseUrl);
  }

  setManifestChanges(changes: ManifestChange[] | null | undefined): this {
    return this._setManifestSource('manifestChanges', changes);
  }

  setDisplayVariant(variant: CardDisplayVariant | null | undefined): this {
    this._setManifestSource('displayVariant', variant);
    this._models.internal.size.setData({ variant: this.getDisplayVariant() });
    return this;
  }

  setParameters(parameters: ParameterValues | null | undefined): this {
    this.setProperty('parameters', parameters);
    this._processing.invalidateParameters();
    this.invalidate();
    return this;
  }

  setDataMode(mode: CardDataMode | null | undefined): this {
    this.setProperty('dataMode', mode);
    if (mode === 'Inactive') {
      this._processing.abandon();
      this._outbox.whenEmpty(() => this.getDataMode() === mode && this._data.destroyFactory());
    }
    if (this._getActualDataMode() === 'Active') {
      this.refresh();
    }
    return this;
  }

  /** A host that doesn't exist yet is not handed on. */
  setHost(hostOrId: Host | string | null | undefined): this {
    this.setAssociation('host', hostOrId ?? null);
    const host = this.getHostInstance();
    if (hostOrId && !host) {
      cardLog.error(
        `Host with id '${hostOrId}' is not available during card initialization. It must be available for host specific features to work.`,
        'Make sure that the host already exists, before assigning it to the card.',
      );
      return this;
    }
    this._models.internal.context.setHost(host);
    this._data.setHost(host);
    return this.toggleStyleClass('kawFCardExperimentalCaching', !!host?.bUseExperimentalCaching);
  }

  // processing

  /** Processes the manifest again from the start, with the next rendering. */
  refresh(): void {
    this._processing.invalidateManifest();
    this.invalidate();
  }

  /**
   * Loads the data again from its first page, and leaves the parts as they are. While some of it is loading for the
   * first time, the rest may be in view and older than what the caller has changed: then it follows.
   */
  refreshData(): void {
    if (!this.isReady()) {
      this._readiness.refreshOnceReady();
    } else if (this.getDataProviderFactory()) {
      // a host that draws the card has no placeholder to show in place of the message
      if (!this._isDrawnByHost()) {
        this._errors.hideRequestErrors();
      }
      this.getPaginator()?.reset();
      this.refreshAllData();
    }
  }

  refreshAllData(): void {
    this._models.followDay();
    this._filters.followTime();
    this._data.refresh();
    this.getCardHeader()?.refreshData();
    if (this.getBaseContent()) {
      this.getBaseContent()?.refreshData();
    } else if (this.getDataProviderFactory()) {
      this._parts.applyContent();
    }
    this.getFilterBar()?.refreshData();
  }

  startManifestProcessing(): void {
    this._processing.start();
    this._refreshActionsMenu();
  }

  /** Processes that manifest in place of the card's own, without a rendering. */
  createManifest(manifest: CardManifest | string, baseUrl?: string | null): void {
    this._outbox.whenEmpty(() => {
      this._readiness.restart();
      this._processing.createManifest(manifest, baseUrl);
    });
  }

  /** Whether all parts of the latest manifest and parameters have their data, or have failed. */
  isReady(): boolean {
    return this._readiness.isReady();
  }

  isSkeleton(): boolean {
    return false;
  }

  /** All calls of one turn give one "stateChanged". */
  scheduleFireStateChanged(): void {
    clearTimeout(this._stateTimer);
    if (!this._bIsBeingDestroyed) {
      this._stateTimer = setTimeout(() => {
        this._stateTimer = undefined;
        this.fireStateChanged();
      }, 0);
    }
  }

  /** Something that the card shows has changed. Before it is ready, becoming so will tell. */
  _reportChange(): void {
    if (this.isReady() && !this._filters.isAwaitingData()) {
      this.scheduleFireStateChanged();
    }
  }

  /** Whether a "stateChanged" is to come. Until then, parts may show different states. */
  _isChanging(): boolean {
    return (
      this._stateTimer !== undefined || this._filters.isAwaitingData() || this._models.isChangeDue()
    );
  }

  _getActualDataMode(): CardDataMode {
    const mode = this.getDataMode();
    return mode === 'Auto' && this._viewObserver.isIntersected() ? 'Active' : mode;
  }

  // manifest

  /** A copy of the processed manifest at a path, as "/kaw.card/header"; "/" gives all of it. */
  getManifestEntry<Value = unknown>(path: string): Value | null | undefined {
    return manifestReaders.getEntry<Value>(this, path);
  }

  getManifestWithMergedChanges(): CardManifest {
    return manifestReaders.getRawJson(this);
  }

  /** The value of each declared parameter; null before the manifest is ready. */
  getCombinedParameters(): ParameterValues | null {
    return manifestReaders.getParameters(this);
  }

  /** The URL of a path relative to the manifest; null before there is one. */
  getRuntimeUrl(path: string): string | null {
    return manifestReaders.getRuntimeUrl(this, path);
  }

  getContentManifest(): ContentSection | null {
    return this._parts.getContentManifest();
  }

  getContentPageSize(section: ContentSection): number | null {
    return itemCounts.pageSize(this, section);
  }

  getContentMinItems(section: ContentSection): number | null {
    return itemCounts.minItems(this, section);
  }

  getTranslatedText(key: string, args?: unknown[]): string {
    return manifestReaders.getText(this, key, args);
  }

  /** For a binding text that is read within the same turn. */
  getBindingNamespaces(): ReturnType<typeof bindingNamespaces> {
    this._processing.enterOwnCode();
    return bindingNamespaces(this);
  }

  getSevereErrors(): string[] {
    return this._processing.getSevereErrors();
  }

  /** One instance for all calls; after a failure the next call tries again. */
  loadDesigntime(): Promise<Designtime> {
    this._designtime ??= loadDesigntime(this).catch((reason) => {
      this._designtime = undefined;
      return Promise.reject(reason);
    });
    return this._designtime;
  }

  // parts and collaborators

  override getCardHeader(): CardHeader | null {
    return this.getAggregation('_header') as CardHeader | null;
  }

  /** A content control, or the message that stands for one that could not be made. */
  override getCardContent(): BaseContent | BlockingMessage | null {
    return this.getAggregation('_content') as BaseContent | BlockingMessage | null;
  }

  override getCardFooter(): Footer | null {
    return this.getAggregation('_footer') as Footer | null;
  }

  override getCardHeaderPosition(): HeaderPosition {
    return this._processing.get('/kaw.card/headerPosition') === 'Bottom' ? 'Bottom' : 'Top';
  }

  getBaseContent(): BaseContent | undefined {
    const content = this.getCardContent();
    return content instanceof BaseContent ? content : undefined;
  }

  getFilterBar(): CardFilterBar | null {
    return this.getAggregation('_filterBar') as CardFilterBar | null;
  }

  getFilters(): CardFilter[] {
    return this.getFilterBar()?._getFilters() ?? [];
  }

  createFilterBar(): CardFilterBar | undefined {
    return this._filters.createBar();
  }

  getPaginator(): CardPaginator | undefined {
    return this._parts.paginator;
  }

  getHostInstance(): Host | undefined {
    return Element.getElementById(this.getHost());
  }

  /** Nobody sees the document then, so what costs time or requests can stay out of it. */
  _isDrawnByHost(): boolean {
    return !!this.getHostInstance()?.drawsCards?.();
  }

  /** The footer keeps its buttons up to date as it is rendered. */
  _needsDocument(): boolean {
    const content = this.getBaseContent();
    return !!(content?._needsDocument() || this.getFilterBar() || this.getCardFooter());
  }

  getExtension(): Extension | undefined {
    return this.getAggregation('_extension') ?? this._sendingExtension;
  }

  getIconFormatter(): IconFormatter {
    return this._iconFormatter;
  }

  // data

  getDataProviderFactory(): DataProviderFactory | undefined {
    return this._data.factory;
  }

  /** That of the card-level data section. */
  getDataProvider(): DataProvider | undefined {
    return this._data.getProvider();
  }

  getServiceManager(): CardServiceManager | undefined {
    return this._data.serviceManager;
  }

  getDestinations(): CardDestinations | undefined {
    return this._data.destinations;
  }

  getModelSizeLimit(): number {
    return this._models.getSizeLimit();
  }

  async processDestinations<Value>(value: Value): Promise<Value> {
    return this.getDestinations()?.process(value) ?? value;
  }

  resolveDestination(key: string): Promise<string> {
    return this.getDestinations()?.getUrl(key) ?? Promise.reject('The manifest is not ready.');
  }

  /** A request of its own, which shows nothing on the card. */
  request(configuration: DataRequest): Promise<unknown> {
    return this._data.request(configuration);
  }

  /** Without an area: all of them, and the card itself. */
  showLoadingPlaceholders(area?: CardArea): this {
    loadingPlaceholders.toggle(this, area, true);
    return this;
  }

  hideLoadingPlaceholders(area?: CardArea): this {
    loadingPlaceholders.toggle(this, area, false);
    return this;
  }

  onDataRequestComplete(): void {
    loadingPlaceholders.endRequest(this);
  }

  isLoading(): boolean {
    return !!this.getAggregation('_loadingProvider')?.getLoading();
  }

  _setLoading(loading: boolean): void {
    this.getAggregation('_loadingProvider')?.setLoading(loading);
  }

  // input

  setFilterValue(key: string, value: unknown): void {
    this._filters.setValue(key, value);
  }

  setFormValues(values: FormFieldValue[]): void {
    const content = this.getBaseContent();
    if (!content?.setFormFieldValue) {
      cardLog.error('Setting form element values is available only on an Object card');
      return;
    }
    for (const value of values) {
      content.setFormFieldValue(value);
    }
  }

  /** Whether the form may be submitted. */
  validateControls(): boolean {
    this.getBaseContent()?.validateControls?.(true);
    return !this._models.internal.messages.getProperty('/hasErrors');
  }

  // messages

  showMessage(text: string, type?: CardMessageType, autoClose?: boolean): void {
    this._changeMessage('showMessage', (content) => content.showMessage(text, type, autoClose));
  }

  hideMessage(): void {
    this._changeMessage('hideMessage', (content) => content.hideMessage());
  }

  /** What the message strip shows. */
  getMessage(): ShownMessage | undefined {
    return this.getBaseContent()?.getMessage();
  }

  showBlockingMessage(settings: BlockingMessageSettings): void {
    this._errors.show(settings);
  }

  hideBlockingMessage(): void {
    this._errors.hide();
  }

  getBlockingMessage(): BlockingMessageDescription | null {
    return this._errors.describe();
  }

  /** Why there is no card to show: no manifest, or none that a content can be made from. */
  getFailure(): CardFailure | null {
    return this._errors.getFailure();
  }

  _handleError(errorInfo: ErrorInfo): void {
    this._errors.handle(errorInfo);
  }

  // actions and child cards

  triggerAction(action: CardAction): void {
    const parameters = withOwnPath(action.parameters, this);
    const host = this.getHostInstance();
    CardActions.fireAction({ card: this, host, action, parameters, source: this });
  }

  showCard(settings: ChildCardSettings): void {
    this.triggerAction({ type: 'ShowCard', parameters: { ...settings } });
  }

  hide(): void {
    this.triggerAction({ type: 'HideCard' });
  }

  /** The opener is known beyond its end: what data may name in this card depends on its manifest. */
  setOpenerReference(opener: Card | string | null | undefined): this {
    this._opener = opener instanceof Card ? opener : undefined;
    return this.setAssociation('openerReference', opener ?? null);
  }

  getOpener(): Card | undefined {
    return this._opener ?? Element.getElementById(this.getOpenerReference());
  }

  getActionDefinition(index: number): ActionDefinition | undefined {
    return this.getActionDefinitions()[index];
  }

  destroyActionDefinition(definition: ActionDefinition | string | number): this {
    this.removeAggregation('actionDefinitions', definition)?.destroy();
    return this;
  }

  _createChildCard(settings: ChildCardSettings): Card {
    return createChildCard(this, settings);
  }

  _createCard(): Card {
    return new Card();
  }

  /** One toolbar serves all headers that the card ever has. */
  _getActionsToolbar(): ActionsToolbar {
    const name = 'kaw/ui/integration/controls/ActionsToolbar';
    this._toolbar ??= new (kaw.ui.requireSync(name))({ card: this });
    return this._toolbar;
  }

  /** What the host, and then the extension, wants in the menu of the header. */
  _getMenuActions(): CardMenuAction[] {
    return [this.getHostInstance(), this.getExtension()].flatMap(
      (source) => source?.getActions() ?? [],
    );
  }

  _refreshActionsMenu(): void {
    const toolbar = this.getCardHeader() && this._getActionsToolbar();
    if (toolbar && !deepEqual(this._getMenuActions(), toolbar._aActions)) {
      toolbar.initializeContent(this);
    }
  }

  /** Also the same manifest is processed again: it may have been changed in place. */
  _setManifestSource(name: string, value: unknown): this {
    this.setProperty(name, value);
    this._processing.invalidateManifest();
    this.invalidate();
    return this;
  }

  _changeMessage(operation: string, change: (content: BaseContent) => void): void {
    const content = this.getBaseContent();
    if (content) {
      change(content);
      if (!this._filters.isAwaitingData()) {
        this.scheduleFireStateChanged();
      }
    } else {
      cardLog.error(
        `'${operation}' cannot be used before the card instance is ready. Consider using the event 'manifestApplied' event.`,
      );
    }
  }
}

export default Card;

/** Code gives a path to `getRuntimeUrl`. It is one again here: steps behind a name would count as those of data. */
function withOwnPath(parameters: CardAction['parameters'], card: Card): CardAction['parameters'] {
  const manifest = parameters?.manifest;
  const own = typeof manifest === 'string' && manifest.includes('://') && card.getRuntimeUrl('');
  return own && manifest.startsWith(own)
    ? { ...parameters, manifest: manifest.slice(own.length) }
    : parameters;
}
