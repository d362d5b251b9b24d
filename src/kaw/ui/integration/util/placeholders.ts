/** Replaces what stands between double braces in a manifest: parameters, data sources, filters, texts. */
import type { ResourceBundle } from '../../../base/i18n/ResourceBundle.ts';
import deepClone from '../../../base/util/deepClone.ts';
import type { ParameterDefinition } from '../manifest.ts';
import dataText from './dataText.ts';
import ParameterMap from './ParameterMap.ts';
import keepInPlace from './request/keepInPlace.ts';

export interface PlaceholderValues {
  parameters?: Record<string, ParameterDefinition> | undefined;
  dataSources?: Record<string, unknown> | undefined;
  filters?: Record<string, unknown> | undefined;
  bundle?: ResourceBundle | undefined;
  /** The parameters and filters whose values are data. All others are inserted as text of the manifest. */
  dataParameters?: ReadonlySet<string> | undefined;
  dataFilters?: ReadonlySet<string> | undefined;
}

/** How often the value at a path is read as text of a manifest, while it is to stay data. */
type Readings = (path: string[]) => number;

/** What is nested more deeply stays as it is. */
const MAX_LEVEL = 100;
/** All other members of an adaptive content are its payload, or lead to it. */
const BESIDE_PAYLOAD = ['data', '$data'];
/** In one text. Parameters that name the next one twice would double it with each of them. */
const MAX_REPETITIONS = 1000;

/** Or may do so, once its type is filled in. */
const OPENS_CARD = /^ShowCard$|\{/;

const PLACEHOLDER = /\{\{(?:parameters|dataSources|filters)[.}]/;
const DATA = /\{\{(parameters|filters)\.([^{}.]+)[^{}]*\}\}/g;
/**
 * Destinations and tokens look like keys, and are replaced later; "DATE(…)" and "TIME(…)" are functions
 * of adaptive payloads, for whoever draws them.
 */
const KEY = String.raw`\{\{(?!(?:parameters|dataSources|filters|destinations|csrfTokens)[.}]|(?:DATE|TIME)\()[^{}]+\}\}`;
const HOLDS_KEY = new RegExp(KEY);
const IS_KEY = new RegExp(`^${KEY}$`);

const placeholders = {
  holdsTranslationKey(text: string): boolean {
    return HOLDS_KEY.test(text);
  },

  /** Only a key that is the whole text is replaced. */
  isTranslationKey(text: string): boolean {
    return IS_KEY.test(text);
  },

  /** Changes the structure in place. `address` is the member of it that leads to code, if it has one. */
  replaceAll(
    structure: object,
    values: PlaceholderValues,
    level = 0,
    outerReadings = 1,
    address?: 'url' | 'manifest',
  ): void {
    if (level >= MAX_LEVEL) {
      return;
    }
    const members = structure as Record<string, unknown>;
    for (const [key, member] of Object.entries(members)) {
      const isPayload = address === 'url' && !BESIDE_PAYLOAD.includes(key);
      const readings = isPayload ? dataText.PAYLOAD : outerReadings;
      if (typeof member === 'object' && member !== null) {
        const inner = dataText.isManifest(member) ? readings + 1 : readings;
        placeholders.replaceAll(member, values, level + 1, inner, findAddress(members, key));
      } else if (typeof member === 'string' && PLACEHOLDER.test(member)) {
        const filled = placeholders.replace(member, values, readings);
        members[key] = key === address ? keepInPlace(filled, toTemplate(member, values)) : filled;
      } else if (typeof member === 'string' && values.bundle && IS_KEY.test(member)) {
        members[key] = values.bundle.getText(member.slice(2, -2));
      }
    }
  },

  /**
   * What an earlier step has inserted is subject to the later ones, unless it is data. A text that
   * is one placeholder and nothing else gives the value with its type.
   */
  replace(text: string, values: PlaceholderValues, readings = 1): unknown {
    const { parameters, dataSources, filters, dataParameters, dataFilters } = values;
    const ofFilter: Readings = ([key]) =>
      (key ? dataFilters?.has(key) : dataFilters?.size) ? readings : 0;

    let result: unknown = ParameterMap.processPredefinedParameter(text);
    for (const [name, definition] of Object.entries(parameters ?? {})) {
      const ofParameter = () => (dataParameters?.has(name) ? readings : 0);
      result = insert(result, `{{parameters.${name}`, definition?.value, ofParameter);
    }
    if (dataSources) {
      result = insert(result, '{{dataSources', dataSources, () => 0);
    }
    return filters ? insert(result, '{{filters', filters, ofFilter) : result;
  },

  /** Follows own members only; nothing where the path leads nowhere. */
  memberAt(root: unknown, path: string[]): unknown {
    return path.reduce(ownMember, root);
  },
};

export default placeholders;

/** That of an adaptive card's payload, or of the card that an action opens. */
function findAddress({ type }: Record<string, unknown>, key: string) {
  if (key === 'content') {
    return type === 'AdaptiveCard' ? 'url' : undefined;
  }
  return key === 'parameters' && OPENS_CARD.test(String(type)) ? 'manifest' : undefined;
}

/** The text with "{}" for each placeholder whose value is data. */
function toTemplate(text: string, values: PlaceholderValues): string {
  const names = { parameters: values.dataParameters, filters: values.dataFilters };
  const template = text.replace(DATA, (placeholder, kind: keyof typeof names, name) =>
    names[kind]?.has(name) ? '{}' : placeholder,
  );
  return String(placeholders.replace(template, values));
}

/** A placeholder is the prefix, a path of members that may be empty, and the closing braces. */
function insert(text: unknown, prefix: string, root: unknown, readingsOf: Readings): unknown {
  if (typeof text !== 'string' || !text.includes(prefix)) {
    return text;
  }
  const [start, ...pieces] = text.split(prefix);
  if (pieces.length > MAX_REPETITIONS) {
    throw new RangeError(`A text of the manifest has too many placeholders "${prefix}"`);
  }
  let result = start;

  for (const [index, piece] of pieces.entries()) {
    const [ending, path] = /^((?:\.[^.{}]+)*)\}\}/.exec(piece) ?? [];
    if (ending === undefined) {
      result += prefix + piece;
      continue;
    }
    const members = path.split('.').slice(1);
    const value = placeholders.memberAt(root, members) ?? '';
    const readings = readingsOf(members);
    if (text === prefix + ending) {
      return dataText.escape(deepClone(value, MAX_LEVEL), readings);
    }

    const written = typeof value === 'object' ? JSON.stringify(value) : String(value);
    result +=
      readings > 0
        ? dataText.escapeBetween(result, written, pieces.slice(index).join(''), readings)
        : written;
    result += piece.slice(ending.length);
  }
  return result;
}

function ownMember(owner: unknown, name: string): unknown {
  const isOwn = typeof owner === 'object' && owner !== null && Object.hasOwn(owner, name);
  return isOwn ? (owner as Record<string, unknown>)[name] : undefined;
}
