/** The content whose section is an Adaptive Cards payload, or names the URL of one. */
import sameServer from '../../../base/security/sameServer.ts';
import isLoginPage from '../../../base/util/isLoginPage.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import requireModule from '../../../base/util/requireModule.ts';
import withoutQuery from '../../../base/util/withoutQuery.ts';
import { VBox } from '../../../m/VBox.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { HTML } from '../../core/HTML.ts';
import { Lib } from '../../core/Lib.ts';
import idOf from '../../model/idOf.ts';
import { JSONModel } from '../../model/json/JSONModel.ts';
import type { ContentSection, DataSection, StaticConfiguration } from '../manifest.ts';
import sentValues from '../model/sentValues.ts';
import awaitedModels from '../util/awaitedModels.ts';
import cardLog from '../util/cardLog.ts';
import { DataFeed } from '../util/DataFeed.ts';
import type { DataProvider } from '../util/DataProvider.ts';
import dataText from '../util/dataText.ts';
import type { DataError } from '../util/dataTypes.ts';
import errorMessages from '../util/errorMessages.ts';
import foreignData from '../util/foreignData.ts';
import type { UnwrittenValue } from '../util/form/formTypes.ts';
import type { Manifest } from '../util/Manifest.ts';
import providerOf from '../util/providerOf.ts';
import isDiverted from '../util/request/isDiverted.ts';
import toDataError from '../util/toDataError.ts';
import type { Card } from '../widgets/Card.ts';
import isSecondTap from './actions/isSecondTap.ts';
import type { PayloadHandlers, PayloadView } from './adaptivecards/PayloadView.ts';
import type { PayloadTemplate } from './adaptivecards/template/PayloadTemplate.ts';
import { BaseContent } from './BaseContent.ts';
import BaseContentRenderer from './BaseContentRenderer.ts';
import type { FormKey } from './content/UnsentForms.ts';
import type { FormFieldValue } from './parts.ts';

/** All its other members are the payload. */
export interface AdaptiveSection extends ContentSection {
  /** Of a payload, whose members lie over those of the section. */
  url?: string;
  /** Data that is given in place. It goes before `data`. */
  $data?: unknown;
}

// The renderer is a file of its own, so its modules are named and never imported.
const VIEW = 'kaw/ui/integration/cards/adaptivecards/PayloadView';
const ADDRESSES = 'kaw/ui/integration/cards/adaptivecards/safeAddresses';
const WEB_COMPONENTS = 'kaw/ui/integration/cards/adaptivecards/loadWebComponents';
const TEMPLATE = 'kaw/ui/integration/cards/adaptivecards/template/PayloadTemplate';
const MARKDOWN = 'kaw/ui/integration/thirdparty/markdown-it';

const ELEMENTS_READY = '_adaptiveCardElementsReady';

/**
 * How a form fails that has found no network, no token, no answer in time or a login in its place. An extension throws
 * other errors for the answers that it refuses.
 */
const UNREAD = /(Type|Syntax|Timeout|Abort)Error|CSRF token/;

export class AdaptiveContent extends BaseContent {
  static {
    declareClass(this, 'kaw.ui.integration.cards.AdaptiveContent', {
      metadata: { library: 'kaw.ui.integration' },
      renderer: BaseContentRenderer,
    });
  }

  declare _configuration: AdaptiveSection;
  declare _oCardDataProvider: DataProvider | undefined;
  /** None for a payload without data. */
  declare _oCardTemplate: PayloadTemplate | undefined;
  /** As it is shown: filled with the data. None until that has come. */
  declare _payload: StaticConfiguration | undefined;
  /** None where the host draws the cards: it shows the payload itself. */
  declare _view: PayloadView | undefined;
  /** Stands for a record without an id, until another request brings the next. */
  declare _request: object;
  /** What is known of the record in view: its id, or the request. */
  declare _record: unknown;
  /** None unless the manifest enables markdown. */
  declare _renderMarkdown: ((text: string) => string) | undefined;
  /** Whether another server than the card's has sent the payload. */
  declare _isForeign: boolean | undefined;
  /** The control into whose element the payload is drawn. */
  declare _place: HTML;

  constructor(...args: Arguments<AdaptiveContent>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this._request = {};
    this._place = new HTML();
    this.setAggregation('_content', new VBox({ items: [this._place] }));
    this.awaitEvent(ELEMENTS_READY);
  }

  override exit(): void {
    this._view?.destroy();
    this._view = this._payload = this._oCardTemplate = this._oCardDataProvider = undefined;
    super.exit();
  }

  override setCardDataProvider(provider: DataProvider | undefined): void {
    this._oCardDataProvider = provider;
  }

