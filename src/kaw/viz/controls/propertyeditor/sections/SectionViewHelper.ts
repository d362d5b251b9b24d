/*
 * Base of the helpers that SectionView creates: it keeps the target for querying and updating the
 * chart, and destroys the parts it owns.
 */
import OwnedParts from '../utils/OwnedParts.ts';
import type { HelperTarget } from './SectionView.ts';

/** Controls that several views have. */
export class SectionViewHelper<Config extends object = object> {
  readonly _target: HelperTarget;
  readonly _config: Config;
  readonly _parts = new OwnedParts();

  constructor(target: HelperTarget, config: Config) {
    this._target = target;
    this._config = config;
  }

  destroy(): void {
    this._parts.destroy();
  }
}
export default SectionViewHelper;
