import { declareClass } from '../../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../../ui/base/declared.ts';
import { LayoutAlgorithm } from './LayoutAlgorithm.ts';

/** Keeps the places that the application has given to nodes and groups. */
export class NoopLayout extends LayoutAlgorithm {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.layout.NoopLayout', {
      metadata: { library: 'kaw.suite.ui.commons' },
    });
  }

  constructor(...args: Arguments<NoopLayout>) {
    super(...args);
  }

  override _layOut(): void {
    this._normalizeLines();
  }
}
export default NoopLayout;
