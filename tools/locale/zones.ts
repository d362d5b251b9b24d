import type { CldrPackages } from './CldrPackages.ts';

/** First part of a zone id → the region that names it; oceans lie in the continent of the country. */
const continents: Record<string, string> = {
  Africa: '002',
  America: '019',
  Antarctica: 'AQ',
  Asia: '142',
  Australia: '009',
  Europe: '150',
};

/** Names such as "Europe, Berlin": they tell the zones of a locale apart when they are read back. */
export function zoneNames(
  cldr: CldrPackages,
  locale: string,
): Record<string, Record<string, string>> {
  const cities = cldr.ofLocale('cldr-dates-full', locale, 'timeZoneNames').dates.timeZoneNames.zone;
  const territories = cldr.ofLocale('cldr-localenames-full', locale, 'territories')
    .localeDisplayNames.territories;
  const separator = cldr.ofLocale('cldr-localenames-full', locale, 'localeDisplayNames')
    .localeDisplayNames.localeDisplayPattern.localeSeparator;
  const result: Record<string, Record<string, string>> = {};
  const names = new Set<string>();

  for (const [id, country] of zones(cldr)) {
    const [area, ...rest] = id.split('/') as [string, ...string[]];
    const continent = continents[area] ?? continentOf(cldr, country);
    const translated = rest.reduce((node, key) => node?.[key], cities[area])?.exemplarCity;
    const city = translated ?? rest.at(-1)!.replaceAll('_', ' ');
    const name = separator.replace('{0}', territories[continent]).replace('{1}', city);

    if (names.has(name)) {
      throw new Error(`${locale}: two time zones are named "${name}"`);
    }
    names.add(name);
    result[area] = { ...result[area], [rest.join('/')]: name };
  }

  return result;
}

/** The ids under which the CLDR data knows the zones, each with its country. */
function zones(cldr: CldrPackages): [id: string, country: string][] {
  const keys: Record<string, any> = cldr.shared('bcp47/timezone', 'cldr-bcp47').keyword.u.tz;

  return Object.entries(keys)
    .filter(([key, zone]) => !key.startsWith('_') && !zone._deprecated)
    .map(([key, zone]): [string, string] => [
      zone._alias.split(' ')[0],
      key.slice(0, 2).toUpperCase(),
    ])
    .filter(([id]) =>
      /^(Africa|America|Antarctica|Arctic|Asia|Atlantic|Australia|Europe|Indian|Pacific)\//.test(
        id,
      ),
    )
    .sort(([a], [b]) => (a < b ? -1 : 1));
}

function continentOf(cldr: CldrPackages, country: string): string {
  const groups = cldr.shared('supplemental/territoryContainment').supplemental.territoryContainment;
  const contains = (group: string): boolean =>
    (groups[group]?._contains ?? []).some((part: string) => part === country || contains(part));

  return ['002', '019', '142', '150', '009'].find(contains) ?? '001';
}
