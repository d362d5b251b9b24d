import { ContentPanel as ContentPanelControl } from '../../../zt5/controls/chartpopover/ContentPanel.ts';

/** The members and values of a data point. */
const ContentPanel = {
  create: (id?: string, settings?: Record<string, any>): ContentPanelControl =>
    id ? new ContentPanelControl(id, settings) : new ContentPanelControl(settings),
};

export default ContentPanel;