  override async loadDependencies(manifest?: Manifest): Promise<void> {
    await Lib.load('kaw.ui.integration.thirdparty');
    await requireModule(ADDRESSES);
    if (!this._needsDocument()) {
      return;
    }
    const hasMarkdown = manifest?.get('/kaw.card/configuration/enableMarkdown');
    [this._renderMarkdown] = await Promise.all([
      hasMarkdown ? requireModule(MARKDOWN) : undefined,
      requireModule(WEB_COMPONENTS).then((load) => load()),
      requireModule(VIEW),
    ]);
  }

  override _needsDocument(): boolean {
    return !this.getCardInstance()._isDrawnByHost();
  }

  /** Braces in a payload belong to its templating. */
  override _parseConfiguration(section: AdaptiveSection): AdaptiveSection {
    return section;
  }

  override applyConfiguration(): void {
    const url = dataText.decode(this.getConfiguration().url);

    if (this._needsDocument()) {
      this._setupAdaptiveCardDependency();
    }
    if (url) {
      this._loadManifestFromUrl(url);
    } else {
      this._setupMSCardContent();
    }
    super.applyConfiguration();
  }

  override onDataChanged(): void {
    this._followRecord();
    if (this.isBlank()) {
      this.fireEvent(ELEMENTS_READY);
    } else if (this._oCardTemplate) {
      // a service that has no record yet can answer with no content, which is a text here
      const sent = sentValues.get(this.getModel<JSONModel>(this._getModelName())?.getData());
      // a condition on the whole payload may leave nothing of it
      const payload = this._oCardTemplate.fill(this._getTemplateData(), sent) ?? {};
      this._renderMSCardContent(this._withAddresses(payload));
    }
  }

  /** Inputs that it leaves empty would wipe out what the server has. */
  override _findForeignData(): DataError | undefined {
    return this.hasForm() ? foreignData(this.getModel(this._getModelName())) : undefined;
  }

  override isCut(): boolean {
    return !!this._oCardTemplate?.isCut();
  }

  /** The values that were submitted of another record must not go out for this one. */
  _followRecord(): void {
    const record = this._readRecord();
    if (this._view && record !== this._record) {
      this._record = record;
      this.getCardInstance()._models.internal.form.setData({});
    }
  }

  _readRecord(): unknown {
    return idOf(this._getTemplateData()) ?? this._request;
  }

  /** Filled with nothing, a template shows its expressions. */
  override isBlank(): boolean {
    return !!this._oCardTemplate && !!awaitedModels.getFailure(this.getModel(this._getModelName()));
  }

  override hasForm(): boolean {
    return this._hasPart('Input.');
  }

  override isFormHidden(): boolean {
    return !!this._view && !!this.getAggregation('_blockingMessage');
  }

  override isFormSaved(): boolean {
    return !!this._view?.isSaved();
  }

  override getStaticConfiguration(): StaticConfiguration {
    return this._payload ?? {};
  }

  /**
   * A placeholder would take the field away from who is typing into it, and the next keys with it. But what is typed
   * while a changed filter brings another record would be kept for the former one. A press that ends the input into the
   * filter goes on: its user is told what becomes of it.
   */
  override isLoading(): boolean {
    const model = this.getCardInstance() && this.getModel(this._getModelName());
    const provider = model && providerOf.get(model);
    if (!super.isLoading() && !provider?.isFollowingFilter()) {
      return false;
    }
    const isReplaced = !!provider?.isLeavingRecord();
    const isHeld = this._holdsFocus() || !!this._view?.isTouched();
    const isInUse = !!this._view && isHeld && (!isReplaced || this._isPressed());
    return !isInUse;
  }

  /** Who has pressed a button, or passed it by Tab, can go on to a field of the record that is about to leave. */
  override onfocusin(): void {
    if (this.isLoading()) {
      this.invalidate();
    }
  }

  _isPressed(): boolean {
    return !!this._place.getDomRef()?.querySelector('zt5-button:focus-within');
  }

  override takeData(model: JSONModel, isRepeated: boolean, change: () => void): void {
    const isPicked = this.isBlank() || !!providerOf.get(model)?.isLeavingRecord();
    const tellOfLeft = isPicked ? undefined : this._holdTyped();
    if (!isRepeated && model === this.getModel(this._getModelName())) {
      this._request = {};
    }
    change();
    tellOfLeft?.();
  }

  /** By the beginning of its type. */
  _hasPart(type: string): boolean {
    return JSON.stringify(this._payload ?? {}).includes(`"type":"${type}`);
  }

