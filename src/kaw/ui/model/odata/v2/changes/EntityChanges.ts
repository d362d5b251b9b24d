/** What was changed here and is not on the server yet: noted, confirmed or taken back. */

import deepClone from '../../../../../base/util/deepClone.ts';
import deepEqual from '../../../../../base/util/deepEqual.ts';
import isForbiddenName from '../../../../../base/util/isForbiddenName.ts';
import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import merge from '../../../../../base/util/merge.ts';
import Messaging from '../../../../core/Messaging.ts';
import type { Message } from '../../../../core/message/Message.ts';
import type { MaybeContext } from '../../../Model.ts';
import type { Entity } from '../entities/EntityStore.ts';
import type { ODataModel } from '../ODataModel.ts';
import { Outcomes } from '../requests/Outcomes.ts';
import type { ErrorInfo } from '../requests/types.ts';
import edmValues from '../wire/edmValues.ts';
import isNotFound from './isNotFound.ts';

/** A binding that has changes of its own. */
interface ChangingBinding {
  _getPendingChanges?(): Record<string, Entity> | undefined;
  _resetChanges?(paths?: string[]): void;
}

const MAX_DEPTH = 30;

export class EntityChanges {
  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** Answers whether the path leads to an entity. */
  setProperty(
    path: string,
    given: unknown,
    context?: MaybeContext,
    asyncUpdate?: boolean,
  ): boolean {
    const { model } = this;
    const resolvedPath = model.resolve(path, context, true) ?? model.resolve(path, context);
    const target = resolvedPath ? model.getEntityByPath(resolvedPath) : undefined;
    if (!target) {
      return model._parts.lateChanges.setProperty(path, given, context);
    }
    const names = target.propertyPath.split('/');
    if (
      !target.propertyPath ||
      names.some(isForbiddenName) ||
      this.isElsewhere(target.key, names)
    ) {
      return false;
    }

    const { key } = target;
    const propertyPath = `/${key}/${target.propertyPath}`;
    const type = model.oMetadata._getEntityTypeByPath(`/${key}`);
    const property = model.oMetadata._getPropertyMetadata(type, target.propertyPath);
    const value = property ? edmValues.fromControl(given, property.type) : given;
    model._parts.overtaken.begin(propertyPath);
    const serverValue = model._getObject(propertyPath, undefined, true);
    const created = model._getEntity(key)?.__metadata?.created;
    const isSame = edmValues.isSame(value, serverValue, property?.type);
    const isKnown = !model.isLaundering(propertyPath) && !model._parts.lostAnswers.has(key);
    const isBack = isSame && !created && isKnown;

    if (isBack) {
      this.dropProperty(key, names);
    } else {
      this.write(key, names, value);
    }
    if (created?.functionImport) {
      model._parts.functions.update(key);
    } else {
      model._parts.submission.sendUnlessDeferred(key);
    }
    model.mContexts[`/${key}`]?.startActivation();
    model.checkUpdate(false, asyncUpdate, { [key]: true });
    return true;
  }

  getPending(): Record<string, Entity> {
    const changes: Record<string, Entity> = {
      ...deepClone(this.model.mChangedEntities, MAX_DEPTH),
      ...this.model._parts.earlyChanges.getPending(),
      ...this.model._parts.lateChanges.getPending(),
    };
    for (const binding of this.model.getBindings() as ChangingBinding[]) {
      merge(changes, binding._getPendingChanges?.());
    }
    return Object.fromEntries(Object.entries(changes).filter(([, change]) => change));
  }

  /**
   * The server has a change now, and the data are the values that it holds. It may have written what was
   * sent in its own way, in capitals or rounded.
   */
  confirm(key: string, data: Entity, sent: Entity = data): void {
    const { model } = this;
    const change = model.mChangedEntities[key];
    if (!change) {
      return;
    }
    model._parts.store.merge(key, data);
    const stored = model._getEntity(key)!;
    const view: Entity = deepClone(model._getObject(`/${key}`), MAX_DEPTH);
    const { deepPath = change.__metadata?.deepPath } = model.removeInternalMetadata(view);

    const open = this.withoutConfirmed(view, stored, sent, `/${key}`);
    this.moveLinks(key, view, open, stored);
    if (!Object.keys(open).length) {
      this.remove(key);
      return;
    }
    open.__metadata = { deepPath, ...stored.__metadata };
    model.mChangedEntities[key] = open;
  }

