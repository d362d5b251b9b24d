/*
 * Gives one chart a single EffectManager, which goes into the context before the base class is
 * built and is kept until destroy. New data switches its ghost effect on or off, and a new parent
 * selection gets a defs element that is handed to it.
 */
import type NodeSelection from '../svg/NodeSelection.ts';
import EffectManager from '../util/EffectManager.ts';
import BaseContainer from './BaseContainer.ts';
import type { ModuleContext, ModuleData, ResolvedModuleManifest } from './contract.ts';

/** The top of a chart that is drawn as SVG. All its modules share its fills. */
export class RootContainer extends BaseContainer {
  _rc_effectManager: EffectManager | null;
  /** The element around the chart. */
  _rc_container: Element | null = null;

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext) {
    const effectManager = new EffectManager();
    // Set before super, so that the base constructor already finds the manager in the context it
    // is given.
    context.effectManager = effectManager;

    super(manifest, context);
    this._rc_effectManager = effectManager;
  }

  container(element?: Element): unknown {
    if (element === undefined) {
      return this._rc_container;
    }
    this._rc_container = element;
    return this;
  }

  /** A chart of placeholder data is drawn in grey. */
  override data(...given: [ModuleData?]): unknown {
    const result = super.data(...given);
    const [adapter] = given;

    if (adapter) {
      // The adapter's own fakeData decides; its dataset is asked only when that gives null or
      // undefined, and no answer at all counts as false.
      this._rc_effectManager?.ghostEffect(
        Boolean(adapter.fakeData?.() ?? adapter.dataset?.hasFakeData?.()),
      );
    }
    return result;
  }

  override parent(selection?: NodeSelection): unknown {
    const result = super.parent(selection);

    if (selection) {
      this._rc_effectManager?.container(selection.append('defs'));
    }
    return result;
  }

  override destroy(): void {
    super.destroy();
    this._rc_container = null;
    this._rc_effectManager?.destroy();
    this._rc_effectManager = null;
  }
}

export default RootContainer;
