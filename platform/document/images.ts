import type { DocumentWindow } from './services.ts';
import type { Transport } from './transport.ts';

/** These hold or name their content themselves. */
const OWN_CONTENT = /^(data|blob):/;

/**
 * Loads the images whose source is set by code, and tells whether that worked. Nothing is decoded,
 * and images that come as markup are not loaded: nobody looks at them. No canvas can be drawn on.
 */
export function installImages(window: DocumentWindow, { send }: Transport): void {
  const { prototype } = window.HTMLImageElement;
  window.HTMLCanvasElement.prototype.getContext = () => null;
  const source = Object.getOwnPropertyDescriptor(prototype, 'src')!;

  async function canLoad(url: string): Promise<boolean> {
    if (OWN_CONTENT.test(url)) {
      return true;
    }
    try {
      const { status } = await send({ method: 'GET', url, headers: {}, body: null });
      return status > 0 && status < 400;
    } catch {
      return false;
    }
  }

  Object.defineProperty(prototype, 'src', {
    ...source,
    async set(this: HTMLImageElement, value: string) {
      source.set!.call(this, value);
      const url = this.src;
      const isLoaded = await canLoad(url);
      if (this.src === url) {
        this.dispatchEvent(new window.Event(isLoaded ? 'load' : 'error'));
      }
    },
  });
}
