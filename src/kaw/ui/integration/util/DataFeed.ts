/** Joins the provider of a data section, the model that its data goes into, and the part that shows it. */
import deepEqual from '../../../base/util/deepEqual.ts';
import BindingInfo from '../../base/BindingInfo.ts';
import type { JSONModel } from '../../model/json/JSONModel.ts';
import type { DataSection } from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';
import awaitedModels from './awaitedModels.ts';
import BindingHelper from './BindingHelper.ts';
import BindingResolver from './BindingResolver.ts';
import cardLog from './cardLog.ts';
import type { DataProvider } from './DataProvider.ts';
import type { DataError } from './dataTypes.ts';
import type { ErrorInfo } from './errorMessages.ts';
import providerOf from './providerOf.ts';

export interface DataFeedHandlers {
  /** Of a header or a filter, whose failure costs the content nothing. */
  isBesideContent?: boolean;
  /** No message covers all that shows the data when that fails to come, so what is of another request goes. */
  staysInView?: boolean;
  /** Makes and sets the part's default model; called for a section without a name that has data. */
  createModel(): JSONModel;
  onRequested(): void;
  /** The change that brings the data into the model has to go through `write`. */
  onData(data: unknown, model: JSONModel, write: (change: () => void) => void): void;
  /** Also where another part has filled the named model. */
  onModelChange(): void;
  onError(errorInfo: ErrorInfo): void;
}

/** What the data of a model has answered. A part that is made anew goes on from there. */
interface Answered {
  section: DataSection;
  values: readonly unknown[];
}

const answered = new WeakMap<JSONModel, Answered>();

export class DataFeed {
  /** None where the section provides no data, or names a model that the card doesn't have. */
  readonly provider: DataProvider | undefined;
  readonly model: JSONModel | undefined;
  private readonly card: Card;
  private readonly onModelChange: () => void;
  /** Of the last load, if that has failed. */
  private failure: ErrorInfo | undefined;

  constructor(
    card: Card,
    section: DataSection,
    provider: DataProvider | null | undefined,
    handlers: DataFeedHandlers,
  ) {
    this.card = card;
    this.onModelChange = () => handlers.onModelChange();
    if (section.name) {
      this.model = card._models.getNamed(section.name);
    } else if (provider) {
      this.model = handlers.createModel();
      this.model.setSizeLimit(card.getModelSizeLimit());
    } else {
      // a part that only points to data goes by whoever brings that
      this.model = card._models.getData(DataFeed.modelNameOf(section, card));
    }
    this.model?.attachEvent('change', this.onModelChange);

    if (provider && this.model) {
      this.provider = provider;
      awaitedModels.add(this.model);
      takeOver(provider, section, this.model);
      providerOf.set(this.model, provider);
      this.listen(provider, section, this.model, handlers);
    } else {
      provider?.destroy();
    }
  }

  /** Where the relative bindings of the part begin. */
  static pathOf({ path }: DataSection, card: Card): string {
    const parsed = BindingHelper.createBindingInfos(path, card.getBindingNamespaces());
    return String(BindingResolver.resolveData(parsed, card) || '/');
  }

  /** Whether others have brought the data already, so that its model need not change any more. */
  hasGivenData(): boolean {
    const data: unknown = !this.provider && this.model?.getData();
    return !!data && (Array.isArray(data) || Object.keys(data).length > 0);
  }

  /** The model that the section names or points to; none for the default model. */
  static modelNameOf(section: DataSection, card: Card): string | undefined {
    const path = DataFeed.pathOf(section, card);
    return BindingInfo.splitModelPrefix({ path, model: section.name }).model;
  }

  /** Runs a change of a model. A binding that fails on the data costs only itself. */
  static write(change: () => void): void {
    try {
      change();
    } catch (error) {
      cardLog.error('A binding has failed on the data of the card', error);
    }
  }

  load(): void {
    if (this.provider && !this.provider.isDestroyed()) {
      this.provider.triggerDataUpdate();
    }
  }

  destroy(): void {
    this.model?.detachEvent('change', this.onModelChange);
    this.provider?.destroy();
    this.setFailure(undefined);
  }