  discard(key: string, deletesEntity?: boolean): Promise<unknown> {
    const { model } = this;
    model._whenMetadataLoaded(() => {
      model.abortInternalRequest(model._resolveGroup(key).groupId, { requestKey: key });
    });
    const messages = model.getMessagesByEntity(key);

    if (deletesEntity) {
      this.drop(key);
    } else {
      delete model.mChangedEntities[key];
      model._parts.lostAnswers.readUnchanged();
    }
    Messaging.removeMessages(messages);
    return model.oMetadata.loaded();
  }

  /** Forgets the entity and all that was changed of it. */
  drop(key: string): void {
    const { model } = this;
    const context = model.mContexts[`/${key}`];
    const { created, type } = model._getEntity(key)?.__metadata ?? {};
    context?.removeFromTransientParent();
    model._getCreatedContextsCache().findAndRemoveContext(context);
    model._removeEntity(key);
    created?.abort?.(Outcomes.createAbortedError());
    if (created?.mayExist) {
      model._refreshBindings(undefined, { [type]: true });
    }
  }

  /** To be called when the entity could not be read: no save can change it if there is none any more. */
  dropMissing(key: string, failure: ErrorInfo): void {
    if (isNotFound(failure) && this.model._getEntity(key)) {
      this.drop(key);
      this.model.checkUpdate();
    }
  }

  /** Of entities below a deleted one: its lines have left with it, but not its customer. Only the server can tell. */
  dropGone(keys: string[]): void {
    for (const key of new Set(keys)) {
      if (this.model.mChangedEntities[key]) {
        const error = (failure: ErrorInfo) => this.dropMissing(key, failure);
        this.model.read(`/${key}`, { isOptional: true, error });
      }
    }
  }

