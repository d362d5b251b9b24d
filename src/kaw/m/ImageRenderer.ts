/*
 * Writes an image as an img element or, in the mode Background, as a span with a CSS background.
 * Both take their source from `_getShownSrc`, so a pressed image shows its `activeSrc` if it has
 * one. Both call `writeShared` before the tag is closed, since it adds classes, styles and
 * attributes to the open tag.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import pictures from '../ui/dom/pictures.ts';
import type { Image } from './Image.ts';
import toCssUrl from './imageUtils/toCssUrl.ts';
import nameBesideLabels from './shared/nameBesideLabels.ts';
import writeTooltip from './shared/writeTooltip.ts';

/** Keywords, sizes and `calc`: nothing that could end a declaration. */
const PLAIN_VALUE = /^[\w\s.,%+*/()-]*$/;

const ImageRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, image: Image): void {
    if (image.getMode() === 'Background') {
      renderAsBackground(rm, image);
      return;
    }
    const src = image._getShownSrc();
    rm.voidStart('img', image);
    if (src && pictures.areSeen) {
      rm.attr('src', src);
    }
    rm.attr('alt', image._isDecorative() ? '' : image._getDescription());
    writeShared(rm, image, {});
    rm.voidEnd();
  },
};

function renderAsBackground(rm: RendererInterface, image: Image): void {
  const src = image._getShownSrc();
  const styles = {
    'background-size': image.getBackgroundSize(),
    'background-position': image.getBackgroundPosition(),
    'background-repeat': image.getBackgroundRepeat(),
  };

  rm.openStart('span', image).style('background-image', src && toCssUrl(src));
  for (const [name, value] of Object.entries(styles)) {
    // `calc(100% - 10px)` passes, while `cover;color:red` fails by its semicolon and colon and is
    // replaced by an empty string.
    rm.style(name, PLAIN_VALUE.test(value) ? value : '');
  }
  writeShared(rm, image, { role: 'img', label: image._getDescription() });
  rm.openEnd().close('span');
}

function writeShared(rm: RendererInterface, image: Image, state: Record<string, string>): void {
  rm.class('kawMImg').style('width', image.getWidth()).style('height', image.getHeight());
  writeTooltip(rm, image);

  // Decorative here means neither an `alt` nor a `press` listener, so leaving early skips no
  // button.
  if (image._isDecorative()) {
    rm.accessibilityState({ role: 'presentation', hidden: true });
    return;
  }
  const labelledby = nameBesideLabels(image);
  if (image.hasListeners('press')) {
    rm.class('kawMPointer').attr('tabindex', 0);
    // The role comes after the spread and so replaces the `img` of a background, whose label is
    // kept.
    rm.accessibilityState(image, { ...state, labelledby, role: 'button' });
  } else {
    rm.accessibilityState(image, { ...state, labelledby });
  }
}

export default ImageRenderer;
