import pictures from '../../ui/dom/pictures.ts';

/**
 * Loads an image only to learn whether it can be loaded, which nobody learns of one that is not shown.
 * Answers the platform's image object; whoever no longer cares takes its handlers away with `cancel`.
 */
const testLoad = {
  start(src: string, onLoad: () => void, onError: () => void): HTMLImageElement {
    const image = document.createElement('img');
    image.onload = onLoad;
    image.onerror = onError;
    if (pictures.areSeen) {
      image.src = src;
    }
    return image;
  },

  cancel(image: HTMLImageElement | undefined): void {
    if (image) {
      image.onload = null;
      image.onerror = null;
    }
  },
};

export default testLoad;
