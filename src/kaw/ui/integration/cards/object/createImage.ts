/*
 * Makes the image control for an item of an object card and, if the item has an overlay, wraps it
 * in a control that lays texts over it. The style classes for the card go to the outer control,
 * whichever of the two that is. If loading fails, a fallback source can take over.
 */
import type { Image } from '../../../../m/Image.ts';
import type { Control } from '../../../core/Control.ts';
import applyManifestValues from '../../util/applyManifestValues.ts';
import type { ObjectContent } from '../ObjectContent.ts';
import type { ObjectItem, OverlaySection } from './sections.ts';

/** The picture of an image item, with the texts that are laid over it. */
function createImage(item: ObjectItem, content: ObjectContent): Control {
  const { src, fallbackSrc, alt, height, imageFit, imagePosition, overlay, fullWidth } = item;
  const image = applyManifestValues(new (kaw.ui.requireSync('kaw/m/Image'))(), {
    src: content._formatSource(src),
    alt,
    height,
    mode: imageFit || imagePosition ? 'Background' : undefined,
    backgroundSize: imageFit,
    backgroundPosition: imagePosition,
  });

  // an image that is listened to is loaded, which only one with a fallback needs to be
  if (fallbackSrc) {
    // Listens once, so a fallback that fails too doesn't start the exchange again.
    image.attachEventOnce('error', () => {
      // Resolved when the error comes and not in advance, since `setSrc` needs a finished value
      // and not a binding.
      const fallback = content._formatSource(content._resolve(fallbackSrc));
      if (fallback && fallback !== image.getSrc()) {
        image.setSrc(String(fallback));
      }
    });
  }

  const control = overlay ? addOverlay(image, overlay, content) : image;
  control.addStyleClass('kawFCardObjectImage');
  return control.toggleStyleClass('kawFCardObjectImageFullWidth', !!fullWidth);
}

export default createImage;

function addOverlay(image: Image, overlay: OverlaySection, content: ObjectContent): Control {
  const { supertitle, title, subTitle, verticalPosition, horizontalPosition } = overlay;
  const { textColor, textFilter, background, padding, animation } = overlay;
  const Overlay = kaw.ui.requireSync('kaw/ui/integration/controls/ImageWithOverlay');

  // Marks the content as a whole, so a single image with an overlay affects the style of the
  // entire card content.
  content.addStyleClass('kawFCardObjectContentWithOverlay');
  image.addStyleClass('kawUiIntImgWithOverlayImg');
  return applyManifestValues(new Overlay({ image }), {
    supertitle,
    title,
    subTitle,
    verticalPosition,
    horizontalPosition,
    textColor,
    textFilter,
    background,
    padding,
    animation,
  });
}
