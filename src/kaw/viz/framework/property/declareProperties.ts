import isPlainObject from '../../../base/util/isPlainObject.ts';
import Definitions, { type PropertyDefinition } from './Definitions.ts';
import type PropertyNode from './PropertyNode.ts';

export interface Declaration {
  /** Plain values are the user's and not defaults, and what is there already stays as it is. */
  asValue: boolean;
  mark: number;
  /** The node of the view that declares, which must not become a leaf. */
  base: PropertyNode;
}

/**
 * Declares the leaves that an input describes at a node. A record with an attribute among its keys
 * is the definition of one leaf, any other record a subtree, and anything else a leaf's value; null
 * and the empty record declare a leaf without a value.
 */
function declareProperties(node: PropertyNode, input: unknown, declaration: Declaration): void {
  if (input === null || input === undefined) {
    define(node, {}, declaration);
    return;
  }
  if (!isPlainObject(input)) {
    define(node, declaration.asValue ? { value: input } : { defaultValue: input }, declaration);
    return;
  }

  const keys = Object.keys(input);
  if (keys.length === 0 || keys.some(Definitions.isAttribute)) {
    const attributes: Record<string, unknown> = {};
    for (const key of keys) {
      if (key === 'type' || Definitions.isAttribute(key)) {
        attributes[key] = input[key];
      }
    }
    define(node, attributes, declaration);
    return;
  }
  for (const key of keys) {
    declareProperties(node.ensure(key), input[key], declaration);
  }
}

/** The attributes are a fresh record, which a new leaf keeps. */
function define(
  node: PropertyNode,
  attributes: PropertyDefinition,
  declaration: Declaration,
): void {
  if (declaration.asValue && isTaken(node)) {
    return;
  }
  if (node.definition) {
    Object.assign(node.definition, attributes);
  } else if (node === declaration.base) {
    return;
  } else {
    node.definition = attributes;
    node.mark = declaration.mark;
  }
  if (typeof node.definition.defaultValue === 'boolean') {
    node.definition.type ??= 'boolean';
  }
}

/** Whether there is a leaf at, above or below the node. */
function isTaken(node: PropertyNode): boolean {
  let taken = false;
  node.forEachLeaf(() => {
    taken = true;
  });
  for (let above = node.parent; above && !taken; above = above.parent) {
    taken = above.definition !== undefined;
  }
  return taken;
}

export default declareProperties;
