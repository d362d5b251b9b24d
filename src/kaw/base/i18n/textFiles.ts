import Properties, { type PropertyTexts } from '../util/Properties.ts';
import { Uri } from '../util/Uri.ts';

/** The files of all resource bundles: each is loaded once, unless it is missing. */

type Headers = Record<string, string>;
type CachedFile = PropertyTexts | Promise<PropertyTexts | null>;

/** Each card has URLs of its own, so the oldest files have to make room. Bundles keep theirs. */
const MAX_FILES = 200;

const files = new Map<string, CachedFile>();

const textFiles = {
  /** A load that is under way is not waited for: the file is then loaded a second time. */
  getSync(url: string, headers?: Headers): PropertyTexts | null {
    const key = cacheKey(url, headers);
    const known = files.get(key);
    if (known && !(known instanceof Promise)) {
      return known;
    }

    const file = Properties.loadSync({ url, headers, returnNullIfMissing: true });
    if (file) {
      keep(key, file);
    }
    return file;
  },

  async get(url: string, headers?: Headers): Promise<PropertyTexts | null> {
    const key = cacheKey(url, headers);
    const known = files.get(key);
    if (known) {
      return known;
    }

    const loading = Properties.load({ url, headers, returnNullIfMissing: true });
    keep(key, loading);
    let file: PropertyTexts | null = null;
    try {
      file = await loading;
      return file;
    } finally {
      // meanwhile the file may have come by a synchronous request
      if (files.get(key) === loading) {
        if (file) {
          files.set(key, file);
        } else {
          files.delete(key);
        }
      }
    }
  },
};

function keep(key: string, file: CachedFile): void {
  files.set(key, file);
  if (files.size > MAX_FILES) {
    const [oldest] = files.keys();
    files.delete(oldest);
  }
}

function cacheKey(url: string, headers: Headers = {}): string {
  return JSON.stringify({ url: `${new Uri(url).absoluteTo(document.baseURI)}`, headers });
}

export default textFiles;
