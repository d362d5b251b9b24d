/** The value of a header, whose name may be written in any case. The last one wins. */
import type { ModelData } from '../../../Model.ts';

function findHeader(
  name: string,
  headers: Readonly<Record<string, unknown>> | undefined,
): ModelData {
  const wanted = name.toLowerCase();
  const names = Object.keys(headers ?? {}).filter((key) => key.toLowerCase() === wanted);
  return names.length ? headers![names.at(-1)!] : undefined;
}

export default findHeader;
