/** Finds types, operations and containers by their qualified names, in whatever document they are. */

import { SyncPromise } from '../../../../base/SyncPromise.ts';
import _Helper from '../lib/_Helper.ts';
import type { Scope } from '../lib/metadata/Scope.ts';
import type { MetadataValue } from '../lib/queryOptions.ts';
import type { LogStep } from './ScopeLoader.ts';
import { Waiting } from './Waiting.ts';

/** The schema, a promise of it, or nothing. */
export type GetSchema = (namespace: string, log: LogStep) => unknown;

/** Types with what they inherit. */
const completeTypes = new WeakMap<object, object>();

export class SchemaChildren {
  private readonly scope: Scope;
  private readonly getSchema: GetSchema;
  private readonly log: LogStep;

  constructor(scope: Scope, getSchema: GetSchema, log: LogStep) {
    this.scope = scope;
    this.getSchema = getSchema;
    this.log = log;
  }

  /** Throws a `Waiting` while the document is read. */
  get(name: string): MetadataValue {
    if (!Object.hasOwn(this.scope, name)) {
      const namespace = _Helper.namespace(name);
      const schema = this.getSchema(namespace, this.log);
      if (schema instanceof SyncPromise && schema.isPending()) {
        this.log('debug', 'Waiting for ', namespace);
        throw new Waiting(schema);
      }
      if (schema instanceof SyncPromise && schema.isRejected()) {
        throw schema.getResult();
      }
    }
    return Object.hasOwn(this.scope, name) ? this.scope[name] : undefined;
  }

  /** A type has what its base types have, but for being abstract. */
  getComplete(name: string): MetadataValue {
    const type = this.get(name);
    if (!type?.$BaseType) {
      return type;
    }
    let complete = completeTypes.get(type);
    if (!complete) {
      const types = this.withBaseTypes(name).map((one) => this.get(one));
      const { $Abstract, ...inherited } = Object.assign({}, ...types.toReversed());
      complete = { ...inherited, ...(type.$Abstract && { $Abstract }) };
      // a base type can still be missing
      if (!types.at(-1).$BaseType) {
        completeTypes.set(type, complete!);
      }
    }
    return complete;
  }

  /** The type itself comes first. */
  withBaseTypes(name: string): string[] {
    const names: string[] = [];
    let next: string | undefined = name;

    while (next && !names.includes(next)) {
      const type = this.get(next);
      if (type) {
        names.push(next);
      }
      next = type?.$BaseType;
    }
    return names;
  }
}
export default SchemaChildren;
