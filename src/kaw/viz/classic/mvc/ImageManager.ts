import ManagedImage from './ManagedImage.ts';

/** The images of all charts by id. Ids that name the same address share one image. */

export interface ImageRequest {
  id: string;
  url: string;
}

type Loaded = (isLoaded: boolean, request?: ImageRequest) => void;
type Progress = (share: number, ...result: Parameters<Loaded>) => void;

const images = new Map<string, ManagedImage>();
const addressOf = new Map<string, string>();

const ImageManager = {
  /** An id keeps the image that it has. Without an id or address nothing happens. */
  loadImage(id: string, url: string, done?: Loaded | null): void {
    if (!id || !url) {
      return;
    }
    if (ImageManager.hasImage(id)) {
      done?.(true);
      return;
    }
    const image = document.createElement('img');
    const fail = () => done?.(false, { id, url });

    image.onabort = fail;
    image.onerror = fail;
    image.onload = () => {
      // another load of the id may have been faster
      const address = addressOf.get(id) ?? image.src;

      images.set(address, images.get(address) ?? new ManagedImage(image));
      addressOf.set(id, address);
      done?.(true, { id, url });
    };
    image.src = url;
  },

  /** Tells of each image but the last to arrive; `done` gets that one, and always true. */
  loadImages(
    requests: readonly ImageRequest[],
    progress?: Progress | null,
    done?: Loaded | null,
  ): void {
    let count = 0;

    function complete(isLoaded: boolean, request?: ImageRequest): void {
      count++;
      if (count === requests.length) {
        done?.(true, request);
      } else {
        progress?.(count / requests.length, isLoaded, request);
      }
    }

    if (requests.length === 0) {
      done?.(true);
    }
    for (const request of requests) {
      const { id, url } = request;

      if (id && url) {
        ImageManager.loadImage(id, url, complete);
      } else {
        complete(false, request);
      }
    }
  },

  hasImage(id: string): boolean {
    return addressOf.has(id);
  },

  getImage(id: string): ManagedImage | undefined {
    return images.get(addressOf.get(id)!);
  },

  /** The image goes with the last id that uses it. */
  disposeImage(id: string): void {
    const address = addressOf.get(id);

    if (addressOf.delete(id) && ![...addressOf.values()].includes(address!)) {
      images.delete(address!);
    }
  },
};

export default ImageManager;
