import NodeSelection from '../svg/NodeSelection.ts';
import EffectManager from '../util/EffectManager.ts';
import BaseContainer from './BaseContainer.ts';
import type { ModuleContext, ResolvedModuleManifest } from './contract.ts';

/** The top of a chart that is drawn as HTML elements. Its own SVG element holds nothing but the fills. */
export class DivContainer extends BaseContainer {
  _effectManager: EffectManager | null = new EffectManager();
  _div_container: Element | null = null;

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext) {
    super(manifest, context);
    context.effectManager = this._effectManager;
  }

  container(element?: Element): unknown {
    if (element === undefined) {
      return this._div_container;
    }
    this._div_container = element;
    this._effectManager?.container(
      NodeSelection.of(element as HTMLElement)
        .append('svg', { width: 0, height: 0 })
        .style('position', 'absolute')
        .append('defs'),
    );
    return this;
  }

  /** Within another container, the element of the module is the one for the fills, too. */
  override parent(selection?: NodeSelection): unknown {
    if (selection && !this._div_container) {
      this.container(selection.node()!);
    }
    return super.parent(selection);
  }

  override drawBackground(): void {}

  override destroy(): void {
    super.destroy();
    this._div_container = null;
    this._effectManager?.destroy();
    this._effectManager = null;
  }
}

export default DivContainer;
