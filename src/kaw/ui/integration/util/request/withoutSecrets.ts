import headersFor from '../../../../base/security/headersFor.ts';
import sameServer from '../../../../base/security/sameServer.ts';
import type { DataRequest } from '../../manifest.ts';
import type { Card } from '../../widgets/Card.ts';

const WEB_URL = /^(https?:)?\/\//i;
const WEB_URLS = /https?:\/\/[^\s"'\\{}]+/gi;

/**
 * The request as it may go to the server that it leads to. Where data has brought a URL whose server the
 * manifest doesn't name, headers, logins and tokens of the manifest are not meant for that.
 */
function withoutSecrets(request: DataRequest, card: Card): DataRequest {
  const { url = '', batch, withCredentials: _isForOthers, ...others } = request;
  const own = card.getRuntimeUrl('') ?? '';
  if (!WEB_URL.test(url) || [own, ...findUrls(card)].some((named) => sameServer(url, named))) {
    return request;
  }

  const open = <Part extends { headers?: Record<string, string> }>(part: Part): Part =>
    part.headers ? { ...part, headers: headersFor(url, own, part.headers) } : part;
  const parts = Object.entries(batch ?? {}).map(([name, part]) => [name, open(part)]);
  return { ...open(others), url, ...(batch && { batch: Object.fromEntries(parts) }) };
}

export default withoutSecrets;

function findUrls(card: Card): string[] {
  const manifest = JSON.stringify(card._processing.getWrapper()?.getJson()) ?? '';
  return manifest.match(WEB_URLS) ?? [];
}
