/**
 * Where an editor's picture comes from: the image itself, and beside it the file behind it, which is
 * wanted for its EXIF data and when the picture is exported without any edit.
 */
import Log from '../../../../../base/Log.ts';
import withoutQuery from '../../../../../base/util/withoutQuery.ts';
import { ImageLoader, type LoadListener } from './ImageLoader.ts';
import orientations, { type Orientation } from './orientations.ts';
import readExifOrientation from './readExifOrientation.ts';

export interface SourceListener extends LoadListener {
  /** The orientation has become known, maybe after the image was loaded. */
  onorientation(): void;
}

export class Source {
  readonly _listener: SourceListener;
  readonly _loader: ImageLoader;
  /** Undefined where there is none, or where it could not be fetched. */
  blob: Promise<Blob | undefined> = Promise.resolve(undefined);
  fileName = '';
  /** By which the image has still to be turned. */
  orientation: Orientation | undefined;

  constructor(listener: SourceListener) {
    this._listener = listener;
    this._loader = new ImageLoader(listener);
  }

  get image(): HTMLImageElement {
    return this._loader.image;
  }

  clear(): void {
    this._loader.stop();
    this.blob = Promise.resolve(undefined);
    this.fileName = '';
    this.orientation = undefined;
  }

  load(source: string | Blob, usesOrientation: boolean): void {
    const isText = typeof source === 'string';
    this.clear();
    if (isText) {
      this.fileName = source.startsWith('data:') ? '' : fileNameOf(source);
    } else if (source instanceof File) {
      this.fileName = source.name;
    }
    this._loader.load(source);

    const blob = isText ? fetchBlob(source) : Promise.resolve(source);
    this.blob = blob;
    if (usesOrientation && !orientations.areAppliedByBrowser()) {
      void this._readOrientation(blob);
    }
  }

  async _readOrientation(blob: Promise<Blob | undefined>): Promise<void> {
    const file = await blob;
    const value = file ? readExifOrientation(await file.arrayBuffer()) : 0;
    // meanwhile another source may have come
    if (this.blob === blob) {
      this.orientation = orientations.of(value);
      this._listener.onorientation();
    }
  }
}
export default Source;

const COMPONENT = 'kaw.suite.ui.commons.imageeditor.ImageEditor';

/** A failure is no more than logged: the image element fetches by itself. */
async function fetchBlob(url: string): Promise<Blob | undefined> {
  try {
    const response = await fetch(url);
    if (!response.ok) {
      throw new Error(`the answer has the status ${response.status}`);
    }
    return await response.blob();
  } catch (error) {
    const name = withoutQuery(url).slice(0, 100);
    Log.warning(`The file of an image could not be fetched: ${name}`, String(error), COMPONENT);
    return undefined;
  }
}

function fileNameOf(url: string): string {
  const name = url
    .replace(/[?#].*$/s, '')
    .split('/')
    .at(-1)!;
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}
