/** Turns what goes wrong in a card into blocking messages, and knows where each one is shown. */
import mobile from '../../../../m/library.ts';
import {
  BlockingMessage,
  type BlockingMessageDescription,
  type BlockingMessageSettings,
} from '../../controls/BlockingMessage.ts';
import cardLog from '../../util/cardLog.ts';
import errorMessages, { type ErrorInfo } from '../../util/errorMessages.ts';
import type { Card } from '../Card.ts';

/** Why there is no card to show. */
export interface CardFailure {
  title: string;
  description: string;
  illustrationType: string;
}

export class CardErrors {
  private readonly card: Card;
  /** The requests that have failed and not succeeded since, each with its message. */
  private readonly requestErrors = new Map<ErrorInfo, BlockingMessageSettings>();
  /** The message of the last of them. */
  private requestMessage: BlockingMessage | undefined;
  /** What the message strip tells of a failed request beside the content. */
  private stripText: string | undefined;

  constructor(card: Card) {
    this.card = card;
  }

  handle(errorInfo: ErrorInfo): void {
    const settings = this.toMessage(errorInfo);
    if (errorInfo.requestErrorParams) {
      this.requestErrors.set(errorInfo, settings);
      this.showRequestError(errorInfo, settings);
    } else {
      this.show(settings);
    }
    if (!errorInfo.isBesideContent) {
      this.card.getPaginator()?.giveUpPage();
      this.card.getBaseContent()?._settle();
    }
  }

  /** For a manifest that can't be made into a card: the message is all that remains. */
  fail(errorInfo: ErrorInfo): void {
    const { card } = this;
    card._parts.destroy();
    card._data.reset();
    this.handle(errorInfo);
    card._readiness.reportAll();
  }

  /** Over the content; in the header of a card that shows no content; else as the content. */
  show(settings: BlockingMessageSettings): void {
    const { card } = this;
    const content = card.getBaseContent();
    if (content) {
      content.showBlockingMessage(settings);
      return;
    }

    const message = BlockingMessage.create(settings, card);
    const header = card._parts.isContentIgnored() ? card.getCardHeader() : null;
    this.getMessageControl()?.destroy();
    if (header) {
      header.setAggregation('_error', message);
    } else {
      card.setAggregation('_content', message);
      card._readiness.report('_contentReady');
    }
    card._reportChange();
  }

  /** A message that stands for a content that could not be made stays. */
  hide(): void {
    const { card } = this;
    const content = card.getBaseContent();
    if (content) {
      content.hideBlockingMessage();
    } else if (card._processing.isManifestReady() && card._parts.isContentIgnored()) {
      this.getMessageControl()?.destroy();
      card._reportChange();
    }
  }

  /** The failure of a request counts no more. Its message stays until `updateRequestMessage`. */
  forget(errorInfo: ErrorInfo): void {
    this.requestErrors.delete(errorInfo);
  }

  /** Where a failed request is shown: shows the last that still counts, or none. */
  updateRequestMessage(): void {
    const remaining = [...this.requestErrors];
    if (this.isOfRequest()) {
      this.hide();
      const last = remaining.at(-1);
      if (last) {
        this.showRequestError(...last);
      }
    }

    const isStripDue = remaining.some(([errorInfo]) => errorInfo.isBesideContent);
    if (this.stripText && !isStripDue && this.card.getMessage()?.text === this.stripText) {
      this.card.hideMessage();
    }
  }

  /** The content has new data. What has failed beside it was told over it only as long as it was blank. */
  uncoverContent(): void {
    const isBeside = [...this.requestErrors.keys()].every((errorInfo) => errorInfo.isBesideContent);
    if (isBeside && this.isOfRequest() && !this.card.getBaseContent()?.isBlank()) {
      this.updateRequestMessage();
    }
  }

  /** Whether the message that is shown goes with the next data. */
  isOfRequest(): boolean {
    return !!this.requestMessage && this.requestMessage === this.getMessageControl();
  }

  hideRequestErrors(): void {
    this.requestErrors.clear();
    this.updateRequestMessage();
  }

  describe(): BlockingMessageDescription | null {
    const content = this.card.getCardContent();
    return content instanceof BlockingMessage
      ? content.describe()
      : (content?.getBlockingMessage() ?? null);
  }

  /** The message that is shown, wherever that is. */
  getMessageControl(): BlockingMessage | undefined {
    const { card } = this;
    const places = [
      card.getCardContent(),
      card.getBaseContent()?.getAggregation('_blockingMessage'),
      card.getCardHeader()?.getAggregation('_error'),
    ];
    return places.find((control) => control instanceof BlockingMessage);
  }

  getFailure(): CardFailure | null {
    const { card } = this;
    const content = card.getCardContent();
    if (content instanceof BlockingMessage) {
      const { title, description, illustrationType } = content.describe();
      return { title, description: content.getDetails() || description, illustrationType };
    }

    const section = card._processing.get<{ type?: string; content?: object }>('/kaw.card');
    if (!card.isReady() || (section && (section.type || !section.content))) {
      return null;
    }
    const cause = card._processing.getSevereErrors().at(-1);
    const { title = '', details = '' } = errorMessages.configurationError(cause, card);
    return {
      title,
      description: details,
      illustrationType: mobile.IllustratedMessageType.ErrorScreen,
    };
  }

  /**
   * What the content shows stays in view when a header, a filter or a further page has failed: the message
   * strip tells of it. Another error stays there: who hasn't read yet that a form could not be sent would take it
   * for saved. Whether there is anything to show is known once the card is ready.
   */
  private showRequestError(errorInfo: ErrorInfo, settings: BlockingMessageSettings): void {
    const { card } = this;
    const content = errorInfo.isBesideContent ? card.getBaseContent() : undefined;
    if (content && !card.isReady()) {
      card.attachEventOnce('_ready', () => {
        if (this.requestErrors.has(errorInfo)) {
          this.showRequestError(errorInfo, settings);
        }
      });
    } else if (content && !content.isBlank()) {
      const shown = card.getMessage();
      if (shown?.type !== 'Error' || shown.text === this.stripText) {
        this.stripText = settings.title ?? '';
        card.showMessage(this.stripText, 'Error');
      }
    } else {
      this.show(settings);
      this.requestMessage = this.getMessageControl();
    }
  }

  /** An extension that has a message of its own has dealt with the error. */
  private toMessage(errorInfo: ErrorInfo): BlockingMessageSettings {
    const { card } = this;
    const response = errorInfo.requestErrorParams?.response ?? undefined;
    try {
      const replacement = card.getExtension()?.overrideBlockingMessage(response);
      if (replacement) {
        // a setting that no message can have must not cost the user the message
        BlockingMessage.create(replacement, card).destroy();
        return replacement;
      }
    } catch (error) {
      cardLog.error('The extension has failed to replace an error message', error);
    }

    const message = errorMessages.textOf(errorInfo);
    cardLog.error(message, errorInfo.originalError);
    card.fireEvent('_error', { message });
    return errorMessages.toBlockingMessage(errorInfo);
  }
}

export default CardErrors;
