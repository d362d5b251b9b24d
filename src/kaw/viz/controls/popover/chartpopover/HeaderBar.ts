import { HeaderBar as HeaderBarControl } from '../../../zt5/controls/chartpopover/HeaderBar.ts';

/** The header of the popover, with a way back. */
const HeaderBar = {
  create: (id?: string, settings?: Record<string, any>): HeaderBarControl =>
    id ? new HeaderBarControl(id, settings) : new HeaderBarControl(settings),
};

export default HeaderBar;
