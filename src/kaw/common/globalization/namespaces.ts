import isForbiddenName from '../../base/util/isForbiddenName.ts';
import oo from '../../viz/framework/common/util/oo.ts';

/** What the library offers to outside code that adds classes to it: namespaces and derivation. */

type Namespace = Record<string, unknown>;

const namespaces = {
  VERSION(): string {
    return '1.0.0';
  },

  /** The record at a dotted global name; levels that are missing are created, others are kept. */
  declare(name: unknown): Namespace {
    if (!name) {
      throw new Error('name required');
    }
    if (typeof name !== 'string') {
      throw new Error('name has to be a string');
    }
    const parts = name.split('.');
    if (parts.some((part) => part === '' || isForbiddenName(part))) {
      throw new Error(`illegal name: ${name}`);
    }

    let level: Namespace = globalThis;
    for (const part of parts) {
      level = (level[part] ??= {}) as Namespace;
    }
    return level;
  },

  /** Only documents a dependency. */
  require(_name: string): void {},

  /** Lets a class inherit from a base, whose operations become its `superclass`. */
  extend: oo.extend,
};

export default namespaces;
