/** The entries of the lists of sizes and ratios: the image's own size, and what the application adds. */
import type { CustomSizeItem } from '../CustomSizeItem.ts';
import type { ImageEditorContainer } from '../ImageEditorContainer.ts';
import icons from './icons.ts';
import viewData, { type SizeEntry } from './viewData.ts';

const PATHS = ['/transform/resizes', '/crop/ratiosRectangle', '/crop/ratiosCircle'];

const sizeLists = {
  /** The entry of the image's own size shows that. */
  showImageSize({ _model: model }: ImageEditorContainer, width: number, height: number): void {
    for (const path of PATHS) {
      model.setProperty(`${path}/${viewData.IMAGE_SIZE}/width`, width);
      model.setProperty(`${path}/${viewData.IMAGE_SIZE}/height`, height);
    }
  },

  /** Puts the application's entries behind the built-in ones. */
  addCustomItems(container: ImageEditorContainer): void {
    const { _model: model } = container;
    const resizes = container
      .getCustomResizeItems()
      .map(toEntry)
      .map((entry) => (entry.relative ? { ...entry, icon: entry.icon || icons.RELATIVE } : entry));
    const added = [
      resizes,
      container.getCustomRectangleCropItems().map(toEntry),
      container.getCustomEllipseCropItems().map(toEntry),
    ];
    for (const [index, path] of PATHS.entries()) {
      const builtIn = model.getProperty(path).slice(0, viewData.NUM_KEPT_ITEMS);
      const usable = added[index].filter(({ width, height }) => width! > 0 && height! > 0);
      model.setProperty(path, [...builtIn, ...usable]);
    }
  },
};

function toEntry(item: CustomSizeItem): SizeEntry {
  return {
    width: item.getWidth(),
    height: item.getHeight(),
    text: item.getLabel(),
    icon: item.getIcon(),
    relative: item.getRelative(),
  };
}

export default sizeLists;
