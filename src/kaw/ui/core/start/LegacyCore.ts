/*
 * Translates the loose argument lists of older calls into calls of Lib, UIArea, RenderManager,
 * IntervalTrigger and the component module. It keeps no state of its own; libraries, listeners and
 * components belong to those modules. Where an operation can be synchronous or asynchronous, flags
 * among the arguments choose, and the caller gets either the value itself or a promise for it.
 */
import assert from '../../../base/assert.ts';
import type { ResourceBundle } from '../../../base/i18n/ResourceBundle.ts';
import Log from '../../../base/Log.ts';
import ObjectPath from '../../../base/util/ObjectPath.ts';
import requireModule from '../../../base/util/requireModule.ts';
import type { ComponentConfig } from '../component/types.ts';
import IntervalTrigger, { type IntervalListener } from '../IntervalTrigger.ts';
import { Lib } from '../Lib.ts';
import type { LibrarySettings } from '../lib/settings.ts';
import { RenderManager } from '../RenderManager.ts';
import { UIArea } from '../UIArea.ts';

export interface ComponentDescription {
  name?: string;
  url?: string;
  id?: string;
  settings?: object;
  async?: boolean;
  manifest?: ComponentConfig['manifest'];
  manifestFirst?: boolean;
  manifestUrl?: string;
}

/** What older code does through the core; newer code asks the modules that these operations ask. */
export class LegacyCore {
  /** With true, or a record that says `async`, the answer is a promise. A text is the library's URL. */
  static loadLibrary(
    name: string,
    option?: boolean | string | { async?: boolean; url?: string },
  ): Lib | Promise<Lib> {
    // True becomes async without a URL, a text becomes a synchronous load from that URL, and no
    // option at all loads synchronously by name.
    const { async, url } =
      typeof option === 'object'
        ? option
        : {
            async: option === true,
            url: typeof option === 'string' ? option : undefined,
          };
    if (async) {
      // Lib._load answers a list; one description was asked for, so its first entry is the
      // library.
      return Lib._load({ name, url }).then(([library]) => library!);
    }
    return Lib._load({ name, url }, { sync: true })[0]!;
  }

  static initLibrary(info: string | LibrarySettings): object | undefined {
    assert(
      typeof info === 'string' || typeof info === 'object',
      'oLibInfo must be a string or object',
    );
    if (typeof info === 'string') {
      Log.error(
        `[Deprecated] library ${info} uses old fashioned initLibrary() call (rebuild with newest generator)`,
      );
    }
    const settings = typeof info === 'string' ? { name: info } : info;
    // Null passes the check for "object" above, so the name is read with care here. Without a name
    // nothing is initialized and the answer is undefined.
    if (!settings?.name) {
      Log.error('A library name must be provided.', null, 'kaw.ui.core.Core.initLibrary()');
      return undefined;
    }
    // A library that is already loaded is not initialized a second time; the answer is then what
    // stands under its dotted name.
    return Lib.isLoaded(settings.name) ? ObjectPath.get(settings.name) : Lib.init(settings);
  }

  static getLoadedLibraries(): Record<string, Lib> {
    return Lib.all();
  }

  /** A flag in place of an argument says whether the answer is a promise. */
  static getLibraryResourceBundle(
    library?: string | boolean,
    locale?: string | boolean,
    async?: boolean,
  ): ResourceBundle | Promise<ResourceBundle> {
    // The first flag from the left decides: ("my.lib", "de", true) answers a promise for "de", and
    // ("my.lib", true) one without a given locale. With no flag the bundle itself is returned.
    const isAsync = [library, locale, async].find((value) => typeof value === 'boolean');
    const name = typeof library === 'boolean' ? undefined : library;
    // A flag in first place also discards a locale that follows it.
    const localeName =
      typeof library === 'boolean' || typeof locale === 'boolean' ? undefined : locale;
    assert(
      name === undefined || typeof name === 'string',
      'sLibraryName must be a string or there is no argument given at all',
    );
    assert(
      localeName === undefined || typeof localeName === 'string',
      'sLocale must be a string or omitted',
    );

    const record = Lib._get(name || 'kaw.ui.core', true);
    return isAsync
      ? record._loadResourceBundle(localeName)
      : record._loadResourceBundle(localeName, true);
  }

  /** Answers a promise for a description that says `async`. */
  static createComponent(
    component: string | ComponentDescription,
    url?: string,
    idOrSettings?: string | object,
    settings?: object,
  ): object {
    // A copy, because the manifest may be set below and toDescription() can hand back the caller's
    // own object.
    const description = { ...toDescription(component, url, idOrSettings, settings) };
    const { async, manifest, manifestFirst, manifestUrl } = description;

    // Component.create takes asynchronous descriptions that have a manifest entry or say nothing
    // about manifests. { name, async: true } goes this way, while { name, async: true, manifestUrl
    // } goes on to kaw.ui.component, as do all descriptions without async.
    if (
      async &&
      (manifest !== undefined || (manifestFirst === undefined && manifestUrl === undefined))
    ) {
      // Only a manifest that is undefined or null becomes false; true, a URL or an object stays as
      // given.
      description.manifest ??= false;
      return requireModule('kaw/ui/core/Component').then((Component) =>
        Component.create(description),
      );
    }
    // Loaded for its effect alone, before kaw.ui.component is called; the result isn't used.
    kaw.ui.requireSync('kaw/ui/core/Component');
    return kaw.ui.component(description);
  }

  static getTemplate(id: string): object {
    Log.warning(
      "Synchronous loading of 'kaw/ui/core/tmpl/Template'. Use 'kaw/ui/core/tmpl/Template' module and call Template.byId instead",
      'SyncXHR',
      null,
      () => ({ type: 'SyncXHR' }),
    );
    return kaw.ui.requireSync<{ byId(id: string): object }>('kaw/ui/core/tmpl/Template').byId(id);
  }

  static attachIntervalTimer(callback: IntervalListener, listener?: object): void {
    Log.warning(
      "Usage of kaw.ui.getCore().attachIntervalTimer() is deprecated. Please use 'IntervalTrigger.addListener()' from 'kaw/ui/core/IntervalTrigger' module instead.",
      'Deprecation',
      null,
      () => ({ type: 'kaw.ui.core.Core', name: 'Core' }),
    );
    IntervalTrigger.addListener(callback, listener);
  }

  /** The render manager of the UI areas. */
  static getRenderManager(): RenderManager {
    return UIArea._getRenderManager();
  }

  /**
   * Each call makes a new one, unlike getRenderManager(), which hands out the one that UIArea
   * provides.
   */
  static createRenderManager(): RenderManager {
    return new RenderManager();
  }
}

function toDescription(
  component: string | ComponentDescription,
  url: string | undefined,
  idOrSettings: string | object | undefined,
  settings: object | undefined,
): ComponentDescription {
  if (typeof component !== 'string') {
    return component;
  }
  // An object in third place is the settings, and the fourth argument is then ignored. So
  // ("my.app", url, { a: 1 }) has no id, whereas ("my.app", url, "x", { a: 1 }) has the id "x" and
  // the same settings.
  const further =
    typeof idOrSettings === 'object' ? { settings: idOrSettings } : { id: idOrSettings, settings };
  return { name: component, url, ...further } as ComponentDescription;
}

export default LegacyCore;
