/** Makes message records of what servers send in headers and in the bodies of errors. */
import Log from '../../../../../base/Log.ts';
import isForbiddenName from '../../../../../base/util/isForbiddenName.ts';
import parseJSON from '../../../../../base/util/parseJSON.ts';
import withoutQuery from '../../../../../base/util/withoutQuery.ts';
import { Message } from '../../../../core/message/Message.ts';
import MessageType from '../../../../core/message/MessageType.ts';
import XMLHelper from '../../../../util/XMLHelper.ts';
import type { ODataMessageParser } from '../../ODataMessageParser.ts';
import findHeader from '../wire/findHeader.ts';
import TargetPaths, { type Target } from './TargetPaths.ts';
import type { RequestInfo, ServerMessage } from './types.ts';

const COMPONENT = 'kaw.ui.model.odata.ODataMessageParser';

/**
 * Looked up with the severity in lower case. A severity without an entry here goes into the
 * message as it was sent.
 */
const SEVERITIES: Record<string, MessageType> = {
  error: MessageType.Error,
  info: MessageType.Information,
  success: MessageType.Success,
  warning: MessageType.Warning,
};

/** Elements of an error that are no fields of its message. */
const NO_FIELDS = new Set(['details', 'errordetails', 'innererror']);

/**
 * Headers and bodies are read differently, but both end in `create`, which works out targets,
 * severity and text. Messages from bodies are created as technical, those from headers are not.
 */
export class ServerMessages {
  private readonly parser: ODataMessageParser;

  constructor(parser: ODataMessageParser) {
    this.parser = parser;
  }

  /** One message, and those among its details. */
  readHeader(info: RequestInfo): Message[] {
    const text = findHeader(this.parser.getHeaderField(), info.response.headers);
    if (!text) {
      return [];
    }

    const messages: Message[] = [];
    try {
      // Details are taken one level deep only: details of a detail are not read. If anything in
      // this block throws, the error is logged and the messages made before it are still returned.
      const main: ServerMessage = parseJSON(text);
      for (const message of [main, ...(Array.isArray(main.details) ? main.details : [])]) {
        messages.push(this.create(message, info));
      }
    } catch (error) {
      Log.error(
        `The message string returned by the back-end could not be parsed: '${(error as Error).message}'`,
        undefined,
        COMPONENT,
      );
    }
    return messages;
  }

  /**
   * The content type decides on the format; without one, a body whose first character after white
   * space is '<' is read as XML. Exceptions aren't caught here, in contrast to `readHeader`.
   */
  readBody(info: RequestInfo): Message[] {
    const { headers, body = '' } = info.response;
    const contentType = findHeader('content-type', headers);
    const isXml = contentType ? /xml/.test(contentType) : body.trimStart().startsWith('<');
    return isXml ? this.readXml(body, info) : this.readJson(body, info);
  }

  /** The message of the error, and its details. Of a change set, each request has those that are its own. */
  joinDetails(main: ServerMessage, details: ServerMessage[], info: RequestInfo): Message[] {
    const mainMessage = this.create(main, info, true);
    const contentId = findHeader('content-id', info.request.headers);
    // Messages are made for the details of other requests too, because the comparison below needs
    // their code and text. A detail counts as own when either side has no content ID or both are
    // equal.
    const messages = details.map((detail) => ({
      message: this.create(detail, info, true),
      isOwn: !contentId || !detail.ContentID || detail.ContentID === contentId,
    }));

    // Servers may repeat the main error among its details. All details are compared, not just the
    // own ones: if the request has ID 1 and the detail with ID 2 repeats the main message, neither
    // of the two is returned for this request.
    const isRepeated = messages.some(
      ({ message }) =>
        message.getCode() === mainMessage.getCode() &&
        message.getMessage() === mainMessage.getMessage(),
    );
    const own = messages.filter(({ isOwn }) => isOwn).map(({ message }) => message);
    return isRepeated ? own : [mainMessage, ...own];
  }

