/** Gives a control the icon or the image for a source, and keeps it while the source stays. */
import assert from '../base/assert.ts';
import type { Element } from '../ui/core/Element.ts';
import type { Icon } from '../ui/core/Icon.ts';
import IconPool from '../ui/core/IconPool.ts';
import type { Image } from './Image.ts';

/** Values of the properties of icons and images. Each of the two takes those that it has. */
export interface ImageSettings {
  src: string | null;
  [name: string]: unknown;
}

const ImageHelper = {
  /**
   * The caller keeps the answer, renders it, passes it back as `current` and destroys it in the end:
   * it has its parent, but is in no aggregation. Classes are removed before others are added.
   */
  getImageControl(
    id: string,
    current: Icon | Image | null | undefined,
    parent: Element,
    settings: ImageSettings,
    classesToAdd?: string[] | null,
    classesToRemove?: string[] | null,
  ): Icon | Image {
    assert(settings.src, "kaw.m.ImageHelper.getImageControl: mProperties do not contain 'src'");

    let control = current;
    if (control && control.getSrc() !== settings.src) {
      control.destroy();
      control = null;
    }
    if (!control?.isA(['kaw.m.Image', 'kaw.ui.core.Icon'])) {
      control = create(id, settings.src).setParent(parent, null, true);
    }
    apply(control, settings);

    for (const name of classesToRemove ?? []) {
      control.removeStyleClass(name);
    }
    for (const name of classesToAdd ?? []) {
      control.addStyleClass(name);
    }
    return control;
  },
};

function create(id: string, src: string | null): Icon | Image {
  // the library publishes this helper, and images need the library
  const ImageClass = kaw.ui.requireSync<typeof Image>('kaw/m/Image');
  return IconPool.createControlByURI({ id, src: ImageClass.escapeSettingsValue(src) }, ImageClass)!;
}

/** Through the setters, so that braces in a value are never taken for a binding. */
function apply(control: Icon | Image, { tooltip, ...properties }: ImageSettings): void {
  const metadata = control.getMetadata();
  for (const [name, value] of Object.entries(properties)) {
    metadata.getProperty(name)?.set(control, value);
  }
  if (tooltip !== undefined) {
    control.setTooltip(tooltip ? String(tooltip) : null);
  }
}

export default ImageHelper;
