import LoaderExtensions from '../../../base/util/LoaderExtensions.ts';
import type { Locale } from '../Locale.ts';
import type { LocaleFile } from './LocaleFile.ts';
import sharedData from './sharedData.ts';

/** The data files of the locales: which one serves a locale, and its content. */

const ids = new Set(sharedData.localeIds.split(' '));

/** Older codes and relatives → the language whose data serves them. */
const languages: Record<string, string> = {
  in: 'id',
  iw: 'he',
  mo: 'ro',
  nn: 'nb',
  no: 'nb',
};

/** Regions without English data of their own that write the month before the day. */
const MONTH_FIRST = new Set(['PH', 'US']);

const files = new Map<string, LocaleFile>();

const localeFiles = {
  /**
   * The data of the locale's language in its script and region, of the relative that the region
   * follows, of the language, or of English as the region writes it.
   */
  idFor(locale: Locale): string {
    const region = locale.getRegion();
    const script = locale.getScript();
    // "zh-yue" is a kind of Chinese
    const primary = locale.getLanguage().split('-')[0]!;
    const language = languages[primary] ?? primary;

    if (language === 'zh') {
      return chineseId(script, region);
    }
    if (language === 'sr' || language === 'sh') {
      return serbianId(language === 'sh' ? 'Latn' : script, region);
    }

    return closestId(language, region) ?? englishId(region ?? homeOf(language));
  },

  /** Reads the file before it returns, unless it is there already. */
  read(id: string): LocaleFile {
    return files.get(id) ?? keep(id, LoaderExtensions.loadResource(resourceOf(id))!);
  },

  async request(id: string): Promise<LocaleFile> {
    const request = { ...resourceOf(id), async: true } as const;
    return files.get(id) ?? keep(id, (await LoaderExtensions.loadResource(request))!);
  },
};

function closestId(language: string, region: string | null): string | undefined {
  const candidates = [`${language}_${region}`, relativeOf(language, region), language];
  return candidates.find((id) => ids.has(id!));
}

/** For who speaks a language without data: in India and most other countries, "2/1" is a day in January. */
function englishId(region: string | null): string {
  const id = closestId('en', region)!;
  return id === 'en' && region && !MONTH_FIRST.has(region) ? 'en_GB' : id;
}

/** Browsers mostly tell the language alone, as "bn" in Kolkata. There is no language of four letters. */
function homeOf(language: string): string | null {
  const home = language.length === 4 ? undefined : new Intl.Locale(language).maximize().region;
  return home ?? null;
}

function relativeOf(language: string, region: string | null): string | undefined {
  const rows = Object.entries(sharedData.followers);
  return rows.find(
    ([id, regions]) => id.startsWith(`${language}_`) && regions.split(' ').includes(region!),
  )?.[0];
}

function chineseId(script: string | null, region: string | null): string {
  if (region === 'HK' || region === 'MO') {
    return script === 'Hans' ? 'zh_CN' : 'zh_HK';
  }
  if (script === 'Hant' || (region === 'TW' && script !== 'Hans')) {
    return 'zh_TW';
  }
  return region === 'SG' ? 'zh_SG' : 'zh_CN';
}

/** Without a script it is Cyrillic, but in Montenegro. */
function serbianId(script: string | null, region: string | null): string {
  if (region === 'ME' && script !== 'Cyrl') {
    return 'cnr';
  }
  return script === 'Latn' ? 'sr_Latn' : 'sr';
}

function resourceOf(id: string) {
  return { name: `kaw/ui/core/cldr/${id}.json`, dataType: 'json' } as const;
}

function keep(id: string, file: LocaleFile): LocaleFile {
  files.set(id, file);
  return file;
}

export default localeFiles;
