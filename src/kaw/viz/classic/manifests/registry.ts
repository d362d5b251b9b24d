import type { CategoryEntry, Finisher } from '../../framework/common/template/Category.ts';
import Category from '../../framework/common/template/Category.ts';
import ManifestCategory from './ManifestCategory.ts';

/**
 * The registry of all manifests, with each category as a member. Modules of the engine import the
 * category that they need: `manifests/Viz`, `modules/Manifest` or `feeds/Manifest`.
 */
const registry = {
  /** The factory gets each manifest that is not abstract, once, and answers the one to keep. */
  registerCategory<Written extends CategoryEntry, Resolved extends Written = Written>(
    name: string,
    factory?: Finisher<Written>,
  ): ManifestCategory<Written, Resolved> {
    Category.refuseUnfit(registry, name, factory);

    const category = new ManifestCategory<Written, Resolved>(name, registry, factory);
    Object.assign(registry, { [name]: category });
    return category;
  },
};

export default registry;
