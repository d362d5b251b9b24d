/**
 * The data of a content: its provider, its model and its path. Whatever arrives is held back until
 * the content's dependencies are there, and so until its configuration has been applied.
 */
import unfinishedWork from '../../../base/unfinishedWork.ts';
import type { JSONModel } from '../../../model/json/JSONModel.ts';
import type { BlockingMessage } from '../../controls/BlockingMessage.ts';
import type { DataSection } from '../../manifest.ts';
import { FormDataModel } from '../../model/FormDataModel.ts';
import cardLog from '../../util/cardLog.ts';
import { DataFeed } from '../../util/DataFeed.ts';
import type { DataProvider } from '../../util/DataProvider.ts';
import errorMessages from '../../util/errorMessages.ts';
import type { BaseContent } from '../BaseContent.ts';

export class ContentData {
  private readonly content: BaseContent;
  private path: string | undefined;
  private feed: DataFeed | undefined;
  /** Whether a change of the card's data waits for the content's configuration. */
  private isChangeDue = false;
  /** Covers the content since it could not show the latest data. */
  private failure: BlockingMessage | null = null;

  constructor(content: BaseContent) {
    this.content = content;
  }

  /** What shows the former data may keep that until the new one is there. */
  configure(section: DataSection | undefined, keepsModel = false): void {
    const { content } = this;
    const model = keepsModel ? this.feed?.model : undefined;
    this.destroy();
    if (section) {
      this.path = DataFeed.pathOf(section, content.getCardInstance());
      if (!keepsModel) {
        content.bindObject(this.path);
      }
      this.feed = this.createFeed(section, model);
    }
    if (this.hasProvider()) {
      this.refresh();
    } else {
      content.fireEvent('_dataReady');
      if ((this.feed ?? content.getCardInstance()._data).hasGivenData()) {
        this.followCard();
      }
    }
  }

  getProvider(): DataProvider | undefined {
    return this.feed?.provider;
  }

  hasProvider(): boolean {
    return !!this.getProvider();
  }

  /** Whether nobody else is going to tell the content of the data that it has. */
  isSettled(): boolean {
    return !this.hasProvider() && !this.isChangeDue;
  }

  /** Whether the section has its data at the present place. */
  isPlaceOf(section: DataSection | undefined): boolean {
    return (section && DataFeed.pathOf(section, this.content.getCardInstance())) === this.path;
  }

  refresh(): void {
    this.feed?.load();
  }

  /** Where items come from that name no path: the content's data, else the card's. */
  getItemsPath(): string | undefined {
    if (this.path === undefined) {
      const card = this.content.getCardInstance();
      return card.getBindingContext()?.getPath() ?? card._data.path;
    }
    // a relative path has led to the content's own context already
    return /^([^/>]+>)?\//.test(this.path) ? this.path : '';
  }

  /** A content that still waits for its own data goes by that. */
  followCard(): void {
    this.isChangeDue = true;
    this.whenConfigured(() => {
      this.isChangeDue = false;
      if (!this.content._awaitedEvents.has('_dataReady')) {
        this.applyChange();
      }
    });
  }

  /** The content can't show the data that it has. The message of that goes with the next data. */
  fail(error: unknown): void {
    const { content } = this;
    const card = content.getCardInstance();
    if (card._errors.isOfRequest()) {
      cardLog.error("The content can't do without the data that has failed to come", error);
      return;
    }
    content.handleError(errorMessages.configurationError(error, card));
    this.failure = content.getAggregation('_blockingMessage');
  }

  destroy(): void {
    this.feed?.destroy();
    this.feed = undefined;
    this.path = undefined;
  }

  private createFeed(section: DataSection, former: JSONModel | undefined): DataFeed {
    const { content } = this;
    const provider = content._dataProviderFactory?.create(section, content.getServiceManager());

    return new DataFeed(content.getCardInstance(), section, provider, {
      staysInView: !!section.name,
      createModel: () => {
        const model = former ?? new FormDataModel();
        content.setModel(model);
        return model;
      },
      onRequested: () => content.onDataRequested(),
      onData: (data, model, write) =>
        this.whenConfigured(() => write(() => content.setModelData(data, model))),
      onModelChange: () =>
        this.whenConfigured(() => {
          this.applyChange();
          // what the user types changes the data as well, while the next record is on its way
          if (!provider?.isOutdated()) {
            content.onDataRequestComplete();
          }
        }),
      onError: (errorInfo) => {
        content.handleError(errorInfo);
        content.onDataRequestComplete();
      },
    });
  }

  private applyChange(): void {
    const { content } = this;
    if (this.failure && this.failure === content.getAggregation('_blockingMessage')) {
      content.hideBlockingMessage();
    }
    this.failure = null;
    const card = content.getCardInstance();
    content.onDataChanged();
    const wrong = content._findForeignData();
    if (wrong) {
      throw new Error(wrong.message);
    }
    content._message.tellOfCut();
    card._errors.uncoverContent();
    content._items.publishTotal();
    content.fireEvent('_dataApplied');
    card._reportChange();
  }

  /** A step that fails becomes an error message, so that the card is answered all the same. */
  private async whenConfigured(step: () => void): Promise<void> {
    const { content } = this;
    // the first data may come before the content has been told what it depends on
    await Promise.resolve();
    if (!(await content._dependencies) || content.isDestroyed()) {
      return;
    }
    try {
      unfinishedWork.guard(step);
    } catch (error) {
      this.fail(error);
    }
  }
}

export default ContentData;
