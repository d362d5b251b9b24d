/**
 * The base of every content type of a card. It has the content's data, readiness, placeholder and
 * messages; a subclass builds its inner control in `applyConfiguration` and follows the data in
 * `onDataChanged`.
 */
import '../library.ts';
import type { PlaceholderBase } from '../../../f/cards/loading/PlaceholderBase.ts';
import pressKeys from '../../../m/shared/pressKeys.ts';
import type { AggregationBindingInfo } from '../../base/bindingRecords.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';
import { Control } from '../../core/Control.ts';
import { Element } from '../../core/Element.ts';
import focusedElement from '../../core/element/focusedElement.ts';
import isWithin from '../../core/element/isWithin.ts';
import Geometry from '../../dom/Geometry.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import type { JSONModel } from '../../model/json/JSONModel.ts';
import type { ListBinding } from '../../model/ListBinding.ts';
import type { Model } from '../../model/Model.ts';
import {
  BlockingMessage,
  type BlockingMessageDescription,
  type BlockingMessageSettings,
} from '../controls/BlockingMessage.ts';
import type { OverflowHandler } from '../delegate/OverflowHandler.ts';
import type { IconFormatter } from '../formatters/IconFormatter.ts';
import type { CardMessageType } from '../library.ts';
import type {
  ContentSection,
  DataSection,
  NoDataSection,
  StaticConfiguration,
} from '../manifest.ts';
import BindingHelper from '../util/BindingHelper.ts';
import BindingResolver from '../util/BindingResolver.ts';
import type { CardPaginator } from '../util/CardPaginator.ts';
import type { CardServiceManager } from '../util/CardServiceManager.ts';
import type { DataProvider } from '../util/DataProvider.ts';
import type { DataProviderFactory } from '../util/DataProviderFactory.ts';
import type { DataError } from '../util/dataTypes.ts';
import type { ErrorInfo } from '../util/errorMessages.ts';
import foreignData from '../util/foreignData.ts';
import type { UnwrittenValue } from '../util/form/formTypes.ts';
import { LoadingProvider } from '../util/LoadingProvider.ts';
import type { Manifest } from '../util/Manifest.ts';
import type { Card } from '../widgets/Card.ts';
import type { CardActions } from './actions/CardActions.ts';
import BaseContentRenderer from './BaseContentRenderer.ts';
import { ContentData } from './content/ContentData.ts';
import { ContentItems } from './content/ContentItems.ts';
import { ContentMessage, type ShownMessage } from './content/ContentMessage.ts';
import noDataMessage from './content/noDataMessage.ts';
import { type FormKey, UnsentForms } from './content/UnsentForms.ts';
import type { FormFieldValue } from './parts.ts';

const hidden = { multiple: false, visibility: 'hidden' } as const;

