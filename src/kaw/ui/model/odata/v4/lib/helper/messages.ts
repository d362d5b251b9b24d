/** Turns the errors of requests into messages, and their targets into paths of the model. */
import asList from '../../../../asList.ts';
import type { ServerMessage } from '../../ModelInterface.ts';
import type { RequestError, ServiceError } from './errors.ts';
import paths from './paths.ts';
import records from './records.ts';
import serverAnnotations from './serverAnnotations.ts';

export interface TechnicalDetails {
  httpStatus?: number;
  isConcurrentModification?: boolean;
  retryAfter?: Date;
  /** The message as the server sent it. */
  originalMessage?: object;
}

/** The metadata of an operation. */
export interface Operation {
  $kind?: string;
  /** The first parameter is then what the operation is called on. */
  $IsBound?: boolean;
  $Parameter?: { $Name: string; $Type?: string; $isCollection?: boolean }[];
  // biome-ignore lint/suspicious/noExplicitAny: metadata has further members of many kinds
  [member: string]: any;
}

/**
 * Severity that both the error and its details begin with; a ".numericSeverity" annotation in the
 * source replaces it.
 */
const ERROR = 4;
/**
 * Under these two keys toMessage leaves the failed request's error and the untouched source, from
 * which createTechnicalDetails reads later.
 */
const SOURCE_ERROR = '@$zt5.error';
const ORIGINAL_MESSAGE = '@$zt5.originalMessage';

const messages = {
  // Needs targets that are already adjusted: each message gets a copy of its target, so a later
  // adjustTargetsInError would not reach it. Without a body, the error itself becomes the one
  // message, marked as technical.
  extractMessages(error: RequestError): ServerMessage[] {
    const { error: serviceError } = error;
    if (!serviceError) {
      return [toMessage(error, error, ERROR, true)];
    }
    // decomposeError sets this flag on the copies for requests that the error does not name; only
    // their own details are told then.
    const topLevel = serviceError.$ignoreTopLevel
      ? []
      : [toMessage(serviceError, error, ERROR, true)];
    // not every service names their severity, and a field would not show why it was refused
    const details = asList(serviceError.details).map((detail) =>
      toMessage(detail, error, ERROR, detail.technical),
    );
    return [...topLevel, ...details];
  },

  createTechnicalDetails(message: ServerMessage): TechnicalDetails {
    const error: RequestError | undefined = message[SOURCE_ERROR];
    const original: object = message[ORIGINAL_MESSAGE] ?? message;
    const details: TechnicalDetails = {};

    // A network failure has status 0 and, without a cause, gets no HTTP status here. Where there
    // is a cause, all three values come from it, not from the error around it.
    if (error && (error.status || error.cause)) {
      const source: RequestError = error.cause || error;
      details.httpStatus = source.status;
      if (source.isConcurrentModification) {
        details.isConcurrentModification = true;
      }
      if (source.retryAfter) {
        details.retryAfter = source.retryAfter;
      }
    }
    if (!(original instanceof Error)) {
      let copy: object | undefined;
      // The copy is made when somebody first reads it, and the same one is handed out from then
      // on.
      Object.defineProperty(details, 'originalMessage', {
        enumerable: true,
        get: () => (copy ??= records.publicClone(original)),
      });
    }
    return details;
  },

  /**
   * Leads the targets of an operation's message to its parameters and to what it was called on. The
   * first target that remains is the message's own.
   */
  adjustTargets(
    message: ServerMessage | ServiceError,
    operation: Operation | undefined,
    parameterContextPath?: string,
    bindingParameterPath?: string,
    originalResourcePath?: string,
  ): void {
    // Remembered so that the remaining targets go back to the member they came from, be it the
    // plain one or an annotation.
    const key = message.additionalTargets
      ? 'additionalTargets'
      : serverAnnotations.getAnnotationKey(message, '.additionalTargets');
    const additional: string[] = key ? asList(message[key]) : [];
    // Order decides: with "bar" as the only parameter and "ctx" as the parameter context path,
    // target "foo" and additional target "bar" become target "ctx/bar" and an empty list.
    const [target, ...others] = [message.target, ...additional]
      .map((one) =>
        one === undefined || one === null
          ? undefined
          : messages.getAdjustedTarget(
              one,
              operation,
              parameterContextPath,
              bindingParameterPath,
              originalResourcePath,
            ),
      )
      .filter((one) => one !== undefined);

    // Changes the message in place, and leaves no target if none could be led anywhere.
    message.target = target;
    if (key) {
      (message as Record<string, unknown>)[key] = others;
    }
  },

  /** Nothing when the target names no parameter. */
  getAdjustedTarget(
    target: string,
    operation: Operation | undefined,
    parameterContextPath?: string,
    bindingParameterPath?: string,
    originalResourcePath?: string,
  ): string | undefined {
    const segments = target.split('/');
    if (segments[0] === '$Parameter') {
      segments.shift();
    } else if (originalResourcePath) {
      // Such a target is relative to the resource: "Name" with "People('1')" gives
      // "/People('1')/Name".
      return paths.buildPath(`/${originalResourcePath}`, target);
    }

    const [name, ...rest] = segments;
    const parameters = operation?.$Parameter ?? [];
    // Comes before the other parameters because the binding parameter's name gives way to the path
    // of its entity: for a first parameter "_it", "_it/Name" becomes "/People('1')/Name" if that
    // entity is the binding path.
    if (operation?.$IsBound && parameters[0]?.$Name === name) {
      return paths.buildPath(bindingParameterPath, ...rest);
    }
    const below = segments.join('/');
    if (!parameterContextPath) {
      return below;
    }
    return parameters.some((parameter) => parameter.$Name === name)
      ? `${parameterContextPath}/${below}`
      : undefined;
  },

  // Passes no original resource path, so targets without "$Parameter" are looked up as parameter
  // names too.
  adjustTargetsInError(
    error: RequestError,
    operation: Operation | undefined,
    parameterContextPath?: string,
    bindingParameterPath?: string,
  ): void {
    if (error.error) {
      for (const message of [error.error, ...asList(error.error.details)]) {
        messages.adjustTargets(message, operation, parameterContextPath, bindingParameterPath);
      }
    }
  },
};
export default messages;

