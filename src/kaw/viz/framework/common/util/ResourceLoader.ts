import withoutQuery from '../../../../base/util/withoutQuery.ts';
import type { UrlInfo } from './UrlUtils.ts';

/** Loads language and template files from a list of folders, each with its own chain of fallbacks. */

export interface ResourceRequest {
  id: string;
  paths?: readonly string[];
  getUrl(folder: string, id: string): string | UrlInfo;
  getCssFile?(folder: string, id: string): { path: string };
  /** The id to try when this one cannot be loaded. */
  degrade?(id: string): string | null | undefined;
  /** Whether each id is also looked for where the folder's files have been since they were moved. */
  followsMoves?: boolean;
  onPathComplete?(path: string, id: string | null | undefined, error?: unknown): void;
  onComplete?(records: FolderRecord[], id: string): void;
}

/** Only a folder that failed, or that brought a style sheet, leaves a record. */
export interface FolderRecord {
  path: string;
  id: string | null | undefined;
  err?: unknown;
  cssFlag?: boolean;
}

type Done = (error?: unknown) => void;

const SCRIPT = 1 as const;
const STYLE_SHEET = 2 as const;
const SETTLE_TIME = 4;
const moves = [
  ['resources/langs/charts', 'resources/chart/langs'],
  ['resources/langs/sdk', 'resources/framework/langs'],
  ['resources/templates', 'resources/chart/templates'],
] as const;
const loadedUrls = new Set<string>();

const ResourceLoader = {
  SCRIPT,
  STYLE_SHEET,

  /** Calls back once, with an error when the file could not be loaded. */
  loadScript(url: string, kind: typeof SCRIPT | typeof STYLE_SHEET, done: Done): void {
    (kind === SCRIPT ? runScript : addStyleSheet)(url, done);
  },

  /** What has been loaded before completes within the call, anything else later. */
  loadResource(request: ResourceRequest): void {
    const { id, paths = [] } = request;
    const records: FolderRecord[] = [];
    let open = paths.length;

    if (open === 0) {
      request.onComplete?.(records, id);
    }
    for (const folder of [...paths]) {
      loadFromFolder(request, folder, id, ({ err, cssFlag, ...place }) => {
        if (err || cssFlag) {
          records.push(err ? { ...place, err } : { ...place, cssFlag });
        }
        request.onPathComplete?.(place.path, place.id, err);
        if (--open === 0) {
          request.onComplete?.(records, id);
        }
      });
    }
  },
};

function runScript(url: string, done: Done): void {
  const script = document.createElement('script');
  const finish = (error?: Error) => {
    script.onload = script.onerror = null;
    script.remove();
    done(error);
  };

  script.onload = () => finish();
  script.onerror = () => finish(failureOf(url));
  script.src = url;
  document.head.appendChild(script);
}

/** The sheet is fetched, since a document without layout need not load what a link names. */
function addStyleSheet(url: string, done: Done): void {
  const request = new XMLHttpRequest();

  request.onloadend = () => {
    if (request.status < 200 || request.status >= 400) {
      done(failureOf(url));
      return;
    }
    document.head.appendChild(document.createElement('style')).textContent = request.responseText;
    done();
  };
  request.open('GET', url);
  request.send();
}

function failureOf(url: string): Error {
  return new Error(`Failed to load ${withoutQuery(url)}`);
}

/** `named` is the folder that the request names, when another is tried in its place. */
function loadFromFolder(
  request: ResourceRequest,
  folder: string,
  id: string,
  complete: (record: FolderRecord) => void,
  named = folder,
): void {
  const found = request.getUrl(folder, id);
  const info: UrlInfo = typeof found === 'string' ? { path: found, originalPath: found } : found;
  const path = info.originalPath;
  const styleSheet = info.hasCssFile ? request.getCssFile?.(folder, id).path : undefined;
  const afterStyleSheet = (done: Done) =>
    styleSheet ? ResourceLoader.loadScript(styleSheet, STYLE_SHEET, done) : done();

  if (loadedUrls.has(info.path)) {
    complete({ path, id });
    return;
  }

  ResourceLoader.loadScript(info.path, SCRIPT, (error) => {
    if (!error) {
      loadedUrls.add(info.path);
      afterStyleSheet((err) =>
        setTimeout(() => complete({ path, id, err, cssFlag: !!styleSheet }), SETTLE_TIME),
      );
      return;
    }

    const moved = request.followsMoves ? placeAfterMove(folder) : folder;
    if (moved !== folder) {
      loadFromFolder(request, moved, id, complete, named);
      return;
    }

    const nextId = request.degrade?.(id);
    if (nextId) {
      loadFromFolder(request, named, nextId, complete);
    } else {
      const record = { path: folder === named ? path : named, id: request.degrade ? nextId : id };
      afterStyleSheet(() => complete({ ...record, err: error }));
    }
  });
}

function placeAfterMove(folder: string): string {
  const [from, to] = moves.find(([old]) => folder.includes(old)) ?? ['', ''];
  return folder.replace(from, to);
}

export default ResourceLoader;
