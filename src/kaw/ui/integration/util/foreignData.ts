import isPlainObject from '../../../base/util/isPlainObject.ts';
import { ClientModel } from '../../model/ClientModel.ts';
import type { ListBinding } from '../../model/ListBinding.ts';
import type { Model } from '../../model/Model.ts';
import type { DataError } from './dataTypes.ts';

/**
 * What is wrong where all that a model has is a text or a number, as from a service that says "Closed today": that must
 * not look as if values or entries were empty.
 */
function foreignData(model: Model | undefined): DataError | undefined {
  const data: unknown = model instanceof ClientModel ? model.getData() : undefined;
  const isForeign = typeof data !== 'object' && String(data ?? '').trim() !== '';
  return isForeign ? { message: 'The data is a single value in place of a record' } : undefined;
}

/**
 * The same for entries whose members are read. To a list binding the members of a record are entries, which is right
 * where they are records themselves, or null for one that is gone, or one value alone. Else a service has answered with
 * the only record that it has, or with a refusal: who reads "7 open orders" above the seven members of that believes it.
 */
function foreignEntries(entries: ListBinding | undefined): DataError | undefined {
  if (entries && isRefused(entries)) {
    return { message: 'The data has errors in place of the list' };
  }
  const found = entries?.getEntries();
  const members = isPlainObject(found) ? Object.values(found) : [];
  return members.length > 1 && !members.every((member) => member === null || isPlainObject(member))
    ? { message: 'The data is a single record in place of a list' }
    : foreignData(entries?.getModel());
}

/** A GraphQL service that can't answer a part of what it is asked says so beside the others. */
function isRefused(entries: ListBinding): boolean {
  const model = entries.getModel();
  const { errors } = Object(model instanceof ClientModel && model.getData());
  const found = model?.getProperty(entries.getResolvedPath() ?? '');
  return Array.isArray(errors) && errors.length > 0 && (found ?? null) === null;
}

export default Object.assign(foreignData, { ofEntries: foreignEntries });
