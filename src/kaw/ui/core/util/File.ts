/** Offers data to the user as a file. */

/** Some platforms save a file without the help of a link. */
interface SavingNavigator {
  msSaveOrOpenBlob?(file: Blob, name: string): void;
}

const BYTE_ORDER_MARK = '\uFEFF';

/** How long the platform may take until it has read the file. */
const READING_TIME = 10_000;

const File = {
  /**
   * CSV in "utf-8" begins with a byte-order mark unless `byteOrderMark` is false, for programs that
   * tell the character set by it. Does nothing where the platform knows no files; throws when the
   * only way is a new window and none could be opened.
   */
  save(
    data: string | Blob,
    fileName: string,
    fileExtension: string,
    mimeType: string,
    charset?: string,
    byteOrderMark?: boolean,
  ): void {
    if (typeof Blob === 'undefined') {
      return;
    }
    const isUtf8 = charset === 'utf-8';
    const isMarked = isUtf8 && (byteOrderMark ?? fileExtension === 'csv');
    const parts = isMarked ? [BYTE_ORDER_MARK, data] : [data];

    const name = `${fileName}.${fileExtension}`;
    const type = `data:${mimeType}${charset ? `;charset=${charset}` : ''}`;
    const file = new Blob(parts, { type });

    const navigator = globalThis.navigator as SavingNavigator | undefined;
    if (navigator?.msSaveOrOpenBlob) {
      navigator.msSaveOrOpenBlob(file, name);
      return;
    }

    const link = document.createElement('a');
    if ('download' in link) {
      download(link, objectUrl(file), name);
    } else {
      openWindow(typeof data === 'string' ? dataUrl(type, parts.join('')) : objectUrl(file));
    }
  },
};

function objectUrl(file: Blob): string {
  const url = URL.createObjectURL(file);
  setTimeout(() => URL.revokeObjectURL(url), READING_TIME);
  return url;
}

function dataUrl(type: string, text: string): string {
  // what follows a "#" would no longer belong to the data
  return `${type},${encodeURI(text).replaceAll('#', '%23')}`;
}

function download(link: HTMLAnchorElement, url: string, name: string): void {
  link.download = name;
  link.href = url;
  link.style.display = 'none';
  document.body.append(link);
  link.click();
  link.remove();
}

function openWindow(url: string): void {
  const opened = window.open(url);
  if (!opened) {
    throw new Error('Could not download the file, please deactivate your pop-up blocker.');
  }
  // what is shown there must not reach this window
  Object.assign(opened, { opener: null });
}

export default File;
