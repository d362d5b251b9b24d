import UrlParsing from '../../../../hubtop/utils/UrlParsing.ts';
import CollaborationHelper from './CollaborationHelper.ts';
import shell from './shell.ts';

const TEAMS = 'kaw-collaboration-teams';

/** The addresses under which the chat service opens a page again. */
const shareUrls = {
  /** As a tab of the chat service. The step tells by which way of sharing. */
  async forTab(url: string, step: string): Promise<string> {
    const hashAt = url.indexOf('#');
    if (hashAt < 0) {
      return url;
    }
    const mode = `kaw-hubtop-config=lean&${TEAMS}=true&kaw-ui-fesr-env=${step}`;
    const [path, hash] = [url.slice(0, hashAt), url.slice(hashAt)];
    const start = path.includes('?') ? path.replace('?', `?${mode}&`) : `${path}?${mode}`;
    return shareUrls.withNavmode(start + hash, 'explace');
  },

  /** An address without an application in its hash has no such mode. */
  async withNavmode(url: string, mode: string): Promise<string> {
    const parsing = await urlParsing();
    const [start, ...hash] = url.split('#');
    const parsed = hash.length > 0 ? parsing.parseShellHash(`#${hash.join('#')}`) : undefined;
    if (!parsed?.semanticObject || !parsed.action) {
      return url;
    }
    const rebuilt = parsing.constructShellHash({
      ...parsed,
      params: { ...parsed.params, 'kaw-hubtop-navmode': mode, 'kaw-hubtop-next-navmode': mode },
    });
    return `${start}#${rebuilt}`;
  },

  /** A short address tells whether the page had parameters of its own. */
  async withContext(fullUrl: string, compactedUrl: string): Promise<string> {
    if (fullUrl === compactedUrl) {
      return compactedUrl;
    }
    const parsing = await urlParsing();
    const hash = parsing.parseShellHash(CollaborationHelper._extractURLHash(fullUrl));
    const url = new URL(compactedUrl, document.URL);
    if (Object.keys(hash?.params ?? {}).length > 0) {
      if (url.searchParams.has(TEAMS)) {
        url.searchParams.delete(TEAMS);
      } else {
        url.searchParams.append(TEAMS, 'true');
      }
    }
    return url.href;
  },
};

/** The launchpad's own reading of addresses, as far as it can be had. */
async function urlParsing() {
  try {
    return (await shell()?.getServiceAsync('URLParsing')) ?? UrlParsing;
  } catch {
    return UrlParsing;
  }
}

export default shareUrls;
