/** Tests what the user has chosen. The uploader fires the event for the first fault, else `fileAllowed`. */
import Log from '../../../base/Log.ts';
import type { FileUploader } from '../FileUploader.ts';
import uploadLog from './uploadLog.ts';

const fileChecks = {
  hasFileObjects: (): boolean => !!window.File,

  /** Case doesn't count in extensions. A file of unknown media type is judged by its name alone. */
  allowFiles(uploader: FileUploader, files: File[]): boolean {
    // A missing list becomes an empty one, which allows everything.
    const extensions = (uploader.getFileType() ?? []).map((type) => type.toLowerCase());
    const mediaTypes = uploader.getMimeType() ?? [];

    // `every` stops at the first refusal, so at most one fault event is fired for a whole choice.
    // An empty list of files passes.
    const isAllowed = files.every(({ name, type }) => {
      if (extensions.length > 0 && !extensions.includes(extensionOf(name).toLowerCase())) {
        return refuseType(uploader, name, extensionOf(name), extensions, type);
      }
      // Checked after the extension, so a file has to satisfy both lists where both are set.
      if (type && mediaTypes.length > 0 && !mediaTypes.some((allowed) => covers(allowed, type))) {
        return refuseType(uploader, name, type, mediaTypes, type);
      }
      return allowLength(uploader, name);
    });
    if (isAllowed) {
      uploader.fireFileAllowed();
    }
    return isAllowed;
  },

  /** For platforms without file objects. The extension has to be written just as it is allowed. */
  allowName(uploader: FileUploader, name: string): boolean {
    const extensions = uploader.getFileType() ?? [];
    if (extensions.length === 0) {
      return true;
    }
    const isAllowed = extensions.includes(extensionOf(name))
      ? allowLength(uploader, name)
      : refuseType(uploader, name, extensionOf(name), extensions);
    if (isAllowed && name) {
      uploader.fireFileAllowed();
    }
    return isAllowed;
  },

  // Finds out whether the file can be read at all, and rejects with the reader's error if not. One
  // byte is enough, so a large file isn't loaded; an empty file resolves too.
  readFirstByte(file: File): Promise<void> {
    return new Promise((resolve, reject) => {
      const reader = new FileReader();
      reader.onload = () => resolve();
      reader.onerror = () => reject(reader.error);
      reader.readAsArrayBuffer(file.slice(0, 1));
    });
  },
};

export default fileChecks;

function extensionOf(name: string): string {
  // Only what follows the last dot counts: "archive.tar.gz" gives "gz", while "README" and
  // "notes." give an empty string.
  return /\.([^.]*)$/.exec(name)?.[1] ?? '';
}

function covers(allowed: string, type: string): boolean {
  return ['*/*', `${type.split('/')[0]}/*`, type].includes(allowed.toLowerCase());
}

/**
 * Returns false so that callers can pass the refusal straight on. `type` is what failed, an
 * extension or a media type, and goes to the log; the event gets the extension in either case.
 */
function refuseType(
  uploader: FileUploader,
  fileName: string,
  type: string,
  allowed: string[],
  mimeType?: string,
): false {
  Log.info(
    `File: ${fileName} is of type ${type}. Allowed types are: ${allowed}.`,
    null,
    uploadLog.COMPONENT,
  );
  uploader.fireTypeMissmatch({ fileName, fileType: extensionOf(fileName), mimeType });
  return false;
}

function allowLength(uploader: FileUploader, fileName: string): boolean {
  const limit = uploader.getMaximumFilenameLength();
  // The extension counts towards the length, and the limit itself is still allowed: with 20, a
  // name of 20 characters passes and one of 21 doesn't.
  const isTooLong = limit > 0 && fileName.length > limit;
  if (isTooLong) {
    uploader.fireFilenameLengthExceed({ fileName });
  }
  return !isTooLong;
}
