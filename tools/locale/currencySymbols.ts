import type { LocaleFile } from '../../src/kaw/ui/core/localeData/LocaleFile.ts';
import type { CldrPackages } from './CldrPackages.ts';
import { type Followers, servedBy } from './followers.ts';
import { locales } from './locales.ts';

/** Currency code → symbol, where that is not the code itself. */
export function currencySymbols(cldr: CldrPackages, locale: string): Record<string, string> {
  return Object.fromEntries(
    Object.entries(allSymbols(cldr, locale)).filter(([code, symbol]) => symbol !== code),
  );
}

/**
 * Where the regions that a locale's data serves have other symbols. A region can follow a relative in
 * all else, but "$" means the dollars of Canada there, and not those of its neighbour.
 */
export function regionalSymbols(
  cldr: CldrPackages,
  id: string,
  relatives: Followers,
): Pick<LocaleFile, 'regionalSymbols'> {
  const usual = allSymbols(cldr, locales[id]!);
  const rows = servedBy(cldr, id, relatives).map(([region, locale]) => {
    const own = Object.entries(allSymbols(cldr, locale));
    return [region, Object.fromEntries(own.filter(([code, symbol]) => symbol !== usual[code]))];
  });
  const different = rows.filter(([, symbols]) => Object.keys(symbols!).length > 0);

  return different.length > 0 ? { regionalSymbols: Object.fromEntries(different) } : {};
}

function allSymbols(cldr: CldrPackages, locale: string): Record<string, string> {
  const { currencies } = cldr.ofLocale('cldr-numbers-full', locale, 'currencies').numbers;

  return Object.fromEntries(
    Object.entries<{ symbol?: string }>(currencies).map(([code, { symbol }]) => [
      code,
      symbol || code,
    ]),
  );
}
