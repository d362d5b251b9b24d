/** A cache token makes the answers of a service cacheable, for one language and one client. */
import config from '../../../base/config.ts';
import Log from '../../../base/Log.ts';
import type { Uri } from '../../../base/util/Uri.ts';

/**
 * Decides whether a token may be used for a request and where it is put. It is used only if
 * language and client are both known and the client equals the configured one; otherwise a warning
 * is logged and the URL goes back as it came. The token then replaces the one in the URL or, if
 * metadata parameters are passed, is written into that very object, which the caller goes on
 * using.
 */
export interface CacheTokenInfo {
  cacheToken: string;
  componentName: string;
  dataSource: string;
}

const TOKEN = 'kaw-context-token';

/**
 * Answers the URL to use. With the parameters of a model's metadata request, the token goes into
 * those and leaves the URL.
 */
function applyCacheToken(
  uri: Uri,
  { cacheToken, componentName, dataSource }: CacheTokenInfo,
  metadataUrlParams?: Record<string, string>,
): Uri {
  const section = metadataUrlParams ? '["kaw.zt5"]["models"]' : '["kaw.app"]["dataSources"]';
  const subject = `${metadataUrlParams ? 'Model' : 'DataSource'} "${dataSource}" (${uri.withoutQuery()})`;
  const warn = (text: string) =>
    Log.warning(`Component Manifest: ${text}`, `${section}["${dataSource}"]`, componentName);
  // The metadata parameters win over the URL, and an empty value there counts as absent.
  const read = (name: string) => metadataUrlParams?.[name] || uri.getParameter(name);

  const obstacle = findObstacle(read('kaw-language'), read('kaw-client'));
  if (obstacle) {
    warn(`Ignoring provided "${TOKEN}=${cacheToken}" for ${subject}. ${obstacle}`);
    return uri;
  }

  const inUrl = uri.getParameter(TOKEN);
  // Either place may already hold a token, and only a different one is worth a warning: with "t1"
  // in the URL and "t2" provided it is logged, with "t2" in both it isn't.
  const existing = [inUrl, metadataUrlParams?.[TOKEN]].filter(Boolean);
  if (existing.some((token) => token !== cacheToken)) {
    warn(
      `Overriding existing "${TOKEN}=${existing[0]}" with provided value "${cacheToken}" for ${subject}.`,
    );
  }
  if (!metadataUrlParams) {
    // The old token is taken out first, so that it doesn't remain beside the new one.
    return uri.withoutParameter(TOKEN).addParameter(TOKEN, cacheToken);
  }
  if (inUrl !== undefined) {
    warn(`Move existing "${TOKEN}=${inUrl}" to metadataUrlParams for ${subject}.`);
  }
  metadataUrlParams[TOKEN] = cacheToken;
  return uri.withoutParameter(TOKEN);
}

export default applyCacheToken;

/**
 * Answers undefined when nothing stands in the way. Language is looked at first, so if both are
 * missing the text names only "kaw-language".
 */
function findObstacle(language?: string, client?: string): string | undefined {
  const configured = config.get({ name: 'kawClient', type: config.Type.String, external: true });
  if (!language || !client) {
    return `Missing "${language ? 'kaw-client' : 'kaw-language'}" URI parameter`;
  }
  return client === configured
    ? undefined
    : `URI parameter "kaw-client=${client}" must be identical with configuration "kaw-client=${configured}"`;
}
