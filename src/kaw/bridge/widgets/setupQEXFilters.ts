/** Sends what the widget asks of its tenant through the app's business-data service. */
import type { FilterRequest } from '../../../boot/adapter/nativeHost.ts';
import escapeRegExp from '../../base/strings/escapeRegExp.ts';
import businessData from '../businessData.ts';

const tenants = new Set<RegExp>();

/** One filter for each destination. False for a destination that is no https URL. */
function setupQEXFilters(destination: string): boolean {
  const name = `qex_${destination}`;
  if (kaw.poc.existsFilter(name)) {
    return true;
  }

  const pattern = constructRegExp(destination);
  if (pattern) {
    tenants.add(pattern);
    kaw.poc.addFilter({
      name,
      regexes: [pattern],
      method: ['GET', 'POST', 'PATCH', 'PUT'],
      headerMatch: null,
      ...businessData.handlersFor(toTenantRequest),
    });
  }
  return !!pattern;
}

export default Object.assign(setupQEXFilters, {
  /** Whether the widget has a login at the URL. A card that asks there says so by its id. */
  isTenant: (url: string): boolean => [...tenants].some((pattern) => pattern.test(url)),
});

/** Matches every URL under the destination, whether or not it names the default port. */
function constructRegExp(url: string): RegExp | undefined {
  const [match, host, port = ':443', path] = /^https:\/\/([^/:]+)(:[^/]*)?\/(.*)$/s.exec(url) ?? [];
  if (!match) {
    return undefined;
  }
  const portPattern = port === ':443' ? '(?::443)?' : escapeRegExp(port);
  return new RegExp(`^https://${escapeRegExp(host)}${portPattern}/${escapeRegExp(path)}`);
}

/** What a card asks of the tenant, perhaps because data has named it, is no request of the widget. */
function toTenantRequest(...[method, url, headers, body]: FilterRequest) {
  const sent = businessData.hasCardId(headers)
    ? businessData.withoutCardId(headers)
    : businessData.withCardId(headers, 'kaw.lumidra.data');
  return [url, method, sent, body] as const;
}
