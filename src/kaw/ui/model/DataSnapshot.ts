/**
 * Remembers what data looked like, to tell later whether it has been changed in place. Covers lists,
 * plain records and dates, also where they refer to themselves; any other object only by identity.
 */
import isPlainObject from '../../base/util/isPlainObject.ts';

export class DataSnapshot {
  readonly _image: unknown;

  constructor(data: unknown) {
    this._image = takeImage(data, new Map());
  }

  isUpToDate(data: unknown): boolean {
    return matches(data, this._image, new Map());
  }
}
export default DataSnapshot;

/** A list, or a record, whose member names stand in a list so that none of them can do harm. */
class Image {
  names: string[] | undefined;
  values: unknown[] = [];
}

function takeImage(data: unknown, taken: Map<object, Image>): unknown {
  if (data instanceof Date) {
    return data.getTime();
  }
  const isList = Array.isArray(data);
  if (!isList && !isPlainObject(data)) {
    return data;
  }

  let image = taken.get(data);
  if (!image) {
    image = new Image();
    taken.set(data, image);
    image.names = isList ? undefined : Object.keys(data);
    image.values = Object.values(data).map((value) => takeImage(value, taken));
  }
  return image;
}

function matches(data: unknown, image: unknown, compared: Map<object, Image>): boolean {
  if (!(image instanceof Image)) {
    return Object.is(data instanceof Date ? data.getTime() : data, image);
  }
  const isList = Array.isArray(data);
  if (!isList && !isPlainObject(data)) {
    return false;
  }
  if (compared.get(data) === image) {
    return true;
  }
  compared.set(data, image);

  const names = isList ? undefined : Object.keys(data);
  const values = Object.values(data);
  return (
    values.length === image.values.length &&
    names?.length === image.names?.length &&
    (names ?? []).every((name, index) => name === image.names![index]) &&
    values.every((value, index) => matches(value, image.values[index], compared))
  );
}
