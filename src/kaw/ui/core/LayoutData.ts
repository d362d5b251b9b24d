/** What the layout around a control needs to know about it. Each layout has a class of its own. */
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Element } from './Element.ts';

export class LayoutData extends Element {
  static {
    declareClass(this, 'kaw.ui.core.LayoutData', {
      metadata: { abstract: true, library: 'kaw.ui.core' },
    });
  }

  constructor(...args: Arguments<LayoutData>) {
    super(...args);
  }

  /** The control looks the same: its place in the layout has changed. */
  override invalidate(): void {
    const control = this.getParent();
    if (control?.isA('kaw.ui.core.Control')) {
      const layout = control.getParent();
      (layout ?? control).invalidate(control);
    }
  }
}
export default LayoutData;
