import headersFor from '../../../../base/security/headersFor.ts';
import sameServer from '../../../../base/security/sameServer.ts';
import type { DataRequest } from '../../manifest.ts';
import type { Card } from '../../widgets/Card.ts';
import writtenWords from './writtenWords.ts';

const WEB_URLS = /(?:https?:)?\/\/[^\s"'\\{}]+/gi;
/** The server of the page is part of the application. */
const PAGE = '/';

/**
 * The request as it may go to the server that `url` leads to. Where only data names that, headers, logins
 * and tokens of the manifest are not meant for it.
 */
async function withoutSecrets(request: DataRequest, url: string, card: Card): Promise<DataRequest> {
  if (sameServer(url, PAGE) || (await isNamed(url, card))) {
    return request;
  }

  const { batch, withCredentials: _isForOthers, ...others } = request;
  const open = <Part extends { headers?: Record<string, string> }>(part: Part): Part =>
    part.headers ? { ...part, headers: headersFor(url, PAGE, part.headers) } : part;
  const parts = Object.entries(batch ?? {}).map(([name, part]) => [name, open(part)]);
  return { ...open(others), ...(batch && { batch: Object.fromEntries(parts) }) };
}

export default withoutSecrets;

/**
 * Whether the server is the one that the card comes from, or stands in its manifest, or in that of a card
 * which has opened it, or is a destination of the host. What the opener gives to a child card can be data:
 * parameters, the base URL, and what it fills into a manifest that stands in its own.
 */
async function isNamed(url: string, card: Card): Promise<boolean> {
  const opener = card.getOpener();
  const home = opener ? card.getManifest() : card.getRuntimeUrl('');
  if (typeof home === 'string' && sameServer(url, home)) {
    return true;
  }

  const urls = (await writtenWords.read(card)).match(WEB_URLS) ?? [];
  return urls.some((named) => sameServer(url, named)) || (!!opener && isNamed(url, opener));
}
