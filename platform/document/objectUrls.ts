import type { DocumentWindow } from './services.ts';

const registries = new WeakMap<DocumentWindow, Map<string, Blob>>();

/** Object URLs live until they are revoked; requests and scripts of this window can read them. */
export function installObjectUrls(window: DocumentWindow): void {
  const blobs = new Map<string, Blob>();
  let count = 0;
  registries.set(window, blobs);

  window.URL.createObjectURL = (blob: Blob) => {
    const url = `blob:${window.location.origin}/${++count}`;
    blobs.set(url, blob);
    return url;
  };
  window.URL.revokeObjectURL = (url: string) => {
    blobs.delete(url);
  };
}

export function findBlob(window: DocumentWindow, url: string): Blob | undefined {
  return registries.get(window)?.get(url);
}