  /**
   * Who has picked no other record doesn't know that this one has gone, with what was typed for it. The answer tells of
   * that, if it is so.
   */
  _holdTyped(): (() => void) | undefined {
    const hasTyped = this._view?.followTyped();
    // also where a listener sends the form
    if (!hasTyped?.() || !this._hasPart('Action.Submit')) {
      return undefined;
    }
    const card = this.getCardInstance();
    const record = this._readRecord();
    const form = { ...super.describeForm(), id: idOf(this._getTemplateData()) };

    return () => {
      if (record !== this._readRecord()) {
        // it may be on its way
        card._outbox.whenEmpty(() => {
          if (hasTyped() && !this.isDestroyed()) {
            this._unsentForms.add(form);
          }
        });
      }
    };
  }

  override getTypedValues(): FormFieldValue[] {
    return this._view?.getTypedValues() ?? super.getTypedValues();
  }

  override describeForm(): FormKey {
    const id = idOf(this._getTemplateData());
    const [name, isAddition] = [this._view?.describeForm(), this._view?.hasAddition()];
    return { ...super.describeForm(), id, name, isAddition };
  }

  /**
   * What its user has sent. The inputs of another server's payload could be meant for members that it was not handed: who
   * asks an insurer to call back would next pay to its account.
   */
  override findUnwritten(): UnwrittenValue[] {
    if (this._isForeign) {
      return [];
    }
    const name = this._getModelName();
    const [model, context] = [this.getModel(name), this.getBindingContext(name)];
    const changes = this._oCardTemplate?.inputs.findChanges(
      this.getCardInstance()._models.internal.form.getData(),
      (id) => !!this._view?.hasChanged(id),
    );
    return (changes ?? []).flatMap(({ path, ...change }) => {
      const place = model?.resolve(context ? path : `/${path}`, context);
      return model && place ? [{ ...change, model, path: place }] : [];
    });
  }

  override submitForm(): () => void {
    const settle = this._view?.submit() ?? super.submitForm();
    // data from before the save may have waited for the press, and is to be drawn with what was typed
    this.onAfterRendering();
    return settle;
  }

  /** Where its service hasn't read the form, it has told nobody what others have changed. */
  override onActionSubmitEnd(_response: unknown, failure?: { error: unknown }): void {
    const { message, response, responseText } = toDataError(failure?.error);
    const status = response?.status ?? 0;
    const isUnread =
      status === 401 || status >= 500 || UNREAD.test(message) || isLoginPage(responseText);
    if (!isUnread) {
      this._view?.onAnswer();
    }
  }

  override onAfterRendering(): void {
    try {
      this._renderMSCardContent(this._payload);
    } catch (error) {
      this._payload = undefined;
      this._data.fail(error);
    }
  }

  _setupAdaptiveCardDependency(): void {
    const handlers: PayloadHandlers = {
      renderMarkdown: (text) => this._renderMarkdown?.(text),
      refuse: () => this.forgetSuccess(),
      resume: () => this.onAfterRendering(),
      openUrl: (url) => this.getActions()?.fireAction(this, 'Navigation', { url }),
      submit: (data, hasInputs) => {
        const card = this.getCardInstance();
        const handler = card.getManifestEntry('/kaw.card/configuration/actionHandlers/submit');
        if (!handler && hasInputs && isSecondTap(card)) {
          return;
        }
        card._models.internal.form.setData(data ?? {});
        if (!handler) {
          this._leaveToListener();
        }
        this.getActions()?.fireAction(this, 'Submit');
      },
    };
    this._view = new (kaw.ui.requireSync(VIEW))(handlers);
  }

  /**
   * A listener sends the values, and nobody tells what becomes of them. It is missing where the script of the extension
   * has failed to load.
   */
  _leaveToListener(): void {
    const card = this.getCardInstance();
    if (card.getManifestEntry('/kaw.card/extension') && !card.getExtension()) {
      this._unsentForms.add(this.describeForm());
    } else {
      this._unsentForms.forget(this.describeForm());
      this.submitForm()();
      this._view?.onAnswer();
    }
  }

  /** An empty card would not tell its user that the payload is missing. */
  async _loadManifestFromUrl(given: string): Promise<void> {
    const card = this.getCardInstance();
    const url = card.getRuntimeUrl(given) ?? given;
    const model = new JSONModel();
    try {
      // a payload of the card's own server can send requests with the user's login
      if (await isDiverted(given, card)) {
        throw new Error('Data leads the address of the payload elsewhere.');
      }
      await model.loadData(url);
      const payload = toRecord(model.getData());
      if (!this.isDestroyed()) {
        this._takePayload(payload, url);
      }
    } catch {
      cardLog.error(
        'No JSON file found on this URL. Please provide a correct path to the JSON-serialized card object model file.',
      );
      if (!this.isDestroyed()) {
        const cause = `The payload at ${withoutQuery(url)} could not be loaded.`;
        this.handleError(errorMessages.dependenciesError(cause));
      }
    } finally {
      model.destroy();
    }
  }

