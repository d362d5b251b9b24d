import fillPlaceholders from '../util/fillPlaceholders.ts';
import type { ListenerRecord } from '../util/Listeners.ts';
import Listeners from '../util/Listeners.ts';
import ResourceLoader from '../util/ResourceLoader.ts';
import englishTexts from './englishTexts.ts';
import germanTexts from './germanTexts.ts';

/**
 * The engine's texts by key. Those of its own are always there; the files of a language, where a load
 * folder has them, lie over these.
 */

export interface LanguagePackage {
  id?: string;
  value: Readonly<Record<string, string>>;
}

interface FolderLoad {
  folder: string;
  language: string;
  done(): void;
}

const DEFAULT_LANGUAGE = 'en';
const texts = new Map([
  [DEFAULT_LANGUAGE, new Map<string, string>(Object.entries(englishTexts))],
  ['de', new Map<string, string>(Object.entries(germanTexts))],
]);
const listeners = new Listeners();

/** The language whose file is awaited; it takes the packages that are registered meanwhile. */
let loading: string | undefined;
let latestRequest = 0;

/** A file does not say of which language it is, so only the first of these is under way. */
const loads: FolderLoad[] = [];

const LangManager = {
  currentLanguage: DEFAULT_LANGUAGE,

  /** The folders of language files, each ending with "/". */
  loadPath: [] as string[],

  /** From a language to the one that is tried next, where that is not its name without the region. */
  degrade: { no: 'nb' } as Record<string, string>,

  current(): string {
    return LangManager.currentLanguage;
  },

  /**
   * Loads the language's files, makes it current and tells the listeners. A language without any file
   * is no failure: it has the English texts. Without load folders all this happens within the call.
   */
  apply(language: string, done?: (() => void) | null, scope?: unknown, _failed?: unknown): void {
    const request = ++latestRequest;

    loadFolders(LangManager.loadPath, language, () => {
      // a slow load must not undo a later choice
      if (request === latestRequest) {
        LangManager.currentLanguage = language;
        listeners.notify(language);
      }
      done?.call(scope);
    });
  },

  /** The language to try after this one: "de_CH" gives "de", and that the default language. */
  fallbackOf(language: string): string | undefined {
    if (Object.hasOwn(LangManager.degrade, language)) {
      return LangManager.degrade[language];
    }
    const [, name, region] = /^([a-z]+)(?:[_-]([a-z]+))?$/i.exec(language) ?? [];

    if (region) {
      return name.toLowerCase();
    }
    return name && name.toLowerCase() !== DEFAULT_LANGUAGE ? DEFAULT_LANGUAGE : undefined;
  },

  /** The text of the key, or the key itself when it has none. */
  get(key: string, language?: string): string {
    return LangManager.find(key, language) ?? key;
  },

  /** The text of the key, for callers that have a text of their own to fall back to. */
  find(key: string, language?: string): string | undefined {
    const tried = new Set<string>();
    let next: string | undefined = language ?? LangManager.currentLanguage;

    for (; next && !tried.has(next); next = LangManager.fallbackOf(next)) {
      const text = texts.get(next)?.get(key);
      if (text !== undefined) {
        return text;
      }
      tried.add(next);
    }
    return texts.get(DEFAULT_LANGUAGE)!.get(key);
  },

  getLogMessage(key: string, ...values: unknown[]): string {
    return fillPlaceholders(LangManager.get(key), values);
  },

  /** The message that carries this code in square brackets. */
  getLogMessageByID(code: number | string): string | undefined {
    for (const [key, text] of texts.get(DEFAULT_LANGUAGE)!) {
      if (text.startsWith(`[${code}]`)) {
        return LangManager.get(key);
      }
    }
    return undefined;
  },

  /** Adds texts. A key that has no English text yet takes this one, so that every language has it. */
  register({ value }: LanguagePackage): void {
    addTexts(loading ?? DEFAULT_LANGUAGE, value ?? {});
  },

  /** Adds English texts, also while the file of another language is awaited. */
  registerEnglish(value: LanguagePackage['value']): void {
    addTexts(DEFAULT_LANGUAGE, value);
  },

  addListener(record: ListenerRecord): void {
    listeners.add(record);
  },

  removeListener(record: ListenerRecord): void {
    listeners.remove(record);
  },
};

function addTexts(language: string, added: LanguagePackage['value']): void {
  const english = texts.get(DEFAULT_LANGUAGE)!;
  const own = texts.get(language) ?? new Map<string, string>();

  for (const [key, text] of Object.entries(added)) {
    own.set(key, text);
    english.set(key, english.get(key) ?? text);
  }
  texts.set(language, own);
}

function loadFolders([folder, ...rest]: string[], language: string, done: () => void): void {
  if (folder === undefined) {
    done();
  } else if (
    loads.push({ folder, language, done: () => loadFolders(rest, language, done) }) === 1
  ) {
    startFirstLoad();
  }
}

function startFirstLoad(): void {
  const { folder, language, done } = loads[0];

  ResourceLoader.loadResource({
    id: language,
    paths: [folder],
    degrade: LangManager.fallbackOf,
    getUrl(_folder, id) {
      loading = id;
      return `${folder}language_${id}.js`;
    },
    onComplete() {
      loading = undefined;
      try {
        done();
      } finally {
        loads.shift();
        if (loads.length > 0) {
          startFirstLoad();
        }
      }
    },
  });
}

export default LangManager;
