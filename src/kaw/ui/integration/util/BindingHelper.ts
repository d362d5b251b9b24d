/** Makes bindings of the binding texts in a manifest, and further bindings of those. */
import isPlainObject from '../../../base/util/isPlainObject.ts';
import BindingInfo from '../../base/BindingInfo.ts';
import BindingParser from '../../base/BindingParser.ts';
import type { BindingPart, PropertyBindingInfo } from '../../base/bindingRecords.ts';
import { ManagedObject } from '../../base/ManagedObject.ts';
import ownRecord from '../../base/managed/ownRecord.ts';
import { NameResolver } from '../../base/NameResolver.ts';
import dataText from './dataText.ts';
import mapLeaves from './mapLeaves.ts';
import requestPlaceholders from './request/requestPlaceholders.ts';
import withSafeCalls from './withSafeCalls.ts';

/** The functions that binding texts may name, as "format.date". */
export type BindingNamespaces = Record<string, unknown>;

/**
 * Tells a binding from a record of the manifest that happens to have a `path`. No JSON holds a symbol,
 * and as the value of a member it survives every way of copying.
 */
const MARK = Symbol('card binding');

/** Placeholders and translation keys are replaced as texts, or stay: their braces are no bindings. */
const PLACEHOLDER = /\{\{[^{}]+\}\}/g;