  reset(
    paths?: string[],
    abortsRequests?: boolean,
    deletesCreated?: boolean,
    forceUpdate = true,
  ): Promise<unknown> {
    const { model } = this;
    if (abortsRequests) {
      model._whenMetadataLoaded(() => {
        for (const groupId of Object.keys(model.mDeferredGroups)) {
          for (const path of paths ?? [undefined]) {
            model.abortInternalRequest(
              groupId,
              path ? { path: path.replace(/^\//, '') } : undefined,
            );
          }
        }
      });
    }

    const keys = paths ? this.resetPaths(paths) : Object.keys(model.mChangedEntities);
    for (const key of new Set(keys)) {
      const isCreated = !!model._getEntity(key)?.__metadata?.created;
      // an inactive entry is a place to type into, so it stays unless it is meant itself
      const isKept = !paths && model.mContexts[`/${key}`]?.isInactive();
      this.discard(key, !!deletesCreated && isCreated && !isKept);
    }
    model._parts.earlyChanges.reset(paths);
    model._parts.lateChanges.reset(paths);
    for (const binding of model.getBindings() as ChangingBinding[]) {
      binding._resetChanges?.(paths);
    }
    model.checkUpdate(forceUpdate);
    return model.oMetadata.loaded();
  }

  /**
   * Whether the names lead on to another entity, which isn't loaded then. One that was given to a new entity is made
   * with it, and belongs to its data until then.
   */
  private isElsewhere(key: string, names: string[]): boolean {
    const { oMetadata } = this.model;
    const type = oMetadata._getEntityTypeByPath(`/${key}`);
    const isGiven =
      !!this.model._getEntity(key)?.__metadata?.created &&
      isPlainObject(this.model._getObject(`/${key}/${names[0]}`));
    return (
      names.length > 1 && !isGiven && !!type && !!oMetadata._getNavigationProperty(type, names[0])
    );
  }

  /** The keys of entities of which nothing is to stay. */
  private resetPaths(paths: string[]): string[] {
    const { model } = this;
    return paths.flatMap((path) => {
      const target = model.getEntityByPath(model.resolve(path) ?? path);
      if (!target) {
        return [];
      }
      const { key, propertyPath } = target;
      if (propertyPath) {
        this.dropProperty(key, propertyPath.split('/'));
        if (model.mChangedEntities[key]) {
          return [];
        }
      }
      return [key, ...(model.mContexts[`/${key}`]?.getSubContextsAsKey(true) ?? [])];
    });
  }

  private write(key: string, names: string[], value: unknown): void {
    const { model } = this;
    const stored = model._getEntity(key);
    const { created, deepPath } = stored?.__metadata ?? {};
    let record: Entity = (model.mChangedEntities[key] ??= {
      __metadata: {
        ...stored?.__metadata,
        deepPath: deepPath ?? `/${key}`,
        ...(created && { created }),
      },
    });
    for (const name of names.slice(0, -1)) {
      record = isPlainObject(record[name]) ? record[name] : (record[name] = {});
    }
    record[names.at(-1)!] = value;
  }

  /** A record in which nothing is changed any more goes, with the request that was to send it. */
  private dropProperty(key: string, names: string[]): void {
    const change = this.model.mChangedEntities[key];
    const records = [change];
    for (const name of names.slice(0, -1)) {
      records.push(records.at(-1)?.[name]);
    }
    for (const [depth, name] of [...names.entries()].reverse()) {
      const record = records[depth];
      if (record && (depth === names.length - 1 || !Object.keys(record[name] ?? {}).length)) {
        delete record[name];
      }
    }
    if (change) {
      if (isEmptyChange(change)) {
        this.remove(key);
      }
      this.forgetRefusals(key, names);
    }
  }

  /** What the server had against a value ends with that; nobody would put it right. */
  private forgetRefusals(key: string, names: string[]): void {
    const { model } = this;
    const path = model.mChangedEntities[key] ? `/${key}/${names.join('/')}` : `/${key}`;
    const messages: Message[] = model.getMessagesByEntity(key);
    const isOver = (message: Message) =>
      message.getTechnical() &&
      message.getTargets().some((target) => target === path || target.startsWith(`${path}/`));
    Messaging.removeMessages(messages.filter(isOver));
  }

  private remove(key: string): void {
    const { model } = this;
    delete model.mChangedEntities[key];
    model.abortInternalRequest(model._resolveGroup(key).groupId, { requestKey: key });
  }

  /** The members of the view that are not what the server has, or about which that is still open. */
  private withoutConfirmed(
    view: Entity,
    stored: Entity,
    sent: Entity | undefined,
    path: string,
  ): Entity {
    const open: Entity = {};
    for (const [name, value] of Object.entries(view)) {
      const known = stored[name];
      const memberPath = `${path}/${name}`;
      if (name === '__metadata') {
        continue;
      }
      if (isPlainObject(value) && isPlainObject(known)) {
        const inner = this.withoutConfirmed(value, known, sent?.[name], memberPath);
        if (Object.keys(inner).length) {
          open[name] = inner;
        }
      } else if (
        !(deepEqual(value, known) || deepEqual(value, sent?.[name])) ||
        this.model.isLaundering(memberPath)
      ) {
        open[name] = value;
      }
    }
    return open;
  }

  /** Where the server has confirmed the property behind a link, the link is confirmed as well. */
  private moveLinks(key: string, view: Entity, open: Entity, stored: Entity): void {
    const { oMetadata } = this.model;
    const type = oMetadata._getEntityTypeByPath(`/${key}`);
    for (const name of Object.keys(view)) {
      const link = type && !(name in open) && oMetadata._getNavPropertyRefInfo(type, name)?.name;
      if (link && open[link]) {
        stored[link] = open[link];
        delete open[link];
      }
    }
  }
}
export default EntityChanges;

function isEmptyChange(change: Entity): boolean {
  return Object.keys(change).every((name) => name === '__metadata');
}
