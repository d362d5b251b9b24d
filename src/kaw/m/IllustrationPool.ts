/**
 * Loads illustrations into the document, each once, as symbols that any number of them refer to. A
 * set is a folder: one SVG file for each symbol id, and "metadata.json", which says what is there.
 */
import Log from '../base/Log.ts';
import LoaderExtensions from '../base/util/LoaderExtensions.ts';
import { Element } from '../ui/core/Element.ts';
import StaticArea from '../ui/core/StaticArea.ts';

/** Variants of illustrations for some themes, in a folder of their own. */
export interface IllustrationCollection {
  prefix: string;
  /** By type, its name in the collection. */
  mappings: Record<string, string>;
}

export interface IllustrationSetMetadata {
  /** The folder, with a "/" at its end. */
  sPath: string;
  /** The types in the folder itself. Absent until the metadata is loaded, and where there is none. */
  aSymbols?: string[];
  aCollections: IllustrationCollection[];
}

interface MetadataFile {
  symbols?: string[];
  collections?: IllustrationCollection[];
}

/** An illustration, which passes the news on to the message that shows it. */
interface Requester extends Element {
  _onAssetMissing?(symbolId: string): void;
}

const STANDARD_SET = 'kawIllus';
const MEDIA = ['Dot', 'Spot', 'Dialog', 'Scene'];
const SPRITE_ID = 'kaw-illustration-pool';
const SVG_NAMESPACE = 'http://www.w3.org/2000/svg';

const sets = new Map<string, { metadata: IllustrationSetMetadata; loaded: Promise<void> }>();
/** By path of the file; null for one that is missing. */
const symbols = new Map<string, Promise<globalThis.Element | null>>();

const IllustrationPool = {
  /** Makes a further set known. Its files are put into the document as they are: it must be trusted. */
  registerIllustrationSet(
    { setFamily, setURI }: { setFamily: string; setURI: string },
    loadAll = false,
  ): void {
    if (sets.has(setFamily)) {
      Log.warning(
        `The illustration set '${setFamily}' is registered already`,
        null,
        'kaw.m.IllustrationPool',
      );
      return;
    }
    const metadata: IllustrationSetMetadata = {
      sPath: setURI.replace(/\/?$/, '/'),
      aCollections: [],
    };
    const loaded = loadMetadata(metadata);
    sets.set(setFamily, { metadata, loaded });
    if (loadAll) {
      loaded.then(() => loadEverySymbol(setFamily, metadata.aSymbols ?? []));
    }
  },

  getIllustrationSetMetadata(set: string): IllustrationSetMetadata | undefined {
    return findSet(set)?.metadata;
  },

  /** Settles when the set's metadata is complete. */
  async whenSetLoaded(set: string): Promise<void> {
    await findSet(set)?.loaded;
  },

  /**
   * Puts the symbol into the document. Where there is none, the illustration with that id is told,
   * always after the call has returned.
   */
  async loadAsset(symbolId: string, illustrationId?: string, prefix = ''): Promise<void> {
    const key = prefix + symbolId;
    if (!symbols.has(key)) {
      symbols.set(key, loadSymbol(symbolId, prefix));
    }
    const symbol = await symbols.get(key);
    if (!symbol) {
      (Element.getElementById(illustrationId) as Requester | undefined)?._onAssetMissing?.(
        symbolId,
      );
    } else if (!symbol.isConnected) {
      // the variant of another theme may have the same id
      document.getElementById(symbolId)?.remove();
      getSprite().append(symbol);
    }
  },
};

function findSet(name: string) {
  if (name === STANDARD_SET && !sets.has(name)) {
    const setURI = kaw.ui.require.toUrl('kaw/m/themes/base/illustrations/');
    IllustrationPool.registerIllustrationSet({ setFamily: name, setURI });
  }
  return sets.get(name);
}

async function loadMetadata(metadata: IllustrationSetMetadata): Promise<void> {
  const url = `${metadata.sPath}metadata.json`;
  const file = await LoaderExtensions.loadResource<MetadataFile>({
    url,
    dataType: 'json',
    async: true,
    failOnError: false,
  });
  metadata.aSymbols = file?.symbols;
  metadata.aCollections = file?.collections ?? [];
}

function loadEverySymbol(set: string, types: string[]): void {
  for (const type of types) {
    for (const media of MEDIA) {
      IllustrationPool.loadAsset(`${set}-${media}-${type}`);
    }
  }
}

async function loadSymbol(symbolId: string, prefix: string): Promise<globalThis.Element | null> {
  const [setName, , ...rest] = symbolId.split('-');
  const set = findSet(setName);
  await set?.loaded;
  if (!set || (!prefix && set.metadata.aSymbols?.includes(rest.join('-')) === false)) {
    return null;
  }
  const url = `${set.metadata.sPath}${prefix}${encodeURIComponent(symbolId)}.svg`;
  const text = await LoaderExtensions.loadResource<string>({
    url,
    dataType: 'text',
    async: true,
    failOnError: false,
  });
  return text ? toSymbol(symbolId, text) : null;
}

function toSymbol(id: string, text: string): globalThis.Element | null {
  const template = document.createElement('template');
  template.innerHTML = text;
  const picture = template.content.querySelector('svg');
  if (!picture) {
    return null;
  }
  const symbol = document.createElementNS(SVG_NAMESPACE, 'symbol');
  symbol.id = id;
  symbol.setAttribute('viewBox', picture.getAttribute('viewBox') ?? '0 0 100 100');
  symbol.append(...picture.childNodes);
  return symbol;
}

function getSprite(): globalThis.Element {
  let sprite: globalThis.Element | null = document.getElementById(SPRITE_ID);
  if (!sprite) {
    sprite = document.createElementNS(SVG_NAMESPACE, 'svg');
    sprite.id = SPRITE_ID;
    sprite.setAttribute('aria-hidden', 'true');
    StaticArea.getDomRef().append(sprite);
  }
  return sprite;
}

export default IllustrationPool;
