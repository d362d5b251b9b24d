/**
 * The same entity can be reached on many ways: "/Orders(1)/Items(2)/Product" may be "/Products(7)". The
 * way on which a binding goes is its deep path; the one straight from the entity set is canonical.
 */
import Log from '../../../../../base/Log.ts';
import type { Context as BaseContext } from '../../../Context.ts';
import type { MaybeContext, ModelData } from '../../../Model.ts';
import type { Context } from '../Context.ts';
import type { ODataModel } from '../ODataModel.ts';

export interface CachedPath {
  canonicalPath: string;
}

export class EntityPaths {
  private readonly model: ODataModel;
  /** The cached paths that lead on from an entity, by its key: a mass deletion can't search the whole cache for each. */
  private readonly pathsBelow = new Map<string, Set<string>>();

  constructor(model: ODataModel) {
    this.model = model;
  }

  resolve(path = '', context?: MaybeContext, isCanonical = false): string | undefined {
    const { model } = this;
    const isAbsolute = path.startsWith('/') || (!context && model.isLegacySyntax());
    if (!isAbsolute && !context) {
      return undefined;
    }
    const absolute = isAbsolute ? path.replace(/^(?!\/)/, '/') : context!.getPath(path);
    const normalized = model._parts.keys.normalize(absolute);
    return isCanonical ? this.toCanonical(normalized) : normalized;
  }

  resolveDeep(path = '', context?: MaybeContext): string | undefined {
    if (path.startsWith('/') || !context) {
      return this.resolve(path, context);
    }
    const start = this.findWayTo(context);
    return this.model._parts.keys.normalize(path ? `${start}/${path}` : start);
  }

  /** With keys as they are spelt everywhere in the model. */
  normalize(path: string): string {
    return this.model._parts.keys.normalize(path);
  }

  findInCache(deepPath: string): string | undefined {
    return this.model.mPathCache[deepPath]?.canonicalPath;
  }

  isCanonicalNeeded(isCanonical?: boolean): boolean {
    return isCanonical ?? this.model.bCanonicalRequests;
  }

  /** The canonical path if it is wanted and known. */
  resolveForRequest(
    path: string,
    context?: MaybeContext,
    isCanonical?: boolean,
  ): string | undefined {
    return (isCanonical && this.resolve(path, context, true)) || this.resolve(path, context);
  }

  /** Of the entities from which the path leads on, as far as they are known. */
  getKeysOnTheWay(path: string): (string | undefined)[] {
    const owners = prefixesOf(path).slice(0, -1);
    return owners.map((owner) => this.resolve(owner, undefined, true)?.slice(1));
  }

  /** Points a context to another path, and has what depends on it follow. */
  moveContext(context: Context, path: string, deepPath?: string): void {
    const { model } = this;
    delete model.mContexts[context.getPath()];
    model.mContexts[path] = context;
    context.sPath = path;
    context.setDeepPath(deepPath ?? path);
    context.setUpdated(true);
    model.callAfterUpdate(() => context.setUpdated(false));

    for (const binding of model.getBindings().slice()) {
      // properties are read anew with the next update
      if (binding.getContext() === context && !binding.isA('kaw.ui.model.PropertyBinding')) {
        binding.setContext(context);
      }
    }
  }

  write(
    deepPath?: string,
    canonicalPath?: string,
    keep?: boolean,
    updatesShortened?: boolean,
  ): void {
    const { mPathCache } = this.model;
    if (!deepPath || !canonicalPath) {
      return;
    }
    const isSingle = deepPath.lastIndexOf('/') === 0;
    const target = isSingle && !keep ? deepPath : canonicalPath;
    (mPathCache[deepPath] ??= { canonicalPath: target }).canonicalPath = target;
    if (!isSingle) {
      this.noteBelow(deepPath);
    }

    if (updatesShortened) {
      for (const prefix of prefixesOf(deepPath).slice(1, -1)) {
        const known = mPathCache[prefix];
        const shortened = known && mPathCache[known.canonicalPath + deepPath.slice(prefix.length)];
        if (shortened) {
          shortened.canonicalPath = target;
        }
      }
    }
  }

  /** Of the entities that have been reached from there. */
  getKeysBelow(key: string): string[] {
    const paths = [...(this.pathsBelow.get(key) ?? [])];
    return paths.flatMap((path) => this.findInCache(path)?.slice(1) ?? []);
  }

  /** When an entity comes again after its deletion, it may lead elsewhere. */
  forgetBelow(key: string): void {
    for (const path of this.pathsBelow.get(key) ?? []) {
      delete this.model.mPathCache[path];
    }
    this.pathsBelow.delete(key);
  }