function toMessage(
  source: ServerMessage | ServiceError | RequestError,
  error: RequestError,
  numericSeverity: number,
  technical: boolean | undefined,
): ServerMessage {
  const { code, target } = source as ServerMessage;
  // services may give no more than a code
  const text = serverAnnotations.textOf(source) || error.message;
  const additionalTargets =
    'additionalTargets' in source
      ? (source.additionalTargets as string[])
      : (source as ServerMessage)[
          serverAnnotations.getAnnotationKey(source, '.additionalTargets') ?? ''
        ];
  // A target is kept only if there is a resource path to resolve it against and it does not begin
  // with "$". Otherwise it moves into the text, as in "Name: Too long", so that the user still
  // sees it.
  const hasTarget = typeof target === 'string' && error.resourcePath && !target.startsWith('$');

  const message: ServerMessage = {
    code,
    message: typeof target === 'string' && !hasTarget ? `${target}: ${text}` : text,
    numericSeverity,
    technical,
    ...(hasTarget && { target }),
    additionalTargets,
    transition: true,
    [SOURCE_ERROR]: error,
    [ORIGINAL_MESSAGE]: source,
  };
  // Runs after the defaults are set, so that annotations win. They are matched by their ending,
  // whatever namespace the service uses; a long text URL is left out when no request URL is known
  // to make it absolute.
  for (const [name, value] of Object.entries(source)) {
    if (name.startsWith('@') && name.endsWith('.numericSeverity')) {
      message.numericSeverity = value;
    } else if (name.startsWith('@') && name.endsWith('.longtextUrl') && value && error.requestUrl) {
      message.longtextUrl = paths.makeAbsolute(value, error.requestUrl);
    }
  }
  return message;
}
