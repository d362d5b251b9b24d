import type { PropertyTree } from '../../../framework/core/options.ts';
import { ContentPanel as ContentPanelControl } from '../../../zt5/controls/chartpopover/ContentPanel.ts';

/** The members and values of a data point. */
const ContentPanel = {
  create: (id?: string, settings?: PropertyTree): ContentPanelControl =>
    id ? new ContentPanelControl(id, settings) : new ContentPanelControl(settings),
};

export default ContentPanel;
