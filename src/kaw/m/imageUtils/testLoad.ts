/**
 * Loads an image only to learn whether it can be loaded. Answers the platform's image object;
 * whoever no longer cares takes its handlers away with `cancel`.
 */
const testLoad = {
  start(src: string, onLoad: () => void, onError: () => void): HTMLImageElement {
    const image = document.createElement('img');
    image.onload = onLoad;
    image.onerror = onError;
    image.src = src;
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
