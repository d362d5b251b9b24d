import type { ResourceLookup } from '../../../viz/libs/CssPlugin.ts';

/**
 * Answers requests for the resources that bundles carry without going to the network, and gives the
 * function that ends this.
 */
function interceptRequests(lookUp: ResourceLookup, log: (text: string) => void): () => void {
  const { prototype } = XMLHttpRequest;
  const { open } = prototype;

  prototype.open = function (this: XMLHttpRequest, method: string, url: string | URL, ...rest: []) {
    const text = method.toUpperCase() === 'GET' ? lookUp(String(url)) : undefined;
    if (text === undefined) {
      return Reflect.apply(open, this, [method, url, ...rest]);
    }

    const carried = URL.createObjectURL(new Blob([text]));
    log(`Returning cached content for url: ${url}`);
    this.addEventListener('loadend', () => URL.revokeObjectURL(carried), { once: true });
    return Reflect.apply(open, this, [method, carried, ...rest]);
  };

  return () => {
    prototype.open = open;
  };
}

export default interceptRequests;
