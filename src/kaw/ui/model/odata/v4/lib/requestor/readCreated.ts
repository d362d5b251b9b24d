import Log from '../../../../../../base/Log.ts';
import isPlainObject from '../../../../../../base/util/isPlainObject.ts';
import parseJSON from '../../../../../../base/util/parseJSON.ts';
import type { Entity } from '../cache/types.ts';

/**
 * What the service says of an entity that it has created. Where nobody can read that, it counts as nothing: with an error
 * the entity would be created once more.
 */
function readCreated(text: string): Entity {
  try {
    const entity = parseJSON(text);
    if (isPlainObject(entity)) {
      return entity;
    }
  } catch {
    // as any other text
  }
  Log.warning(
    'What the service says of an entity that it has created cannot be read',
    undefined,
    'kaw.ui.model.odata.v4.lib._Requestor',
  );
  return {};
}
export default readCreated;
