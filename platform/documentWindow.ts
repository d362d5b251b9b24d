/*
 * Builds a jsdom window and connects it to the clock, the request filters, the text sizes and the
 * list of opened URLs. Files that jsdom loads itself and asynchronous requests of the installed
 * additions share one `send`, which the clock tracks. The additions are installed before the
 * window is returned, so scripts run through `run` find them in place. For an isolated window the
 * installer is bundled to text and evaluated in the window's own context; otherwise the imported
 * function is called directly.
 */
import { setImmediate } from 'node:timers';
import { Script } from 'node:vm';
import { buildSync } from 'esbuild';
import { JSDOM, VirtualConsole } from 'jsdom';
import jsdomUtils from 'jsdom/lib/generated/idl/utils.js';
import type { Clock } from './Clock.ts';
import { installDocument } from './document/install.ts';
import type { DocumentServices, DocumentWindow } from './document/services.ts';
import type { NetworkRequest } from './Network.ts';
import type { RequestFilters } from './RequestFilters.ts';
import type { TextSizes } from './TextSizes.ts';
import './parsedDocuments.ts';

export interface WindowOptions {
  /** Whether the window is a realm of its own, without anything of Node.js, or shares this one. */
  isIsolated: boolean;
  html: string;
  url: string;
  userAgent: string;
  navigatorPlatform: string;
  width: number;
  height: number;
  console?: Console;
}

export interface WindowServices {
  clock: Clock;
  filters: RequestFilters;
  textSizes: TextSizes;
  openedUrls: string[];
}

export interface DocumentRealm {
  window: DocumentWindow;
  run(text: string, filename?: string): unknown;
}

/** Makes jsdom's window and gives it what it lacks. */
export function createDocumentWindow(
  options: WindowOptions,
  { clock, filters, textSizes, openedUrls }: WindowServices,
): DocumentRealm {
  const { isIsolated, html, url, userAgent } = options;
  const send = (request: NetworkRequest) => clock.track(filters.send(request));
  // "outside-only" gives the window a script context, which `run` needs, while scripts in the
  // markup stay unexecuted.
  const dom = new JSDOM(html, {
    url,
    runScripts: isIsolated ? 'outside-only' : undefined,
    pretendToBeVisual: true,
    virtualConsole: new VirtualConsole().forwardTo(options.console ?? console),
    resources: { userAgent, interceptors: [createResourceLoader(send)] } as any,
  });
  const window = dom.window as unknown as DocumentWindow;
  describeDevice(window, options);
  makeQueryWritable(dom);

  function run(text: string, filename?: string): unknown {
    const script = new Script(text, { filename });
    // In the shared realm a script sees Node's global object, not the window's properties, unless
    // these have been published there.
    return isIsolated ? script.runInContext(dom.getInternalVMContext()) : script.runInThisContext();
  }

  // Arrays, errors and functions that the installer creates belong to the realm it was evaluated
  // in. Run inside the window, they pass `instanceof` checks made by the window's scripts.
  const install = isIsolated
    ? (run(bundleInstaller(), 'platform/document/install.js') as typeof installDocument)
    : installDocument;
  install(window, {
    isTimeControlled: clock.isControlled,
    now: () => clock.now(),
    startTimer: (delay, fire) => clock.start(delay, true, fire),
    queueTask(task) {
      // An immediate runs after the current task and its promise jobs. Its import from
      // `node:timers` keeps it independent of what stands on the global object.
      clock.track(new Promise<void>((resolve) => setImmediate(() => resolve(task()))));
    },
    send,
    sendSync: (request) => filters.sendSync(request),
    measureText: (text, font) => textSizes.measure(text, font),
    runScript: run,
    openUrl: (target) => openedUrls.push(target),
    // A Blob's public methods read asynchronously, but a synchronous request needs the bytes at
    // once, so they come from jsdom's inner object.
    readBlob: (blob) => new Uint8Array(jsdomUtils.implForWrapper(blob)._bytes),
    createFileList: (files) => createFileList(window, files),
  });
  return { window, run };
}

