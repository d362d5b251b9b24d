/** What came of reading: an EXIF orientation from 1 to 8, or why there is none. */
const NOT_FOUND = 0;
const UNEXPECTED = -1;
const NO_JPEG = -2;

const JPEG = 0xffd8;
const APP1 = 0xffe1;
const EXIF = 0x45786966;
const LITTLE_ENDIAN = 0x4949;
const ORIENTATION = 0x0112;

/** No segment that could be EXIF data is shorter. */
const SHORTEST = 9;
const ENTRY_SIZE = 12;

/** How the camera was held when it took a JPEG. Data that ends early is no JPEG. */
function readExifOrientation(data: ArrayBuffer): number {
  try {
    return scan(new DataView(data));
  } catch {
    return NO_JPEG;
  }
}

/** Goes from segment to segment: each has a marker, then its length. */
function scan(view: DataView): number {
  if (view.getUint16(0) !== JPEG) {
    return NO_JPEG;
  }
  for (let position = 2; position < view.byteLength; ) {
    const marker = view.getUint16(position);
    const length = view.getUint16(position + 2);
    if (length < SHORTEST) {
      return UNEXPECTED;
    }
    if (marker === APP1) {
      return view.getUint32(position + 4) === EXIF
        ? readDirectory(view, position + 10)
        : UNEXPECTED;
    }
    if (marker >> 8 !== 0xff) {
      return UNEXPECTED;
    }
    position += 2 + length;
  }
  return NOT_FOUND;
}

/** The header says in which order bytes stand from here on, and where the first directory is. */
function readDirectory(view: DataView, header: number): number {
  const isLittle = view.getUint16(header) === LITTLE_ENDIAN;
  const directory = header + view.getUint32(header + 4, isLittle);
  const count = view.getUint16(directory, isLittle);

  for (let index = 0; index < count; index++) {
    const entry = directory + 2 + index * ENTRY_SIZE;
    if (view.getUint16(entry, isLittle) === ORIENTATION) {
      return view.getUint16(entry + 8, isLittle);
    }
  }
  return NOT_FOUND;
}

export default readExifOrientation;
