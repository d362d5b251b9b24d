/** Replaces what stands between double braces in a manifest: parameters, data sources, filters, texts. */
import type { ResourceBundle } from '../../../base/i18n/ResourceBundle.ts';
import deepClone from '../../../base/util/deepClone.ts';
import type { ParameterDefinition } from '../manifest.ts';
import ParameterMap from './ParameterMap.ts';

export interface PlaceholderValues {
  parameters?: Record<string, ParameterDefinition> | undefined;
  dataSources?: Record<string, unknown> | undefined;
  filters?: Record<string, unknown> | undefined;
  bundle?: ResourceBundle | undefined;
}

/** What is nested more deeply stays as it is. */
const MAX_LEVEL = 100;

const PLACEHOLDER = /\{\{(?:parameters|dataSources|filters)[.}]/;
/** Destinations and tokens look like keys, and are replaced later. */
const KEY = String.raw`\{\{(?!(?:parameters|dataSources|filters|destinations|csrfTokens)[.}])[^{}]+\}\}`;
const HOLDS_KEY = new RegExp(KEY);
const IS_KEY = new RegExp(`^${KEY}$`);

const placeholders = {
  holdsTranslationKey(text: string): boolean {
    return HOLDS_KEY.test(text);
  },

  /** Changes the structure in place. */
  replaceAll(structure: object, values: PlaceholderValues, level = 0): void {
    if (level >= MAX_LEVEL) {
      return;
    }
    const members = structure as Record<string, unknown>;
    for (const [key, member] of Object.entries(members)) {
      if (typeof member === 'object' && member !== null) {
        placeholders.replaceAll(member, values, level + 1);
      } else if (typeof member === 'string' && PLACEHOLDER.test(member)) {
        members[key] = placeholders.replace(member, values);
      } else if (typeof member === 'string' && values.bundle && IS_KEY.test(member)) {
        members[key] = values.bundle.getText(member.slice(2, -2));
      }
    }
  },

  /**
   * What an earlier step has inserted is subject to the later ones. A text that is one placeholder
   * and nothing else gives the value with its type.
   */
  replace(text: string, { parameters, dataSources, filters }: PlaceholderValues): unknown {
    let result: unknown = ParameterMap.processPredefinedParameter(text);
    for (const [name, definition] of Object.entries(parameters ?? {})) {
      result = insert(result, `{{parameters.${name}`, definition?.value);
    }
    if (dataSources) {
      result = insert(result, '{{dataSources', dataSources);
    }
    return filters ? insert(result, '{{filters', filters) : result;
  },

  /** Follows own members only; nothing where the path leads nowhere. */
  memberAt(root: unknown, path: string[]): unknown {
    return path.reduce(ownMember, root);
  },
};

export default placeholders;

/** A placeholder is the prefix, a path of members that may be empty, and the closing braces. */
function insert(text: unknown, prefix: string, root: unknown): unknown {
  if (typeof text !== 'string' || !text.includes(prefix)) {
    return text;
  }
  const [start, ...pieces] = text.split(prefix);
  let result = start;

  for (const piece of pieces) {
    const [ending, path] = /^((?:\.[^.{}]+)*)\}\}/.exec(piece) ?? [];
    if (ending === undefined) {
      result += prefix + piece;
      continue;
    }
    const value = placeholders.memberAt(root, path.split('.').slice(1)) ?? '';
    if (text === prefix + ending) {
      return deepClone(value, MAX_LEVEL);
    }
    result +=
      (typeof value === 'object' ? JSON.stringify(value) : value) + piece.slice(ending.length);
  }
  return result;
}

function ownMember(owner: unknown, name: string): unknown {
  const isOwn = typeof owner === 'object' && owner !== null && Object.hasOwn(owner, name);
  return isOwn ? (owner as Record<string, unknown>)[name] : undefined;
}