  /**
   * Changes the record it is given: `transition` is overwritten with the result of the three
   * checks below. `isTechnical` also decides whether an empty text is replaced.
   */
  create(given: ServerMessage, info: RequestInfo, isTechnical = false): Message {
    const isTransition =
      TargetPaths.isTransition(given.target) ||
      // XML has texts only
      [given.transient, given.transition].some((mark) => String(mark) === 'true') ||
      (isTechnical && this.parser._bPersistTechnicalMessages);
    given.transition = isTransition;
    const targets = this.findTargets(given, info, isTechnical, isTransition);
    const severity = String(given['@kaw.severity'] ?? given.severity ?? '');
    const { message: text } = given;

    // The text is either a string or an object with `value`. An empty text counts as missing, so a
    // technical message then gets the words of `describeFailure` and another one stays empty.
    // `target` and `fullTarget` are built from the same array, so equal positions belong together.
    return new Message({
      code: given.code ?? '',
      description: given.description,
      descriptionUrl: given.longtext_url ?? '',
      message:
        (text !== null && typeof text === 'object' ? text.value : text) ||
        (isTechnical ? describeFailure(info) : ''),
      type: SEVERITIES[severity.toLowerCase()] ?? severity,
      target: targets.map(({ target }) => target),
      fullTarget: targets.map(({ deepPath }) => deepPath),
      persistent: isTransition,
      technical: isTechnical,
      technicalDetails: { headers: info.response.headers, statusCode: info.response.statusCode },
      processor: this.parser.getProcessor() ?? undefined,
    });
  }

  /** For an answer that says nothing that can be read. */
  createGeneric(info: RequestInfo): Message {
    // There is no text in this record, so `create` takes it from `describeFailure`, which it does
    // for technical messages only.
    return this.create({ severity: MessageType.Error }, info, true);
  }

  private findTargets(
    given: ServerMessage,
    info: RequestInfo,
    isTechnical: boolean,
    isTransition: boolean,
  ): Target[] {
    // The first place is kept for the main target even if that is undefined, so there is at least
    // one result, and additional targets come after it.
    const targets = [
      given.target,
      ...(Array.isArray(given.additionalTargets) ? given.additionalTargets : []),
    ];
    if (given.propertyref !== undefined && targets[0] !== undefined) {
      Log.warning(
        "Used the message's 'target' property for target calculation; the property 'propertyref' is deprecated and must not be used together with 'target'",
        withoutQuery(info.url),
        COMPONENT,
      );
    }
    targets[0] ??= given.propertyref;
    return targets.map((target) =>
      TargetPaths.find(this.parser, target, info, isTechnical, isTransition),
    );
  }

  private readJson(body: string, info: RequestInfo): Message[] {
    const answer = parseJSON(body);
    const main: ServerMessage | undefined = answer?.error ?? answer?.['odata.error'];
    if (!main) {
      Log.error(
        'Error message returned by server did not contain error-field',
        undefined,
        COMPONENT,
      );
      return [this.createGeneric(info)];
    }
    main.severity = MessageType.Error;
    // An array in `details` is used even when it is empty; `innererror.errordetails` counts only
    // where `details` is no array. Anything else than an array means no details.
    const given = Array.isArray(main.details) ? main.details : main.innererror?.errordetails;
    const details: ServerMessage[] = Array.isArray(given) ? given : [];
    for (const detail of details) {
      // not every service names it, and a field without it would not show why it was refused
      detail.severity ??= MessageType.Error;
    }
    return this.joinDetails(main, details, info);
  }

  /**
   * Compares local names, so namespace prefixes don't matter. The first 'error' element gives the
   * main message; further ones are treated as details, ahead of the 'errordetail' elements.
   */
  private readXml(body: string, info: RequestInfo): Message[] {
    const document = XMLHelper.parse(body);
    const elements = Array.from(document.querySelectorAll('*'));
    const find = (name: string) => elements.filter(({ localName }) => localName === name);
    const [main, ...details] = [...find('error'), ...find('errordetail')].map(toServerMessage);
    return main ? this.joinDetails(main, details, info) : [this.createGeneric(info)];
  }
}
export default ServerMessages;

/** For users, where the server has no words for them. */
function describeFailure({ response }: RequestInfo): string {
  // A `problem` goes before the status, which may well be a success then. Status 500 without a
  // status text gives '500 ', whose last blank `trim` removes.
  const reason = response.problem ?? `${response.statusCode} ${response.statusText ?? ''}`;
  return `The request to the service has failed: ${reason}`.trim();
}

/**
 * Starts as an error, which a child element named 'severity' replaces. Of several children with
 * the same name, the last one counts.
 */
function toServerMessage(element: Element): ServerMessage {
  const fields: Record<string, string> = { severity: MessageType.Error };
  for (const child of XMLHelper.childrenOf(element)) {
    const { localName: name } = child;
    // The element names come from the answer and become keys of a plain object, hence the check
    // before anything is assigned.
    if (NO_FIELDS.has(name) || isForbiddenName(name)) {
      continue;
    }
    // A message may wrap its text in a 'value' element; then only that text is taken, not the text
    // of everything inside the message.
    const value = XMLHelper.childrenOf(child).find(({ localName }) => localName === 'value');
    fields[name] = (name === 'message' && value ? value : child).textContent ?? '';
  }
  return fields;
}
