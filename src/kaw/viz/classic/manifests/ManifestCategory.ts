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
    return ids.length === 0
      ? this._getAll().filter(({ abstract }) => !abstract)
      : ids.flatMap((id) => this.get(id) ?? []);
  }

  each(visit: (manifest: Resolved, id: string) => void): void {
    for (const manifest of this._getAll()) {
      visit(manifest, manifest.id);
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

  /** One without its base can't be made. Its refusal is logged, and costs the others nothing. */
  private _getAll(): Resolved[] {
    return [...this._written.keys()].flatMap((id) => {
      try {
        return this.get(id) ?? [];
      } catch {
        return [];
      }
    });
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
