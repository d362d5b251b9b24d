import type { PropertyTree } from '../../../framework/core/options.ts';
import { HeaderBar as HeaderBarControl } from '../../../zt5/controls/chartpopover/HeaderBar.ts';

/** The header of the popover, with a way back. */
const HeaderBar = {
  create: (id?: string, settings?: PropertyTree): HeaderBarControl =>
    id ? new HeaderBarControl(id, settings) : new HeaderBarControl(settings),
};

export default HeaderBar;
