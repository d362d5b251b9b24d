/** The segment ";o=" of a service URL, which names the back-end system that answers. */
import Log from '../../../base/Log.ts';

/**
 * An alias wins over the other two; `system` and `client` count only together.
 */
export interface Origin {
  alias?: string;
  system?: string;
  client?: string | number;
  /** Whether it takes the place of another origin in the URL. */
  force?: boolean;
}

export interface AnnotationOrigin extends Origin {
  preOriginBaseUri?: string;
  postOriginBaseUri?: string;
}

const COMPONENT = 'kaw.ui.model.odata.ODataUtils';
/** What follows belongs to an annotation document of the catalogue service, not to its origin. */
const ANNOTATION_PATH = '/Annotations(';

const serviceOrigin = {
  set(url: string, origin?: string | Origin | null): string {
    // A URL with ";mo" behind its start is left alone, even with `force`.
    if (!url || !origin || url.indexOf(';mo') > 0) {
      return url;
    }
    const { alias, system, client, force } =
      typeof origin === 'string' ? { alias: origin } : (origin as Origin);
    const name = alias || (system && client && `sid(${system}.${client})`);
    if (!name) {
      Log.warning(
        'ODataUtils.setOrigin: No Client or System ID given for Origin',
        undefined,
        COMPONENT,
      );
      return url;
    }

    // "/srv/Orders/?x=1" splits into "/srv/Orders", "/" and "?x=1". Each part may be empty, so the
    // pattern matches any text and the result is not null.
    const [, service, slash, query] = /^([^?]*?)(\/?)(\?.*)?$/s.exec(url)!;
    const start = service.lastIndexOf('/') + 1;
    const segment = service.slice(start);
    const present = /;o=[^/;]+/;
    // Only the last segment is looked at. The origin goes before the closing slash and the query:
    // alias "B" gives "/srv/Orders;o=B/?x=1".
    if (!present.test(segment)) {
      return `${service};o=${name}${slash}${query ?? ''}`;
    }
    // Other parameters of the segment stay. The replacement is a function because "$" has a
    // special meaning in a replacement text.
    return force
      ? service.slice(0, start) +
          segment.replace(present, () => `;o=${name}`) +
          slash +
          (query ?? '')
      : url;
  },

  setForAnnotations(url: string, origin: AnnotationOrigin): string {
    const { preOriginBaseUri = '', postOriginBaseUri = '' } = origin;
    const start = url.indexOf(ANNOTATION_PATH);

    if (start >= 0) {
      if (!url.includes('/$value', start)) {
        Log.warning(
          'ODataUtils.setAnnotationOrigin: Annotation url is missing $value segment.',
          undefined,
          COMPONENT,
        );
        return url;
      }
      // Only the part before the annotation path goes to `set`, which would otherwise put the
      // origin on the last segment of the whole URL.
      return serviceOrigin.set(url.slice(0, start), origin) + url.slice(start);
    }
    // Any other base address is exchanged as text, at its first occurrence only, and `alias`,
    // `system` and `client` play no part.
    return preOriginBaseUri.includes('.vqodata')
      ? serviceOrigin.set(url, origin)
      : url.replace(preOriginBaseUri, () => postOriginBaseUri);
  },
};
export default serviceOrigin;
