/** Writes query options and operation calls as services of OData 4.0 expect them in a URL. */

import toWellFormed from '../../../../../../base/strings/toWellFormed.ts';
import _Helper from '../_Helper.ts';
import type { Operation } from '../helper/messages.ts';
import type { QueryOptions } from '../queryOptions.ts';

type SetOption = (name: string, value: unknown) => void;

/** Stand in a URL with the value "~" until requests have been merged. */
const PLACEHOLDERS = ['$expand', '$select'];

const serviceUrls = {
  /** The text form of each option. With `isSorted` equal selections give equal texts. */
  convertQueryOptions(
    options: QueryOptions | undefined,
    withoutSystemOptions?: boolean,
    isSorted?: boolean,
  ): Record<string, unknown> | undefined {
    if (!options) {
      return undefined;
    }
    const converted: Record<string, unknown> = {};
    const set: SetOption = (name, value) => {
      converted[name] = value;
    };
    serviceUrls.doConvertSystemQueryOptions(options, set, withoutSystemOptions, isSorted);
    return converted;
  },

  doConvertSystemQueryOptions(
    options: QueryOptions,
    set: SetOption,
    withoutSystemOptions?: boolean,
    isSorted?: boolean,
  ): void {
    for (const [name, value] of Object.entries(options)) {
      if (value === undefined || (withoutSystemOptions && name.startsWith('$'))) {
        continue;
      }
      if (name === '$expand' && value !== '~') {
        set(name, serviceUrls.convertExpand(value as QueryOptions['$expand'], isSorted));
      } else if (name === '$select' && Array.isArray(value)) {
        if (value.length > 0) {
          set(name, (isSorted ? withoutCovered(value) : value).join(','));
        }
      } else {
        set(name, value);
      }
    }
  },

  convertExpand(expand: QueryOptions['$expand'], isSorted?: boolean): string {
    const paths = Object.keys(expand ?? {});
    return (isSorted ? paths.sort() : paths)
      .map((path) => {
        const options = serviceUrls.convertQueryOptions(expand![path] ?? {}, false, isSorted);
        const pairs = Object.entries(options!).map(([name, value]) => `${name}=${value}`);
        return pairs.length > 0 ? `${path}(${pairs.join(';')})` : path;
      })
      .join(',');
  },

  /** Options for which the URL has a placeholder take its place, the others follow. */
  addQueryString(url: string, options: QueryOptions): string {
    const converted = serviceUrls.convertQueryOptions(options, false, true)!;
    const [, path, query = ''] = /^([^?]*)\??(.*)$/s.exec(url)!;

    const pairs = query.split('&').flatMap((pair) => {
      const name = PLACEHOLDERS.find((option) => pair === `${option}=~`);
      if (!name) {
        return pair;
      }
      const { [name]: value } = converted;
      delete converted[name];
      return value === undefined ? [] : _Helper.encodePair(name, value);
    });
    const whole = [...pairs, _Helper.buildQuery(converted).slice(1)].filter(Boolean).join('&');
    return whole ? `${path}?${whole}` : path!;
  },

  /**
   * Of a path like "/ns.Operation(...)". A function gets the parameters into its path; for an action
   * those that it does not declare leave the record, which is then its body.
   */
  getPathAndAddQueryOptions(
    operationPath: string,
    operation: Operation,
    parameters: Record<string, unknown>,
    toLiteral: (value: unknown, parameter: { $Type?: string }) => string,
  ): string {
    const path = operationPath.slice(1, -'(...)'.length);
    const declared = new Map(
      (operation.$Parameter ?? []).map((parameter) => [parameter.$Name, parameter]),
    );

    if (operation.$kind !== 'Function') {
      for (const name of Object.keys(parameters).filter((given) => !declared.has(given))) {
        delete parameters[name];
      }
      return path;
    }
    const pairs = Object.entries(parameters).flatMap(([name, value]) => {
      const parameter = declared.get(name);
      if (parameter?.$isCollection) {
        throw new Error(`Unsupported collection-valued parameter: ${name}`);
      }
      return parameter
        ? [
            `${encodeURIComponent(name)}=${encodeURIComponent(toWellFormed(toLiteral(value, parameter)))}`,
          ]
        : [];
    });
    return `${path}(${pairs.join(',')})`;
  },
};
export default serviceUrls;

/** Sorted, and without paths that another one includes. */
function withoutCovered(selected: string[]): string[] {
  const kept: string[] = [];
  for (const path of [...selected].sort()) {
    if (!kept.some((other) => _Helper.hasPathPrefix(path, other))) {
      kept.push(path);
    }
  }
  return kept;
}
