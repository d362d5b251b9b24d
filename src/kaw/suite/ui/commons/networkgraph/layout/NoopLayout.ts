import { declareClass } from '../../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../../ui/base/declared.ts';
import { LayoutAlgorithm } from './LayoutAlgorithm.ts';
import { LayoutTask } from './LayoutTask.ts';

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

  override layout(): LayoutTask {
    return new LayoutTask((resolve, reject, task) => {
      if (!task.isTerminated() && !this._getGraph()) {
        reject('The algorithm must be associated with a graph.');
        return;
      }
      this._normalizeLines();
      resolve();
    });
  }
}
export default NoopLayout;
