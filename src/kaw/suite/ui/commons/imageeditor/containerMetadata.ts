import type { MetadataBlock } from '../../../../ui/base/classInfo.ts';

const sizeItems = (singularName: string) => ({
  type: 'kaw.suite.ui.commons.imageeditor.CustomSizeItem',
  multiple: true,
  singularName,
});

/** What the tools around an image editor have. */
const containerMetadata = {
  library: 'kaw.suite.ui.commons',
  properties: {
    /** The active tool. The container changes it when the user does. */
    mode: {
      type: 'kaw.suite.ui.commons.ImageEditorContainerTool',
      group: 'Behavior',
      defaultValue: 'Transform',
    },
    /** The tools on offer, in their order. */
    enabledButtons: {
      type: 'kaw.suite.ui.commons.ImageEditorContainerToolButton[]',
      group: 'Behavior',
      defaultValue: ['Transform', 'Crop', 'Filter'],
    },
  },
  defaultAggregation: 'imageEditor',
  aggregations: {
    imageEditor: { type: 'kaw.suite.ui.commons.imageeditor.ImageEditor', multiple: false },
    /** Shown at the end of the toolbar. */
    customToolbarControls: {
      type: 'kaw.ui.core.Control',
      multiple: true,
      singularName: 'customToolbarControl',
    },
    /** Further entries of the lists. */
    customResizeItems: sizeItems('customResizeItem'),
    customRectangleCropItems: sizeItems('customRectangleCropItem'),
    customEllipseCropItems: sizeItems('customEllipseCropItem'),
  },
} satisfies MetadataBlock;
export default containerMetadata;
