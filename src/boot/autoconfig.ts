import type { BootstrapScript } from '../kaw/ui/core/config/bootstrapScript.ts';
import type { Factory } from './loader/api.ts';

/**
 * Configures the loader from its surroundings. `begin()` comes before the definitions of the modules
 * that make up the configuration, `configure()` when the content of all others is there.
 */

const CONFIG_FILE = 'kaw-ui-config.json';

type Page = { define?: unknown };

let pageDefine: unknown;

/** Publishes a `define` that runs each definition at once, in the order of the bundle. */
export function begin(): void {
  if (!window.kaw?.ui?.loader) {
    throw new Error('zt5loader-autoconfig: zt5loader is needed, but could not be found');
  }
  pageDefine = (window as Page).define;
  (window as Page).define = defineNow;
}

function defineNow(name: string, dependencies: string[], factory: Factory): void {
  const values = dependencies.map((dependency) => kaw.ui.require(dependency));
  const value = typeof factory === 'function' ? factory(...values) : factory;
  kaw.ui.loader._.defineModuleSync(`${name}.js`, value);
}

/**
 * Reads the outside configuration, applies the debug settings and gives the page its `define` back.
 * The defaults are options that hold where no outside configuration names them.
 */
export function configure(defaults: Record<string, unknown> = {}): void {
  (window as Page).define = pageDefine;

  const script = kaw.ui.requireSync<() => BootstrapScript>('kaw/ui/core/config/bootstrapScript')();
  if (typeof window['kaw-ui-config'] === 'string') {
    loadConfiguration(window['kaw-ui-config']);
  }
  readConfigAttribute(script);
  applyDefaults(defaults);
  applyDebugSettings(script);
}

// outside configuration

function loadConfiguration(url: string): void {
  const failed = (reason: string) => {
    console.error(`Loading externalized bootstrap configuration from "${url}" failed! ${reason}!`);
  };

  console.warn(
    `Loading external bootstrap configuration from "${url}". ` +
      'This is a design time feature and not for productive usage!',
  );
  if (url !== CONFIG_FILE) {
    console.warn(`The external bootstrap configuration file should be named "${CONFIG_FILE}"!`);
  }

  try {
    const request = new XMLHttpRequest();
    request.addEventListener('load', () => {
      if (request.status >= 400) {
        failed(`Response: ${request.status}`);
      } else {
        takeConfiguration(url, request);
      }
    });
    request.addEventListener('error', () => failed(`Response: ${request.status}`));
    request.open('GET', url, false);
    request.setRequestHeader('Accept', 'application/json, text/javascript');
    request.send();
  } catch (error) {
    failed(`Reason: ${error}`);
  }
}

function takeConfiguration(url: string, request: XMLHttpRequest): void {
  try {
    const configuration =
      request.responseType === 'json' ? request.response : JSON.parse(request.responseText);
    configuration.__loaded = true;
    window['kaw-ui-config'] = configuration;
  } catch (error) {
    console.error(
      `Parsing externalized bootstrap configuration from "${url}" failed! Reason: ${error}!`,
    );
  }
}

/** The attribute holds the members of an object, without its braces. */
function readConfigAttribute({ tag }: BootstrapScript): void {
  const text = tag?.getAttribute('data-kaw-ui-config');
  if (!text) {
    return;
  }
  const given = window['kaw-ui-config'];
  const configuration = typeof given === 'object' && given ? given : {};
  window['kaw-ui-config'] = Object.assign(configuration, parseMembers(`{${text}}`));
}

/** A file that could not be read stays as its URL, which holds no options. */
function applyDefaults(defaults: Record<string, unknown>): void {
  const configuration = (window['kaw-ui-config'] ??= {});

  if (typeof configuration === 'object') {
    for (const [name, value] of Object.entries(defaults)) {
      configuration[name] ??= value;
    }
  }
}

/** Falls back to script syntax: member names without quotes, texts in single quotes. */
function parseMembers(text: string): object {
  try {
    return JSON.parse(text);
  } catch {
    console.error(
      'JSON.parse on the data-kaw-ui-config attribute failed. ' +
        'Please check the config for JSON syntax violations.',
    );
  }
  try {
    return kaw.ui.requireSync('kaw/base/util/LiteralReader').parseJS(text) as object;
  } catch (error) {
    console.error(`The data-kaw-ui-config attribute is ignored: ${error}`);
    return {};
  }
}

// debug settings

/** True, false, or a list of patterns that name the modules to be debugged. */
type DebugSetting = boolean | string;

function applyDebugSettings(script: BootstrapScript): void {
  let setting = readDebugSetting();

  if (/-dbg\.js(?:[?#]|$)/.test(script.url ?? '')) {
    window['kaw-ui-loaddbg'] = true;
    setting ||= true;
  }
  window['kaw-ui-debug'] = setting;
  window['kaw-ui-optimized'] ??= false;

  if (window['kaw-ui-optimized'] && setting) {
    window['kaw-ui-loaddbg'] = true;
    if (setting === true && !window['kaw-ui-debug-no-reboot']) {
      restart(script);
    }
  }
  kaw.ui.loader.config({
    debugSources: !!window['kaw-ui-loaddbg'],
    ignoreBundledResources: excludedResources(setting),
  });
}

function readDebugSetting(): DebugSetting {
  const config = kaw.ui.requireSync('kaw/base/config');
  const configured = config.get({
    name: 'kawUiDebug',
    type: config.Type.String,
    defaultValue: false,
    external: true,
    freeze: true,
  });
  const setting = configured || kaw.ui.requireSync('kaw/base/util/readStorage')('kaw-ui-debug');

  if (typeof setting === 'string' && !/^(?:false|true|x|X)$/.test(setting)) {
    return setting;
  }
  return !!setting && setting !== 'false';
}

/** Ends the start: the document loads the readable build and begins anew with it. */
function restart({ url, resourceRoot = '' }: BootstrapScript): never {
  const target = url
    ? url.replace(/(^|\/)(?:kaw-ui-cachebuster\/)?([^/?#]+)\.js(?=[?#]|$)/, '$1$2-dbg.js')
    : `${resourceRoot}kaw-ui-core.js`;

  kaw.ui.loader.config({ amd: false });
  window['kaw-ui-optimized'] = false;

  const script = document.createElement('script');
  script.src = target;
  if (kaw.ui.loader.config().async) {
    document.head.appendChild(script);
  } else {
    document.write(script.outerHTML);
  }

  const error = new Error(
    `This is not a real error. Aborting ZT5 bootstrap and restarting from: ${target}`,
  );
  error.name = 'Restart';
  throw error;
}

/** In a pattern "*" stands for any characters, and a pattern covers all that begins with it. */
function excludedResources(setting: DebugSetting): ((resource: string) => boolean) | undefined {
  const { logger } = kaw.ui.loader._;

  if (typeof setting === 'string') {
    const alternatives = setting
      .split(',')
      .map((pattern) =>
        pattern
          .trim()
          .replace(/[\\^$.+?()[\]{}|]/g, '\\$&')
          .replace(/\*+/g, '.*'),
      )
      .filter(Boolean);
    const expression = new RegExp(`^(?:${alternatives.join('|')})`);
    logger.debug(`Modules that should be excluded from preload: '${expression.source}'`);
    return (resource) => expression.test(resource);
  }
  if (setting) {
    logger.debug('All modules should be excluded from preload');
    return () => true;
  }
  return undefined;
}
