import isPlainObject from '../../../../base/util/isPlainObject.ts';
import parseJSON from '../../../../base/util/parseJSON.ts';

/**
 * Whether an answer tells by its `errors` why it has nothing else. A GraphQL service refuses so, with the status of a
 * success: what it can't answer is missing or null in its `data`.
 */
function holdsOnlyErrors(text: string): boolean {
  // long answers are read only once
  if (!text.includes('"errors"')) {
    return false;
  }
  const { errors, data, extensions, ...others } = read(text);
  return (
    Array.isArray(errors) &&
    errors.length > 0 &&
    Object.keys(others).length === 0 &&
    (isPlainObject(data) ? Object.values(data) : [data]).every((value) => (value ?? null) === null)
  );
}

export default holdsOnlyErrors;

function read(text: string): Record<string, unknown> {
  try {
    return Object(parseJSON(text));
  } catch {
    return {};
  }
}