  /** An answer that follows a failure takes back the message of that failure. */
  private listen(
    provider: DataProvider,
    section: DataSection,
    model: JSONModel,
    handlers: DataFeedHandlers,
  ): void {
    provider.attachDataRequested(() => handlers.onRequested());
    provider.attachDataChanged((event) => {
      if (this.failure) {
        this.setFailure(undefined);
        this.card._errors.updateRequestMessage();
      }

      const { isRepeated, deliveredFor = [], answeredOrigin } = provider;
      answered.set(model, { section, values: deliveredFor });
      handlers.onData(event.getParameter('data'), model, (bring) => {
        const content = this.card.getBaseContent();
        // a form may have all of its data beside it, as in the header
        const shown = content?._data.getProvider() ?? this.card.getDataProvider() ?? provider;
        const change = () => {
          awaitedModels.settle(model);
          const isNext = provider.origin !== answeredOrigin;
          provider.origin = answeredOrigin;
          provider.asked = provider.readAsked();
          bring();
          const records = content?.findRecordModels() ?? [];
          // the record of a form can be the card's, with what the content names beside it
          const isShown = provider === shown || model === content?.getModel();
          const bringsRecord = records.length > 0 ? records.includes(model) : isShown;
          if (isNext && bringsRecord && !provider.isLeavingRecord()) {
            this.card
              .getDataProviderFactory()
              ?.followRecord(records.map((one) => providerOf.get(one)));
          }
        };
        const paginator = this.card.getPaginator();
        const join = () => (paginator ? paginator.takePage(change) : change());
        const take = () => (content ? content.takeData(model, isRepeated, join) : join());
        DataFeed.write(take);
        if (provider === shown) {
          this.card._outbox.hasUnseenSave = false;
        }
        content?._unsentForms.follow();
      });
    });
    provider.attachError((event) => {
      const isOfPage = !handlers.isBesideContent && !!this.card.getPaginator()?.giveUpPage();
      const isOfForm = provider.readsForm() && !provider.isLeavingRecord();
      const staysInView = handlers.staysInView || isOfForm;
      const hasOther = provider.isAwaited() || !!awaitedModels.getFailure(model);
      const isWrong = staysInView && !isOfPage && hasOther;
      if (!isWrong) {
        awaitedModels.settle(model, event.getParameters());
      }
      if (!hasOther) {
        // who has gone back to that record has its data in view
        provider.origin = provider.answeredOrigin;
      }
      const keepsForm = !handlers.isBesideContent && this.isFormKept(provider, model, isOfForm);
      const { hasUnseenSave, hasFailed } = this.card._outbox;
      const failure = {
        requestErrorParams: event.getParameters(),
        requestSettings: provider.getResolvedConfiguration(),
        isBesideContent: handlers.isBesideContent || isOfPage || keepsForm,
        // who has been refused since would take that form for sent
        isAfterSave: hasUnseenSave && !hasFailed && !provider.isOutdated(),
      };
      this.setFailure(failure);
      if (isWrong) {
        this.clear(provider, model, event.getParameters());
      }
      handlers.onError(failure);
      if (keepsForm) {
        this.card.getBaseContent()?._settle();
      }
    });
  }

  /** The model has the data of another request. */
  private clear(provider: DataProvider, model: JSONModel, failure: DataError): void {
    const content = this.card.getBaseContent();
    const change = () => {
      // what has been typed belongs to the data that is still there
      awaitedModels.add(model);
      awaitedModels.settle(model, failure);
      provider.origin = provider.answeredOrigin;
      model.setData(this.card._filters.getEntriesOf(model));
    };
    DataFeed.write(() => (content ? content.clearData(model, change) : change()));
    content?._unsentForms.follow();
  }

  /**
   * Whether to leave the form to who is typing into it, since no more than a refresh has failed, or what the form has
   * asked for itself. One that is saved would look as if it were still to be sent.
   */
  private isFormKept(provider: DataProvider, model: JSONModel, isOfForm: boolean): boolean {
    const content = this.card.getBaseContent();
    const isInUse = !!content?.hasForm() && !content.isFormSaved();
    const isRefreshed = !provider.isAwaited() && !awaitedModels.getFailure(model);
    return isInUse && (isRefreshed || isOfForm);
  }

  private setFailure(failure: ErrorInfo | undefined): void {
    if (this.failure) {
      this.card._errors.forget(this.failure);
    }
    this.failure = failure;
  }
}

export default DataFeed;

/** The provider is to know whether the data that the model has is that which the section asks for. */
function takeOver(provider: DataProvider, section: DataSection, model: JSONModel): void {
  const former = answered.get(model);
  if (former) {
    const isSame = deepEqual(former.section, section, 100);
    // no section has been asked for with that value
    provider.deliveredFor = isSame ? former.values : [former];
    provider.follow(providerOf.get(model));
  }
}
