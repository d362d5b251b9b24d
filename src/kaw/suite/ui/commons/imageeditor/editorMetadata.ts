import type { MetadataBlock } from '../../../../ui/base/classInfo.ts';

const cropArea = { type: 'object' } as const;

/** What an image editor has and fires. Crop areas are records of x, y, width and height. */
const editorMetadata = {
  library: 'kaw.suite.ui.commons',
  properties: {
    /** The picture: a URL, also a data URL, a Blob or a File. */
    src: { type: 'any', group: 'Data', defaultValue: null },
    /** The shape to crop to, from the same kinds of source. Empty for none. */
    customShapeSrc: { type: 'any', group: 'Data', defaultValue: null },
    mode: {
      type: 'kaw.suite.ui.commons.ImageEditorMode',
      group: 'Behavior',
      defaultValue: 'Default',
    },
    /** Turn a photo by what the camera has noted about it, where the browser does not. */
    useExifOrientation: { type: 'boolean', group: 'Behavior', defaultValue: true },
    keepResizeAspectRatio: { type: 'boolean', group: 'Behavior', defaultValue: false },
    keepCropAspectRatio: { type: 'boolean', group: 'Behavior', defaultValue: false },
    /** The crop area keeps its size on the screen when the zoom changes. */
    scaleCropArea: { type: 'boolean', group: 'Behavior', defaultValue: false },
  },
  aggregations: {
    _dragIcon: { type: 'kaw.ui.core.Icon', multiple: false, visibility: 'hidden' },
  },
  events: {
    loaded: {},
    error: {},
    customShapeLoaded: {},
    customShapeError: {},
    /** The user has resized the picture, or it would have been too large. */
    sizeChanged: {
      parameters: {
        width: { type: 'int' },
        height: { type: 'int' },
        originalWidth: { type: 'int' },
        originalHeight: { type: 'int' },
      },
    },
    cropAreaChanged: { parameters: { cropArea, originalCropArea: cropArea } },
    zoomChanged: { parameters: { zoom: { type: 'float' } } },
    historyChanged: {},
  },
} satisfies MetadataBlock;
export default editorMetadata;
