import encodeURL from './encodeURL.ts';

/** The members as the query of a URL, without the question mark; absent values are left out. */
function encodeURLParameters(
  parameters: Readonly<Record<string, string | number | boolean | null | undefined>> | null,
): string {
  return Object.entries(parameters ?? {})
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => `${encodeURL(name)}=${encodeURL(String(value))}`)
    .join('&');
}

export default encodeURLParameters;