  /** The path that a read asks for. */
  getResourcePath(
    isCanonical: boolean,
    deepPath: string | undefined,
    path: string,
    context?: MaybeContext,
  ): string | undefined {
    if (!isCanonical || !deepPath) {
      return this.resolve(path, context);
    }
    const {
      pathBeforeLastNavigationProperty: before,
      lastNavigationProperty: navigation,
      addressable,
      pathAfterLastNavigationProperty: after,
    } = this.model.oMetadata._splitByLastNavigationProperty(deepPath);

    if (navigation.includes('(') && addressable) {
      const entityPath = this.toCanonical(before + navigation);
      if (entityPath) {
        return entityPath + after;
      }
    }
    return (this.toCanonical(before) || before) + navigation + after;
  }

  /** Relative paths need a context to start from. */
  refuse(path: string, onError?: (error: { message: string }) => void): void {
    const message = `The path "${path}" is relative, and there is no context for it`;
    Log.error(message, undefined, this.model._getLogComponent());
    onError?.({ message });
  }

  /** Nothing where two bindings reach the entity on different ways. */
  findDeepPath(canonicalPath: string): string | undefined {
    const { model } = this;
    const predicate = canonicalPath.slice(canonicalPath.indexOf('('));
    const found = new Set<string>();

    for (const binding of model.getBindings()) {
      const isList = binding.isA('kaw.ui.model.ListBinding');
      if (!binding.isResolved() || !(isList || binding.isA('kaw.ui.model.ContextBinding'))) {
        continue;
      }
      const path = (binding.getPath() ?? '') + (isList ? predicate : '');
      const deepPath = this.resolveDeep(path, binding.getContext());
      if (deepPath && model.mPathCache[deepPath]?.canonicalPath === canonicalPath) {
        found.add(deepPath);
      }
    }
    return found.size === 1 ? [...found][0] : undefined;
  }

  private noteBelow(path: string): void {
    const key = path.slice(1, path.indexOf('/', 1));
    const paths = this.pathsBelow.get(key);
    if (paths) {
      paths.add(path);
    } else {
      this.pathsBelow.set(key, new Set([path]));
    }
  }

  /** Nothing where it isn't known to which entity a navigation property leads. */
  private toCanonical(path: string): string | undefined {
    const { model } = this;
    const prefixes = prefixesOf(path);
    let canonical: string | undefined = prefixes[0];

    for (const [index, prefix] of prefixes.entries()) {
      const cached = model.mPathCache[prefix]?.canonicalPath;
      if (index === 0 || canonical === undefined) {
        canonical = cached ?? canonical;
        continue;
      }
      // what the entity itself says counts more: it may have come again on another way
      const segment = prefix.slice(prefix.lastIndexOf('/') + 1);
      const link = this.readLink(canonical, segment);
      const isKnown: boolean =
        link !== null && !model._parts.store.isDoubtfulLink(canonical, segment);
      canonical = link?.__ref
        ? `/${link.__ref}`
        : (isKnown && cached) || this.step(canonical, segment);
    }
    return canonical;
  }

  /** The deep path of a context, unless a link on it leads to another entity by now. */
  private findWayTo(context: BaseContext): string {
    const path = context.getPath();
    const deepPath = 'getDeepPath' in context ? (context as Context).getDeepPath() : path;
    const isCurrent =
      deepPath === path || context.isPreliminary() || this.toCanonical(deepPath) === path;
    return isCurrent ? deepPath : path;
  }

  private readLink(path: string, name: string): ModelData {
    const key = path.slice(1);
    return this.model.mChangedEntities[key]?.[name] ?? this.model._getEntity(key)?.[name];
  }

  /** From an entity or a member of one on to the next segment, where no link is known. */
  private step(path: string, segment: string): string | undefined {
    const { model } = this;
    const [name] = segment.split('(');
    const type = model.oMetadata._getEntityTypeByPath(path);
    const end = type && model.oMetadata._getEntityAssociationEnd(type, name);
    if (!end) {
      return `${path}/${segment}`;
    }
    if (segment !== name) {
      const target = model.oMetadata._getEntityTypeByName(end.type);
      const set = target && model.oMetadata._getEntitySetByType(target);
      return set ? `/${set.name}${segment.slice(name.length)}` : undefined;
    }
    return end.multiplicity === '*' ? `${path}/${segment}` : undefined;
  }
}
export default EntityPaths;

/** "/a", "/a/b", "/a/b/c" for "/a/b/c". */
function prefixesOf(path: string): string[] {
  const segments = path.split('/').slice(1);
  return segments.map((_segment, index) => `/${segments.slice(0, index + 1).join('/')}`);
}
