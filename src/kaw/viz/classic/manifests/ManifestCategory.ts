import type { CategoryEntry } from '../../framework/common/template/Category.ts';
import Category from '../../framework/common/template/Category.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';

/**
 * The manifests of one kind. A derived manifest takes over what is written in its bases, and nothing
 * that was worked out for them, such as a name in the language of the moment.
 */
export class ManifestCategory<
  Written extends CategoryEntry,
  Resolved extends Written = Written,
> extends Category<Written, Resolved> {
  private readonly _written = new Map<string, Written>();

  /** The manifests of the ids, without those that are not known. Without ids all that are not abstract. */
  getManifest(...ids: string[]): Resolved[] {
    const isForAll = ids.length === 0;
    const known = (isForAll ? [...this._written.keys()] : ids).flatMap((id) => this.get(id) ?? []);

    return isForAll ? known.filter(({ abstract }) => !abstract) : known;
  }

  each(visit: (manifest: Resolved, id: string) => void): void {
    for (const id of [...this._written.keys()]) {
      visit(this.get(id)!, id);
    }
  }

  override register(...entries: Written[]): object {
    for (const entry of entries) {
      super.register(entry);
      this._written.set(entry.id, entry);
    }
    return super.register();
  }

  override unregister(id: string): Written | undefined {
    this._written.delete(id);
    return super.unregister(id);
  }

  protected override _baseOf({ base }: Written): Written | undefined {
    if (!base) {
      return undefined;
    }
    this.get(base, true);
    const written = this._written.get(base)!;
    return ObjectUtils.extend(true, {}, this._baseOf(written), written) as Written;
  }
}

export default ManifestCategory;
