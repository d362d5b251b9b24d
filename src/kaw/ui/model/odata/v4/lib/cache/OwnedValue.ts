/**
 * A cache can have a complex value of an entity alone. The service tells the state of the entity, on which changes of
 * the value are based, only with the entity: so the value is read as a part of that.
 */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../../Model.ts';
import _Helper from '../_Helper.ts';
import type { QueryOptions } from '../queryOptions.ts';
import type { Entity, Requestor } from './types.ts';

export class OwnedValue {
  readonly ownerPath: string;
  /** From the owner on. */
  private readonly path: string;
  /** Of the owner when the value was read, also where that is null. */
  eTag?: string;

  private constructor(ownerPath: string, path: string) {
    this.ownerPath = ownerPath;
    this.path = path;
  }

  /** Nothing for a resource that is an entity. */
  static fetch(
    requestor: Requestor,
    resourcePath: string,
    below: string[] = [],
  ): SyncPromise<OwnedValue | undefined> {
    const end = resourcePath.lastIndexOf('/');
    const name = resourcePath.slice(end + 1);
    const isName = end > 0 && !/[().]/.test(name);
    const property = isName
      ? requestor.getModelInterface().fetchMetadata(_Helper.getMetaPath(`/${resourcePath}`))
      : SyncPromise.resolve(undefined);

    return property.then((metadata) => {
      if (metadata?.$kind === 'Property') {
        return OwnedValue.fetch(requestor, resourcePath.slice(0, end), [name, ...below]);
      }
      return below.length ? new OwnedValue(resourcePath, below.join('/')) : undefined;
    });
  }

  get metaPath(): string {
    return _Helper.getMetaPath(`/${this.ownerPath}`);
  }

  /** What is selected and expanded of the value, for a request that reads the owner. */
  toOwnersOptions({ $select, $expand, ...others }: QueryOptions): QueryOptions {
    return { ...others, ..._Helper.nest(this.path, { $select, $expand }) };
  }

  /** Takes the value out of an answer about the owner. */
  take(owner: Entity | null): ModelData {
    this.eTag = owner?.['@odata.etag'];
    const value = owner && this.findIn(owner);
    return value ? { ...value, ...(this.eTag && { '@odata.etag': this.eTag }) } : value;
  }

  findIn(owner: Entity): ModelData {
    return _Helper.drillDown(owner, this.path);
  }

  isPartOf(editUrl: string): boolean {
    return _Helper.withoutCasts(this.ownerPath) === editUrl;
  }

  /** The user has changed the owner. */
  follow(formerETag: string | undefined, eTag: string | undefined): void {
    if (this.eTag === formerETag) {
      this.eTag = eTag;
    }
  }
}
export default OwnedValue;