/** jsdom asks through this for the files that elements name, such as style sheets. */
function createResourceLoader(send: DocumentServices['send']) {
  // The outer function ignores the dispatcher that it is given, so these requests never reach
  // jsdom's own network code.
  return () =>
    ({ opaque }: any, handler: any): boolean => {
      // The answer arrives whole, so there is nothing to pause or abort, but the handler still
      // expects a controller.
      const controller = { abort() {}, pause() {}, resume() {}, aborted: false, paused: false };
      handler.onRequestStart?.(controller, {});
      send({ method: 'GET', url: opaque.url, headers: {}, body: null }).then(
        ({ status, headers, statusText, body }) => {
          // The handler is called in the order of a real response: headers, then data, then the
          // end.
          handler.onResponseStart?.(controller, status, headers, statusText);
          handler.onResponseData?.(controller, Buffer.from(body));
          handler.onResponseEnd?.(controller, {});
        },
        (error) => handler.onResponseError?.(controller, error),
      );
      return true;
    };
}

/** jsdom has such lists in file inputs only, and no way to fill them. */
function createFileList({ document }: DocumentWindow, files: File[]): FileList {
  // `files` is null unless the input's type is "file", so the type is set first. Each call makes a
  // new input, which gives each list its own contents.
  const list = Object.assign(document.createElement('input'), { type: 'file' }).files!;
  // The list's inner object holds inner files, not the wrappers that scripts see, so each file is
  // unwrapped first.
  jsdomUtils.implForWrapper(list).push(...files.map((file) => jsdomUtils.implForWrapper(file)));
  return list;
}

function describeDevice(window: DocumentWindow, options: WindowOptions): void {
  const size = { innerWidth: options.width, innerHeight: options.height };
  for (const name of ['innerWidth', 'innerHeight'] as const) {
    const descriptor = {
      configurable: true,
      enumerable: true,
      get: () => size[name],
      set: (value: number) => {
        size[name] = value;
      },
    };
    Object.defineProperty(window, name, descriptor);
    // Inner and outer size share one descriptor and thus one value: setting `innerWidth` to 300
    // makes `outerWidth` 300 too.
    Object.defineProperty(window, name.replace('inner', 'outer'), descriptor);
  }
  Object.defineProperties(window.navigator, {
    platform: { value: options.navigatorPlatform, configurable: true },
    maxTouchPoints: { value: 5, configurable: true },
  });
}

/** Scripts switch tools on with the query of the page's own address; that is no navigation. */
function makeQueryWritable(dom: JSDOM): void {
  // The property is replaced on the inner object because `search` can't be redefined on the
  // location that scripts see.
  const location = jsdomUtils.implForWrapper(dom.window.location);
  const { get } = Object.getOwnPropertyDescriptor(Object.getPrototypeOf(location), 'search')!;
  Object.defineProperty(location, 'search', {
    get,
    set(query: string) {
      const url = new URL(dom.window.location.href);
      url.search = query;
      // Changes the address without loading anything, so the document and its state stay.
      dom.reconfigure({ url: url.href });
    },
  });
}

/**
 * Bundling happens once per process; later isolated windows evaluate the same text again, each in
 * its own context.
 */
let installer: string | undefined;

/** The document's additions as one expression, whose value belongs to the realm that runs it. */
function bundleInstaller(): string {
  if (!installer) {
    const { outputFiles } = buildSync({
      entryPoints: [`${import.meta.dirname}/document/install.ts`],
      bundle: true,
      write: false,
      format: 'iife',
      globalName: 'additions',
      target: 'es2022',
    });
    // The enclosing function keeps `additions` from becoming a global of the window. The line
    // break keeps a comment at the bundle's end from swallowing the `return`.
    installer = `(() => { ${outputFiles[0].text}\nreturn additions.installDocument; })()`;
  }
  return installer;
}
