/*
 * Creates the page control with or without an id. An empty id counts as none, and the settings
 * then become the first argument.
 */
import type { PropertyTree } from '../../../framework/core/options.ts';
import { SubActionItemsPage as SubActionItemsPageControl } from '../../../zt5/controls/chartpopover/SubActionItemsPage.ts';

/** The actions that an action leads to. */
const SubActionItemsPage = {
  create: (id?: string, settings?: PropertyTree): SubActionItemsPageControl =>
    id ? new SubActionItemsPageControl(id, settings) : new SubActionItemsPageControl(settings),
};

export default SubActionItemsPage;
