/** What goes wrong in a card, and the messages that users see for it. */
import withoutQuery from '../../../base/util/withoutQuery.ts';
import type { BlockingMessageSettings } from '../controls/BlockingMessage.ts';
import type { HostResponse } from '../Host.ts';
import type { DataSection } from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';
import cardText from './cardText.ts';
import findMistake from './findMistake.ts';
import Utils from './Utils.ts';

/** What every part hands to the error handling of its card. */
export interface ErrorInfo {
  /** A failed request: the parameters of its provider's "error". */
  requestErrorParams?: { message?: unknown; response?: HostResponse | null };
  /** A failed request: its resolved data section. */
  requestSettings?: DataSection;
  /** The request was that of a header, a filter or a further page: what the content shows stays in view. */
  isBesideContent?: boolean;
  /** The request was to show what has just been saved. Whoever reads of an error alone would save that again. */
  isAfterSave?: boolean;
  title?: string;
  description?: string;
  details?: string | undefined;
  illustrationType?: string;
  originalError?: unknown;
}

const errorMessages = {
  configurationError(cause: unknown, card: Card): ErrorInfo {
    return causedBy(
      findMistake(cause, card._processing.get('/kaw.card')) ?? cause,
      'CARD_ERROR_CONFIGURATION_TITLE',
      'CARD_ERROR_CONFIGURATION_DESCRIPTION',
    );
  },

  dependenciesError(cause: unknown): ErrorInfo {
    return causedBy(cause, 'CARD_DATA_LOAD_DEPENDENCIES_ERROR', 'CARD_ERROR_REQUEST_DESCRIPTION');
  },

  manifestError(cause: unknown): ErrorInfo {
    return causedBy(cause, 'CARD_ERROR_MANIFEST_TITLE', 'CARD_ERROR_REQUEST_DESCRIPTION');
  },

  /** The line for the log. */
  textOf({ requestErrorParams, title = '' }: ErrorInfo): string {
    return requestErrorParams ? Utils.messageOf(requestErrorParams.message) : title;
  },

  /** Of a request only the address is told: its query, headers and bodies can hold secrets. */
  toBlockingMessage(info: ErrorInfo): BlockingMessageSettings {
    const { requestErrorParams, requestSettings, title, description, details } = info;
    if (!requestErrorParams) {
      return {
        type: 'Error',
        illustrationType: info.illustrationType,
        title,
        description,
        details,
      };
    }
    const url = requestSettings?.request?.url;
    const text = errorMessages.textOf(info);
    return {
      type: 'Error',
      title: cardText(info.isAfterSave ? 'CARD_SUBMIT_UNSEEN' : 'CARD_DATA_LOAD_ERROR'),
      description: info.isAfterSave ? '' : cardText('CARD_ERROR_REQUEST_DESCRIPTION'),
      details: typeof url === 'string' ? `${text} (${withoutQuery(url)})` : text,
      httpResponse: requestErrorParams.response ?? undefined,
    };
  },
};

function causedBy(cause: unknown, titleKey: string, descriptionKey: string): ErrorInfo {
  return {
    title: cardText(titleKey),
    description: cardText(descriptionKey),
    details: cause ? Utils.messageOf(cause) : undefined,
    originalError: cause,
  };
}

export default errorMessages;
