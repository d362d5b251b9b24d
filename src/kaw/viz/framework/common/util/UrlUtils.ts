/** The addresses of chart resources. */

export interface ParsedUrl {
  source: string;
  protocol: string;
  host: string;
  port: string;
  /** With its leading "?". */
  query: string;
  /** Not decoded; a parameter without "=" has no value. */
  params: Record<string, string | undefined>;
  file: string;
  hash: string;
  path: string;
  /** What follows the host of a web address. */
  relative: string;
  segments: string[];
}

export interface UrlInfo {
  path: string;
  /** The folder from which the path was built. */
  originalPath: string;
  /** Present when a style sheet goes with the resource. */
  hasCssFile?: string;
}

const UrlUtils = {
  /** Reads the URL as the document reads the target of a link. */
  parseUrl(source: string): ParsedUrl {
    const link = document.createElement('a');
    link.href = source;
    const path = link.pathname.replace(/^\/?/, '/');
    const segments = path.slice(1).split('/');
    const pairs = link.search.slice(1).split('&').filter(Boolean);

    return {
      source,
      protocol: link.protocol.replace(':', ''),
      host: link.hostname,
      port: link.port,
      query: link.search,
      params: Object.fromEntries(pairs.map((pair) => pair.split('='))),
      file: segments.at(-1)!,
      hash: link.hash.slice(1),
      path,
      relative: /^https?:\/\/[^/]+(.+)/.exec(link.href)?.[1] ?? '',
      segments,
    };
  },

  buildUrlInfo(url: string, folder: string, file: string): UrlInfo {
    const [base, query] = url.split('?');
    const originalPath = base.endsWith('/') ? base : `${base}/`;

    return {
      path: `${originalPath}${folder}/${file}`,
      originalPath,
      hasCssFile: query && UrlUtils.parseUrl(`http://host/?${query}`).params._viz_template_with_css,
    };
  },
};

export default UrlUtils;
