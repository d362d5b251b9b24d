import { SubActionItemsPage as SubActionItemsPageControl } from '../../../zt5/controls/chartpopover/SubActionItemsPage.ts';

/** The actions that an action leads to. */
const SubActionItemsPage = {
  create: (id?: string, settings?: Record<string, any>): SubActionItemsPageControl =>
    id ? new SubActionItemsPageControl(id, settings) : new SubActionItemsPageControl(settings),
};

export default SubActionItemsPage;
