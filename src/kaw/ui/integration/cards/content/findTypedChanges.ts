/** What a text that the user has typed into an adaptive form changes in the record that its inputs show. */
import escapeRegExp from '../../../../base/strings/escapeRegExp.ts';
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import readDate from '../../../core/date/readDate.ts';
import type { UnwrittenValue } from '../../util/form/formTypes.ts';
import manifestDates from '../../util/manifestDates.ts';

interface TypedMember extends UnwrittenValue {
  /** The record's member whose name the input has. */
  member: string;
}

/** What an input shows of its member stands in the template, and the text with which its user began in the payload. */
function findTypedChanges(
  typed: TypedMember[],
  template: unknown,
  payload: unknown,
): UnwrittenValue[] {
  const shown = new Map(findValues(template));
  const begun = new Map(findValues(payload));
  const found = typed.flatMap((one) => {
    const changes = toChanges(one, shown.get(one.member));
    const isUntouched = one.value === String(begun.get(one.member));
    return isUntouched && changes.some(isFormattedNumber) ? [] : changes;
  });
  // a new part comes before all that stands in it, also where several inputs bring it
  return found.sort((one, other) => one.path.length - other.path.length);
}

export default findTypedChanges;

/** What the inputs show of the data, as "${tailor.id}", by their ids. */
function findValues(element: unknown): [string, string][] {
  if (!Array.isArray(element) && !isPlainObject(element)) {
    return [];
  }
  const { id, value } = element as Record<string, string>;
  return [[id, value], ...Object.values(element).flatMap(findValues)];
}

/**
 * Where the record has what an input shows, as "tailor/name" for "${tailor.name}" in an input "tailor" or "name". The
 * record itself can have a name, too.
 */
function findPath(member: string, shown: string): string {
  const name = escapeRegExp(member);
  const [, outer, inner] =
    new RegExp(`^\\$\\{((?:\\w+\\.)+${name})\\}$|\\b(${name}(?:\\.\\w+)+)`).exec(shown) ?? [];
  return (outer ?? inner ?? member).replaceAll('.', '/');
}

/** Another id is that of another tailor, so the former name goes. All else is a correction, which leaves the rest. */
function toChanges(typed: TypedMember, shown = ''): UnwrittenValue[] {
  const { member, model } = typed;
  const part = findPath(member, shown);
  const path = typed.path.slice(0, -member.length) + part;
  const former = model.getProperty(path);
  if (String(former ?? '') === typed.value || isDayOf(former, typed.value)) {
    return [];
  }
  const holder = path.slice(0, path.lastIndexOf('/'));
  const isNew = part.includes('/') && (/\/id$/i.test(part) || !model.getProperty(holder));
  const value = toData(typed.value, former, shown);
  return [...(isNew ? [{ model, path: holder, value: {} }] : []), { model, path, value }];
}

/** An input for days shows and sends a moment without its time, which the record keeps. */
function isDayOf(former: unknown, day: unknown): boolean {
  const isMoment = /^\d{4}-\d\d-\d\dT/.test(String(former));
  return isMoment && manifestDates.writeDay(readDate(String(former))) === day;
}

/** An input can show 1234.5 as "1,234.50". */
function isFormattedNumber({ model, path, value }: UnwrittenValue): boolean {
  return typeof model.getProperty(path) === 'number' && Number.isNaN(Number(value));
}

/**
 * Picked records are told by what "foreach(tags, tag, tag.id)" shows of each. The text "false" would count as true where
 * the data has no value yet.
 */
function toData(typed: unknown, former: unknown, shown: string): unknown {
  const [, , key] = /\b(?:foreach|select)\(.*?, *(\w+), *\1\.(\w+)/.exec(shown) ?? [];
  if (key) {
    const records = Array.isArray(former) ? former : [];
    const picked = String(typed).split(',').filter(Boolean);
    return picked.map(
      (one) => records.find((record) => String(record[key]) === one) ?? { [key]: one },
    );
  }
  return typed === 'false' && !former ? false : typed;
}