  _takePayload(payload: AdaptiveSection, url: string): void {
    try {
      const card = this.getCardInstance();
      const own = [card.getRuntimeUrl('') ?? '', '/'];
      this._isForeign = !own.some((address) => sameServer(url, address));
      const limited = this._isForeign ? limitToServer(payload, url, card) : payload;
      this.setConfiguration({ ...this.getConfiguration(), ...limited });
      this._setupMSCardContent(false);
    } catch (error) {
      if (this._oCardTemplate) {
        this._data.fail(error);
      } else {
        this.handleError(errorMessages.configurationError(error, this.getCardInstance()));
      }
    }
  }

  /** A payload that a server has sent is less trusted than one in the manifest. */
  _setupMSCardContent(isTrusted = true): void {
    const { $data, data, url, ...payload } = this.getConfiguration();
    const section = this._getDataSection();
    if (!section && !this._oCardDataProvider) {
      this._renderMSCardContent(this._withAddresses(dataText.decode(payload)));
      this.fireEvent('_dataReady');
      return;
    }

    const maxRows = this.getCardInstance().getModelSizeLimit();
    this._oCardTemplate = new (kaw.ui.requireSync(TEMPLATE))(payload, { maxRows, isTrusted });
    this.setDataConfiguration(section);
    if (this._data.isSettled() && !this.getCardInstance().isLoading()) {
      // the card's data may have come before the payload
      this.onDataChanged();
      this._message.tellOfCut();
    }
  }

  _withAddresses(payload: StaticConfiguration): StaticConfiguration {
    const safeAddresses = kaw.ui.requireSync(ADDRESSES);
    return safeAddresses(payload, (source) => this.getIconFormatter()?.formatSrc(source) ?? source);
  }

  /** A content that has no element yet is drawn when it gets one. */
  _renderMSCardContent(payload: StaticConfiguration | undefined): void {
    const place = this._place.getDomRef();

    this._payload = payload;
    if (payload && place) {
      this._view?.show(payload, place, this._record);
    }
    // without a view there never is an element, nor with a skeleton or a message in its place
    if (payload && (place || !this._view || this.isSkeleton() || this.getBlockingMessage())) {
      this.fireEvent(ELEMENTS_READY);
    }
    this.setBusy(this.isLoading());
    this.getAggregation('_content')?.toggleStyleClass('kawFCardContentHidden', this.isLoading());
  }

  /** The card has models only for the names in its manifest, and so none for one in a loaded payload. */
  _getDataSection(): DataSection | undefined {
    const { $data, data } = this.getConfiguration();
    if ($data) {
      return { json: $data };
    }
    const isUnknown = data?.name && !this.getCardInstance()._models.getNamed(data.name);
    return isUnknown ? { ...data, name: undefined } : data;
  }

  /** Of the data section that serves the content. */
  _getModelName(): string | undefined {
    const section = this._getDataSection() ?? this._oCardDataProvider?.getConfiguration() ?? {};
    return DataFeed.modelNameOf(section, this.getCardInstance());
  }

  /** What lies at the path of that section. */
  _getTemplateData(): unknown {
    const name = this._getModelName();
    const context = this.getBindingContext(name);

    return context ? context.getObject() : this.getModel(name)?.getProperty('/');
  }
}

export default AdaptiveContent;

/**
 * What counts of a payload from that URL, which is another server's. It can name only data of its own: all else would
 * be asked for in the user's name, or stand beside the payload as if it were the card's.
 */
function limitToServer(payload: AdaptiveSection, url: string, card: Card): AdaptiveSection {
  const toFull = (path = '') => card.getRuntimeUrl(path) ?? path;
  const { $data, data, ...shown } = payload;
  const { json, path, request, service, extension } = data ?? {};
  // a path can lead into a model of the card
  const isOfCard = service || extension || String(path).includes('>');
  if (isOfCard || (request && !sameServer(toFull(request.url), url))) {
    throw new Error('A payload of another server can ask only that for data.');
  }
  // a redirect would bring the user's cookies to the page's own server, with an order
  const sent = request && { ...request, withCredentials: false };
  const own = { ...(!!$data && { $data }), ...(data && { data: { json, path, request: sent } }) };
  return { ...shown, ...dataText.escape(own) };
}

function toRecord(payload: unknown): AdaptiveSection {
  if (!isPlainObject(payload) || !(payload.body || payload.actions)) {
    throw new TypeError('A payload is a record with a body or actions.');
  }
  return payload;
}