export class BaseContent extends Control {
  static {
    declareClass(this, 'kaw.ui.integration.cards.BaseContent', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: {
          design: { type: 'kaw.ui.integration.CardDesign', defaultValue: 'Solid' },
          overflowWithShowMore: { type: 'boolean', defaultValue: false },
        },
        aggregations: {
          /** The inner control, which shows the data. */
          _content: { type: 'kaw.ui.core.Control', ...hidden },
          _loadingProvider: { type: 'kaw.ui.integration.util.LoadingProvider', ...hidden },
          _loadingPlaceholder: { type: 'kaw.f.cards.loading.PlaceholderBase', ...hidden },
          _messageContainer: { type: 'kaw.m.FlexBox', ...hidden },
          _blockingMessage: { type: 'kaw.ui.integration.controls.BlockingMessage', ...hidden },
        },
        associations: { card: { type: 'kaw.ui.integration.widgets.Card' } },
        events: {
          /** All awaited events have come. */
          ready: {},
          /** The content as a whole has been pressed. */
          press: { parameters: { originalEvent: { type: 'object' } } },
        },
      },
      renderer: BaseContentRenderer,
    });
  }

  /** A content type declares this anew with the type of its section. */
  declare _configuration: ContentSection;
  declare _parsedConfiguration: this['_configuration'];
  declare _noDataConfiguration: NoDataSection | undefined;

  declare _serviceManager: CardServiceManager | undefined;
  declare _dataProviderFactory: DataProviderFactory | undefined;
  declare _iconFormatter: IconFormatter | undefined;
  declare _actions: CardActions | undefined;
  /** True when what the content and the extension need is there, false when that has failed. */
  declare _dependencies: Promise<boolean>;

  declare _awaitedEvents: Set<string>;
  declare _data: ContentData;
  declare _items: ContentItems;
  declare _message: ContentMessage;
  declare _unsentForms: UnsentForms;
  declare _overflowHandler: OverflowHandler | undefined;
  /** In pixels, while a placeholder covers the content. */
  declare _measuredMinHeight: number | undefined;
  declare _bPressedSpace: boolean;
  declare _bPressedEscapeOrShift: boolean;

  constructor(...args: Arguments<BaseContent>) {
    super(...args);
  }

  override init(): void {
    this._configuration = {};
    this._parsedConfiguration = {};
    this._dependencies = Promise.resolve(true);
    this._awaitedEvents = new Set();
    this._data = new ContentData(this);
    this._items = new ContentItems(this);
    this._message = new ContentMessage(this);
    this._unsentForms = new UnsentForms(this);
    this.setAggregation('_loadingProvider', new LoadingProvider());
    this.awaitEvent('_dataReady');
    this.awaitEvent('_actionContentReady');
  }

  override exit(): void {
    this.hideLoadingPlaceholders();
    this._awaitedEvents.clear();
    this._items.destroy();
    this._data.destroy();
    this._message.hide();
    this._actions?.destroy();
    this._overflowHandler?.destroy();
    this._actions = undefined;
    this._serviceManager = undefined;
    this._dataProviderFactory = undefined;
    this._iconFormatter = undefined;
  }

  // what a content type overrides or adds

  /** Loads the modules that only this type needs. */
  loadDependencies(_manifest?: Manifest): Promise<unknown> {
    return Promise.resolve();
  }

  /** Runs once, before any data is handed on. Every path must end in "_actionContentReady". */
  applyConfiguration(): void {
    this.fireEvent('_actionContentReady');
  }

  /** The content's own data has changed, or that of its card. */
  onDataChanged(): void {}

  /** What it shows one by one: items, or the rows of a chart. */
  _getEntries(): ListBinding | undefined {
    return this._items.getBinding();
  }

  /** Why it has nothing to show of data that has come. */
  _findForeignData(): DataError | undefined {
    const entries = this._getEntries();
    const readsMembers = BindingHelper.getParts(this.getParsedConfiguration()).some(
      ({ path, model }) => /^[^/]/.test(path!) && this.getModel(model) === entries?.getModel(),
    );
    return readsMembers ? foreignData.ofEntries(entries) : foreignData(entries?.getModel());
  }

  /** Whether its data has more entries than it takes. */
  isCut(): boolean {
    return false;
  }

  createLoadingPlaceholder(_configuration: this['_configuration']): PlaceholderBase | undefined {
    return new (kaw.ui.requireSync('kaw/f/cards/loading/GenericPlaceholder'))();
  }

  /** What the content shows, free of bindings. */
  getStaticConfiguration(): StaticConfiguration {
    const path = this.getBindingContext()?.getPath();
    const { data, componentManifest, ...shown }: ContentSection = this.getParsedConfiguration();
    return BindingResolver.resolveValue(shown, this, path, true);
  }

  onActionSubmitStart(_formData: unknown): void {}

  onActionSubmitEnd(_response: unknown, _failure?: { error: unknown }): void {}

  _supportsOverflow(): boolean {
    return false;
  }

  /** False keeps the placeholder from being rendered, as for a table without columns. */
  _hasPlaceholderContent(): boolean {
    return true;
  }

  /** The section with binding infos for its binding texts. Data sections keep their texts. */
  _parseConfiguration(section: this['_configuration']): this['_configuration'] {
    const { data, componentManifest, ...rest } = section;
    const namespaces = this.getCardInstance().getBindingNamespaces();
    return { ...section, ...BindingHelper.createBindingInfos(rest, namespaces) };
  }

  /** Of list-like contents. */
  setPaginator?(paginator: CardPaginator | undefined): unknown;
  /** Of a content that takes its data from the card, in place of a data section of its own. */
  setCardDataProvider?(provider: DataProvider | undefined): unknown;
  /** Of contents with a form. The findings go into the card's model "messages". */
  validateControls?(showsErrors: boolean): unknown;
  setFormFieldValue?(field: FormFieldValue): void;

  /** Of its form: what the user has typed, and not submitted. */
  getTypedValues(): FormFieldValue[] {
    return [];
  }

  /** Whether there is nothing to see in it without data that has failed to come. */
  isBlank(): boolean {
    return this._items.isEmpty();
  }

  /** Whether it shows fields to fill in. */
  hasForm(): boolean {
    return false;
  }

  /** Whether a message stands in place of a form, which nobody can mean to submit then. */
  isFormHidden(): boolean {
    return false;
  }

  /** Whether it shows a form that this section would make again, if perhaps with other data. */
  isFormOf(_section: ContentSection | null): boolean {
    return false;
  }

  /** Whether the server has taken all of what its form shows, which is to give way to the next data. */
  isFormSaved(): boolean {
    return false;
  }

  /** Whether the user sees another form than this, in a host that draws the card: what is done there is not meant for it. */
  isFormUnread(): boolean {
    return false;
  }

  /** Whether data that its form shows has failed to come. */
  isFormIncomplete(): boolean {
    return false;
  }

  /** The form that the user is sending. */
  describeForm(): FormKey {
    const card = this.getCardInstance();
    return { filters: card._filters.getPicked(), opening: card._opening };
  }

  /** Those that have the record of the form, where that is known by an id. */
  findRecordModels(): Model[] {
    return [];
  }

  /** The data of the model gets what is in its form, as far as its fields haven't changed that themselves. */
  writeData(_model: Model): void {}

  /** What belongs to the form's record besides, and stands in no data of the card until that comes anew. */
  findUnwritten(): UnwrittenValue[] {
    return [];
  }

  /** The user sends the form as it is; the answer is to be called once the server has taken that. */
  submitForm(): () => void {
    return () => {};
  }

  /**
   * Runs a change that brings new data into a model of the card, be it that of another part. `isRepeated`:
   * the data before has answered the same request.
   */
  takeData(_model: JSONModel, _isRepeated: boolean, change: () => void): void {
    change();
  }

  /** Runs a change that takes the data out of a model of the card, since what it should show has failed to come. */
  clearData(_model: JSONModel, change: () => void): void {
    change();
  }

  // what the content is given

  getCardInstance(): Card {
    return Element.getElementById<Card>(this.getCard())!;
  }

  setConfiguration(section: this['_configuration']): this {
    this._configuration = section;
    this._parsedConfiguration = this._parseConfiguration(section);
    return this;
  }

  /** Goes on with a section that differs only in what data it asks for. The former stays until the new is there. */
  followConfiguration(section: this['_configuration']): void {
    this.setConfiguration(section);
    if (this._data.hasProvider()) {
      this.awaitEvent('_dataReady');
      this._data.configure(section.data, true);
    }
  }

  getConfiguration(): this['_configuration'] {
    return this._configuration;
  }

  /** One record for all callers, who leave it as it is. */
  getParsedConfiguration(): this['_configuration'] {
    return this._parsedConfiguration;
  }

  setNoDataConfiguration(section: NoDataSection | undefined): void {
    this._noDataConfiguration = section;
  }

  setServiceManager(serviceManager: CardServiceManager | undefined): void {
    this._serviceManager = serviceManager;
  }

  getServiceManager(): CardServiceManager | undefined {
    return this._serviceManager;
  }

  setDataProviderFactory(factory: DataProviderFactory | undefined): void {
    this._dataProviderFactory = factory;
  }

  setIconFormatter(formatter: IconFormatter | undefined): void {
    this._iconFormatter = formatter;
  }

  getIconFormatter(): IconFormatter | undefined {
    return this._iconFormatter;
  }

  setActions(actions: CardActions): void {
    this._actions = actions;
  }

  getActions(): CardActions | undefined {
    return this._actions;
  }

  setLoadDependenciesPromise(dependencies: Promise<boolean>): void {
    this._dependencies = dependencies;
  }

  getHeaderTitleId(): string | undefined {
    return this.getCardInstance().getCardHeader()?.getTitleId();
  }

  isInteractive(): boolean {
    return this.hasListeners('press');
  }

  /** A message in place of the content has no action. */
  isPressable(): boolean {
    return this.isInteractive() && !this.getAggregation('_blockingMessage');
  }

  isSkeleton(): boolean {
    return this.getCardInstance().isSkeleton();
  }

  // readiness

  /** The content is not ready until it fires that event. */
  awaitEvent(name: string): void {
    if (!this._awaitedEvents.has(name)) {
      this._awaitedEvents.add(name);
      this.showLoadingPlaceholders(true);
      this.attachEventOnce(name, () => this._settle([name]));
    }
  }

  isReady(): boolean {
    return this._awaitedEvents.size === 0;
  }

  /** Stops waiting for those events, by default for all. */
  _settle(names = [...this._awaitedEvents]): void {
    const settled = names.filter((name) => this._awaitedEvents.delete(name));
    if (settled.length > 0 && this.isReady()) {
      this.hideLoadingPlaceholders();
      this.fireReady();
    }
  }

  /** A blocking message is covered only by force. */
  showLoadingPlaceholders(force = false): void {
    if (force || !this.getAggregation('_blockingMessage')) {
      this.getAggregation('_loadingProvider')?.setLoading(true);
    }
  }

  /** Due before a placeholder covers the content, which must not make the page jump under its reader. */
  keepHeight(): void {
    const element = this.isReady() ? this.getDomRef() : null;
    this._measuredMinHeight = (element && Geometry.boxOf(element).height) || undefined;
  }

  hideLoadingPlaceholders(): void {
    this.getAggregation('_loadingProvider')?.setLoading(false);
  }

  /** A content without data of its own loads as long as its card does. */
  isLoading(): boolean {
    const isOwn = !!this.getAggregation('_loadingProvider')?.getLoading();
    return isOwn || (!this._data.hasProvider() && !!this.getCardInstance()?.isLoading());
  }

  _holdsFocus(): boolean {
    const focused = focusedElement();
    return !!focused && isWithin(focused, this);
  }

  // data

  /** Starts loading the content's own data, if the section names any. */
  setDataConfiguration(section: DataSection | undefined): void {
    this._data.configure(section);
  }

  refreshData(): void {
    this._data.refresh();
  }

  onDataRequested(): void {
    this.keepHeight();
    this.showLoadingPlaceholders();
  }

  onDataRequestComplete(): void {
    this.fireEvent('_dataReady');
    if (this.isReady()) {
      this.hideLoadingPlaceholders();
    }
  }

  setModelData(data: unknown, model: JSONModel): void {
    model.setData(data);
  }

  onCardDataChanged(): void {
    this._data.followCard();
  }

  /** Binds the items of the inner control, by default to the content's data, and counts them. */
  _bindAggregationToControl(
    name: string,
    control: ManagedObject,
    bindingInfo: AggregationBindingInfo | undefined,
  ): void {
    const path = bindingInfo?.path || this._data.getItemsPath();
    this._items.isList = true;
    if (bindingInfo && path !== undefined) {
      this._items.bind(name, control, { ...bindingInfo, path });
    }
  }

  // messages

  handleError(errorInfo: ErrorInfo): void {
    this.fireEvent('_error', { errorInfo });
  }

  showMessage(text: string, type: CardMessageType = 'Information', autoClose?: boolean): void {
    this._message.show(text, type, autoClose);
  }

  hideMessage(): void {
    this._message.hide();
  }

  getMessage(): ShownMessage | undefined {
    return this._message.describe();
  }

  /** A form is held back: a "Saved" is that of the former one, and would now be read as this one's. */
  forgetSuccess(): void {
    if (this.getMessage()?.type === 'Success') {
      this.getCardInstance().hideMessage();
    }
  }

  /** An error ends all waiting: the content has nothing more to show. */
  showBlockingMessage(settings: BlockingMessageSettings): void {
    const message = BlockingMessage.create(settings, this.getCardInstance());
    this.destroyAggregation('_blockingMessage');
    this.setAggregation('_blockingMessage', message);
    if (message.getType() === 'Error') {
      this._settle();
      this.hideLoadingPlaceholders();
    }
    this.getCardInstance()._reportChange();
  }

  hideBlockingMessage(): void {
    if (this.getAggregation('_blockingMessage')) {
      this.destroyAggregation('_blockingMessage');
      this.getCardInstance()._reportChange();
    }
  }

  getBlockingMessage(): BlockingMessageDescription | null {
    const message = this.getAggregation('_blockingMessage');
    return (
      message && {
        ...message.describe(),
        httpResponse: message.getHttpResponse(),
        additionalContent: message.getAdditionalContent(),
      }
    );
  }

  /** What the manifest says goes before the defaults. An error stays: it is why there is no data. */
  showNoDataMessage(defaults: BlockingMessageSettings = {}): void {
    if (this.getAggregation('_blockingMessage')?.getType() !== 'Error') {
      const card = this.getCardInstance();
      this.showBlockingMessage(noDataMessage(this._noDataConfiguration, defaults, card));
    }
  }

  hideNoDataMessage(): void {
    if (this.getAggregation('_blockingMessage')?.getType() === 'NoData') {
      this.hideBlockingMessage();
    }
  }

  // rendering

  /** Whether it works only in the document, even where nobody sees that. */
  _needsDocument(): boolean {
    return true;
  }

  override onBeforeRendering(): void {
    const card = this.getCardInstance();
    if (!card) {
      return;
    }
    if (!this.isLoading()) {
      this._measuredMinHeight = undefined;
    }
    if (!this.getAggregation('_loadingPlaceholder')) {
      const placeholder = this.createLoadingPlaceholder(this.getParsedConfiguration());
      this.setAggregation('_loadingPlaceholder', placeholder);
    }
    this.getAggregation('_loadingPlaceholder')
      ?.setRenderTooltip(card.getPreviewMode() !== 'Abstract')
      .setHasContent(this._hasPlaceholderContent());

    if (!this._overflowHandler && this.getOverflowWithShowMore() && this._supportsOverflow()) {
      const Handler = kaw.ui.requireSync('kaw/ui/integration/delegate/OverflowHandler');
      this._overflowHandler = new Handler(this);
      this._overflowHandler.attach();
    }
  }

  override ontap(event: ControlEvent): void {
    if (this.isPressable() && !event.isMarked()) {
      event.setMarked();
      this.firePress({ originalEvent: event });
    }
  }

  override onkeydown(event: ControlEvent): void {
    if (this._hasKey(event) && pressKeys.pressesOnDown(this, event)) {
      this.firePress({ originalEvent: event });
    }
  }

  override onkeyup(event: ControlEvent): void {
    if (this._hasKey(event) && pressKeys.pressesOnUp(this, event)) {
      this.firePress({ originalEvent: event });
    }
  }

  override onfocusout(): void {
    pressKeys.reset(this);
  }

  /** The keys of what stands in the content are not for the whole. */
  _hasKey(event: ControlEvent): boolean {
    return this.isPressable() && event.target === this.getDomRef();
  }
}

export default BaseContent;