const BindingHelper = {
  /**
   * A copy of the value with a binding in place of each text that holds one. A text with escapes or
   * placeholders is bound to what it means, so that controls and the resolver agree on that.
   */
  createBindingInfos<Value>(value: Value, namespaces?: BindingNamespaces): Value {
    return bindAll(value, namespaces, 0) as Value;
  },

  /**
   * What a text means as a setting: a binding, or the text without its escapes. Translations, the parameters that a page
   * gives and the reason of a refusal can come from a partner or a link. So a text calls no function but those of the
   * namespaces: those of the application's modules may transfer money.
   */
  read(text: string, namespaces?: BindingNamespaces): PropertyBindingInfo | string {
    if (!/[{\\]/.test(text)) {
      return text;
    }
    const parser = ManagedObject.bindingParser;
    const guarded = text.replace(PLACEHOLDER, parser.escape);
    const locals = { ...namespaces, [NameResolver.WITHOUT_MODULES]: true };
    const result = parser(guarded, undefined, true, false, false, false, locals);
    return typeof result === 'object'
      ? withSafeCalls(BindingHelper.fromRecord(result), text, BindingHelper.getModelNames(result))
      : (result ?? text);
  },

  isBindingInfo,

  /** Lets a record that is written in code count as a binding. */
  fromRecord(record: PropertyBindingInfo): PropertyBindingInfo {
    return Object.assign({ ...record }, { cardBinding: MARK });
  },

  /** A copy of data that resolves to that data, whatever binding syntax its texts hold. */
  asLiteral<Value>(value: Value): Value {
    const protect = (leaf: unknown) =>
      typeof leaf === 'string' && /[{\\]/.test(leaf) ? constant(leaf) : leaf;
    return mapLeaves(value, protect) as Value;
  },

  /** Gives the target the models that the source sees now. */
  propagateModels(source: ManagedObject, target: ManagedObject): void {
    for (const [name, model] of Object.entries(source._getPropertiesToPropagate().oModels)) {
      target.setModel(model, name === 'undefined' ? undefined : name);
    }
  },

  /**
   * What the formatter makes of a value, or of the values of a list as its arguments: at once where
   * all are plain, else as a binding.
   */
  formattedProperty<Result>(
    value: unknown,
    // biome-ignore lint/suspicious/noExplicitAny: what the bound values are
    formatter: (...values: any[]) => Result,
  ): Result | PropertyBindingInfo {
    const values: unknown[] = Array.isArray(value) ? value : [value];
    const parts = values.filter(isBindingInfo).map(ownRecord);
    if (parts.length === 0) {
      return formatter(...values);
    }

    const info = BindingHelper.fromRecord({
      parts,
      formatter(...bound) {
        const all = values.map((entry) => (isBindingInfo(entry) ? bound.shift() : entry));
        return formatter.apply(this, all);
      },
    });
    BindingParser.mergeParts(info);
    return info;
  },

  /** The value for one more property. */
  reuse<Value>(value: Value): Value {
    return isBindingInfo(value) ? ownRecord(value) : value;
  },

  /** A copy in which the relative paths of the default model start at the given path. */
  prependRelativePaths<Value>(value: Value, path: string): Value {
    const start = path.replace(/\/$/, '');
    const prepend = <Part extends BindingPart>(part: Part): Part =>
      isRelative(part) ? { ...part, path: part.path ? `${start}/${part.path}` : path } : part;
    const prependAll = (leaf: unknown) =>
      isBindingInfo(leaf) ? { ...prepend(leaf), parts: partsOf(leaf)?.map(prepend) } : leaf;

    return mapLeaves(value, prependAll, isBindingInfo) as Value;
  },

  /** A copy without the bindings that mean something only for an entry of the data. */
  withoutRelative<Value>(value: Value): Value {
    const drop = (leaf: unknown) =>
      isBindingInfo(leaf) && (partsOf(leaf) ?? [leaf]).some(isRelative) ? undefined : leaf;
    return mapLeaves(value, drop, isBindingInfo) as Value;
  },

  /** What the bindings in a value read. */
  getParts(value: unknown): BindingPart[] {
    const found: BindingPart[] = [];
    const collect = (leaf: unknown) => {
      const parts = isBindingInfo(leaf) ? (partsOf(leaf) ?? [leaf]) : [];
      found.push(...parts.map((part) => BindingInfo.splitModelPrefix({ ...part })));
    };
    mapLeaves(value, collect, isBindingInfo);
    return found.filter(({ path }) => path !== undefined);
  },

  /** Of those, what belongs to models that have a name. */
  getNamedParts(value: unknown): BindingPart[] {
    return BindingHelper.getParts(value).filter(({ model }) => model);
  },

  /** The names of the models that a binding reads; the default model has none. */
  getModelNames(info: PropertyBindingInfo): (string | undefined)[] {
    const read = (partsOf(info) ?? [info]).filter((part) => part.value === undefined);
    return [...new Set(read.map((part) => part.model ?? /^([^>]+)>/.exec(part.path ?? '')?.[1]))];
  },
};

export default BindingHelper;

function isBindingInfo(value: unknown): value is PropertyBindingInfo {
  return (
    isPlainObject(value) && (value.cardBinding === MARK || typeof value.formatter === 'function')
  );
}

/** `depth` counts the manifests of other cards that the value lies in. */
function bindAll(
  value: unknown,
  namespaces: BindingNamespaces | undefined,
  depth: number,
): unknown {
  const isInner = (member: unknown) => member !== value && dataText.isManifest(member);
  const convert = (leaf: unknown) => {
    if (isInner(leaf)) {
      return bindAll(leaf, namespaces, depth + 1);
    }
    return depth > 0 ? bindForOtherCard(leaf, namespaces, depth) : bind(leaf, namespaces);
  };
  return mapLeaves(value, convert, (record) => isBindingInfo(record) || isInner(record));
}

function bind(leaf: unknown, namespaces?: BindingNamespaces): unknown {
  if (typeof leaf !== 'string') {
    return leaf;
  }
  const meant = BindingHelper.read(leaf, namespaces);
  const needsProtection = typeof meant === 'string' && (meant !== leaf || meant.includes('{'));
  return needsProtection ? constant(meant) : meant;
}

/** That card reads the result as its manifest: the written placeholders are for it, the values stay data. */
function bindForOtherCard(
  leaf: unknown,
  namespaces: BindingNamespaces | undefined,
  depth: number,
): unknown {
  const meant =
    typeof leaf === 'string' && BindingHelper.read(requestPlaceholders.sealAll(leaf), namespaces);
  return isBindingInfo(meant)
    ? BindingHelper.formattedProperty(meant, (data) =>
        requestPlaceholders.unseal(dataText.escape(data, depth)),
      )
    : bind(leaf, namespaces);
}

/** With parts, since a record that has only a value is no binding to the settings of a control. */
function constant(text: string): PropertyBindingInfo {
  return BindingHelper.fromRecord({ parts: [{ value: text }] });
}

/** Parts may be written as their paths. */
function partsOf({ parts }: PropertyBindingInfo): BindingPart[] | undefined {
  return parts?.map((part) => (typeof part === 'string' ? { path: part } : part));
}

function isRelative({ path, model }: BindingPart): boolean {
  return path !== undefined && !model && !/^\/|>/.test(path);
}
