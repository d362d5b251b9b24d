/*
 * Draws the items of a header container side by side in one element, each in a wrapper of its own.
 * It reads them from the container at each rendering and keeps no list itself.
 */
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import type { HeaderContainer } from '../HeaderContainer.ts';

/** What scrolls in a header container: its items, which stay the container's own. */
export class HeaderStrip extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.containers.HeaderStrip', {
      metadata: { library: 'kaw.suite.ui.commons' },
      renderer: {
        apiVersion: 2,

        render(rm: RendererInterface, strip: HeaderStrip): void {
          rm.openStart('div', strip).class('kawSuiteHdrCntrStrip').openEnd();
          // Without a container the strip is an empty element.
          for (const item of strip._container?.getItems() ?? []) {
            rm.openStart('div').class('kawSuiteHrdrCntrInner').openEnd();
            // The items are rendered from here but not aggregated, so destroying the strip leaves
            // them alone.
            rm.renderControl(item).close('div');
          }
          rm.close('div');
        },
      },
    });
  }

  /**
   * Only declared, so that no field is set up after the base constructor, which would overwrite a
   * value given before.
   */
  declare _container: HeaderContainer | undefined;

  constructor(...args: Arguments<HeaderStrip>) {
    super(...args);
  }
}
export default HeaderStrip;
