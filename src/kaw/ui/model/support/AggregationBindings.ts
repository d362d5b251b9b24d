/** The binding support of managed objects: children that follow the entries of a list or tree. */
import assert from '../../../base/assert.ts';
import future from '../../../base/future.ts';
import deepEqual from '../../../base/util/deepEqual.ts';
import type { AggregationBindingInfo } from '../../base/bindingRecords.ts';
import type { BindingSupport } from '../../base/bindingSupport.ts';
import changeRound from '../../base/changeRound.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { AggregationInfo } from '../../base/metadata/AggregationInfo.ts';
import type { Context } from '../Context.ts';
import { type ContextList, ListBinding } from '../ListBinding.ts';
import type { Group } from '../Sorter.ts';
import { TreeBinding } from '../TreeBinding.ts';
import attachDataStateHandler from './attachDataStateHandler.ts';
import entryPlaces from './entryPlaces.ts';
import focusedChild, { type Place } from './focusedChild.ts';
import holdsInput from './holdsInput.ts';
import shownEntries from './shownEntries.ts';
import TypingWait from './TypingWait.ts';

const AggregationBindings: Pick<
  BindingSupport,
  | '_bindAggregation'
  | '_unbindAggregation'
  | '_detachAggregationBindingHandlers'
  | 'updateAggregation'
  | 'refreshAggregation'
> &
  ThisType<ManagedObject> = {
  _bindAggregation(name, info) {
    const aggregation = this._classMetadata.getAggregation(name)!;
    const binding = createBinding(this, name, info);

    info.binding = binding;
    const typing = new TypingWait(this, name, info, (reason, detailedReason) =>
      aggregation.update(this, reason, { detailedReason }),
    );
    info.modelChangeHandler = (event) => {
      const { reason, detailedReason } = event.getParameters();
      shownEntries.keepInView(this.getAggregation(name) ?? [], info);
      // what was typed is a change, too, and its user may be in the next field; where paths are places, rows may move
      const isPlain = reason === 'Change' && !detailedReason;
      if (!typing.isUnderWay() || !isPlain || (binding as ListBinding).getEntries?.()) {
        typing.follow(reason, detailedReason);
      }
    };
    info.modelRefreshHandler = (event) => {
      aggregation.refresh(this, event.getParameter('reason'));
    };
    if (info.suspended) {
      binding.suspend();
    }

    binding.attachChange(info.modelChangeHandler);
    binding.attachRefresh(info.modelRefreshHandler);
    binding.attachEvents(info.events);
    attachDataStateHandler(this, info, name);
    binding.initialize();
    this._observer?.bindingChange(this, name, 'ready', info, 'aggregation');
  },

  _unbindAggregation(info, name) {
    if (!this._bIsBeingDestroyed) {
      this._detachAggregationBindingHandlers(name);
    }
    info.binding?.destroy();
    info.binding = undefined;
  },

  _detachAggregationBindingHandlers(name) {
    const info = this.mBindingInfos[name];
    const binding = info?.binding;
    if (binding) {
      binding.detachChange(info.modelChangeHandler!);
      binding.detachRefresh(info.modelRefreshHandler!);
      binding.detachEvents(info.events);
      if (info.dataStateChangeHandler) {
        binding.detachAggregatedDataStateChange(info.dataStateChangeHandler);
      }
    }
  },

  updateAggregation(name) {
    const info = this.mBindingInfos[name];
    const binding = info?.binding;

    changeRound.run(() => {
      if (binding instanceof ListBinding) {
        new BoundChildren(this, name, info).followList(binding);
      } else if (binding instanceof TreeBinding) {
        new BoundChildren(this, name, info).followTree(binding);
      }
    });
  },

  /** Asks for the entries again; the children follow with the change that this leads to. */
  refreshAggregation(name) {
    const { binding, startIndex, length } = this.mBindingInfos[name] ?? {};
    if (binding instanceof ListBinding) {
      binding.getContexts(startIndex, length);
    } else if (binding instanceof TreeBinding) {
      binding.getRootContexts(startIndex, length);
    }
  },
};
export default AggregationBindings;

function createBinding(
  object: ManagedObject,
  name: string,
  info: AggregationBindingInfo,
): ListBinding | TreeBinding {
  const { path = '', sorter, filters, parameters } = info;
  const model = object.getModel(info.model)!;
  const context = object.getBindingContext(info.model);
  if (object.isTreeBinding(name)) {
    return model.bindTree(path, context, filters, parameters, sorter);
  }

  const binding: ListBinding = model.bindList(path, context, sorter, filters, parameters);
  if (object.bUseExtendedChangeDetection) {
    const config = object.oExtendedChangeDetectionConfig;
    assert(!config?.symbol, 'symbol function must not be set by controls');
    binding.enableExtendedChangeDetection(!info.template, info.key, config);
  }
  return binding;
}

/** An object with its accessors and hooks. */
// biome-ignore lint/suspicious/noExplicitAny: they are found by names that metadata tells
type Target = any;

/** Keeps the children of one aggregation in line with contexts. */
class BoundChildren {
  readonly _object: Target;
  readonly _name: string;
  readonly _info: AggregationBindingInfo;
  readonly _aggregation: AggregationInfo;
  /** The children that outlast the others, by their new places, until the one for each entry is due. */
  _kept = new Map<number, ManagedObject>();
  /** Some children wait for their entries, which are being read again. */
  _awaitsEntries = false;

  constructor(object: ManagedObject, name: string, info: AggregationBindingInfo) {
    this._object = object;
    this._name = name;
    this._info = info;
    this._aggregation = object._classMetadata.getAggregation(name)!;
  }

  followList(binding: ListBinding): void {
    const contexts = this._getContexts(binding);
    const isGrouped = binding.isGrouped() && !!this._object[this._groupHook];
    const place = focusedChild.find(
      this._object,
      this._name,
      contexts,
      (child) => !this._object.bUseExtendedChangeDetection && !!child._isTypedInto?.(),
    );

    let isComplete = false;
    try {
      if (isGrouped || this._info.isUneven) {
        this._destroyOthers(this._findKept(contexts, place), contexts);
        const addHeader = isGrouped ? this._headerStep(binding) : undefined;
        isComplete = this._followByPosition(this._object, contexts, addHeader);
      } else if (this._object.bUseExtendedChangeDetection) {
        isComplete = this._followByDifferences(contexts, entryPlaces.isFollowed(this._info));
      } else if (!this._info.template) {
        this._destroyOthers(new Map(place && [[place.index, place.child]]), contexts);
        isComplete = this._followByPosition(this._object, contexts);
      } else {
        if (this._awaitsEntries || this._holdsUserState()) {
          this._keepWithEntries(contexts);
        } else {
          this._makePlace(place, contexts);
        }
        isComplete = this._followByPosition(this._object, contexts);
      }
    } finally {
      entryPlaces.remember(this._info, binding);
      binding.bWasGrouped = isGrouped;
      this._info.isUneven = isGrouped || !isComplete;
    }
  }

  /**
   * While a part of the entries is on its way, children whose entry may be among them stay behind those that are
   * known. They have to keep their entries: for another child, the data of these can't be read by now.
   */
  _getContexts(binding: ListBinding): ContextList {
    const { _object: object, _info: info } = this;
    const contexts = binding.getContexts(info.startIndex, info.length);
    if (object.bUseExtendedChangeDetection) {
      return contexts;
    }
    if (!contexts.dataRequested || !info.template) {
      return focusedChild.keepTyped(object, this._name, contexts);
    }
    const children: ManagedObject[] = object[this._aggregation._sGetter]();
    const all = new Set<Context>(contexts);
    for (const child of children) {
      const shown = child.getBindingContext(info.model);
      if (shown && binding.isAwaited(shown)) {
        all.add(shown);
      }
    }
    this._awaitsEntries = all.size > contexts.length;
    for (const context of contexts.filter((each) => binding.isLast(each))) {
      all.delete(context);
      all.add(context);
    }
    return [...all];
  }

  followTree(binding: TreeBinding): void {
    if (!this._info.template) {
      this._destroyAll();
    }
    const follow = (target: ManagedObject, contexts: Context[]) => {
      this._followByPosition(target, contexts, undefined, (context, child) =>
        follow(child, binding.getNodeContexts(context)),
      );
    };
    follow(this._object, binding.getRootContexts());
  }

  /** Brings a child to the place of its entry: others come or go before it. */
  _makePlace(place: Place | undefined, contexts: Context[]): void {
    const { _object: object } = this;
    const { _sGetter, _sInsertMutator } = this._aggregation;
    const children: ManagedObject[] = place ? object[_sGetter]() : [];
    const from = place ? children.indexOf(place.child) : 0;
    const to = place?.index ?? from;
    if (from === to) {
      return;
    }

    this._info.isShifted = true;
    for (const child of children.slice(to, from)) {
      this._remove(child, object);
    }
    for (let index = from; index < to; index += 1) {
      object[_sInsertMutator](this._create(object, contexts[index], index), index);
    }
  }

  /** Brings every child to the place of its entry. One whose entry is gone ends with it. */
  _keepWithEntries(contexts: Context[]): void {
    const { _object: object } = this;
    const { _sGetter, _sInsertMutator, _sRemoveMutator } = this._aggregation;
    const children: ManagedObject[] = object[_sGetter]();
    const places = entryPlaces.findAll(this._info, children, contexts);
    if (places.every((place, index) => place === index)) {
      return;
    }

    this._info.isShifted = true;
    const owners = new Map(children.map((child, index) => [places[index], child]));
    const order = children.filter((_child, index) => places[index] >= 0);
    for (const [index, child] of children.entries()) {
      if (places[index] < 0) {
        this._remove(child, object);
      } else {
        child.setBindingContext(contexts[places[index]], this._info.model);
      }
    }
    // the order grows until each has its place; what comes after the last one is appended as always
    for (let index = 0; index < order.length; index += 1) {
      const owner = owners.get(index);
      if (owner && owner !== order[index]) {
        order.splice(order.indexOf(owner), 1);
        object[_sRemoveMutator](owner, true);
      }
      if (!owner || owner !== order[index]) {
        const child = owner ?? this._create(object, contexts[index], index);
        order.splice(index, 0, child);
        object[_sInsertMutator](child, index);
      }
    }
  }

  /** What a factory has made for one entry cannot move on to another, as copies of a template can. */
  _followAnew(contexts: Context[]): boolean {
    if (!this._info.template) {
      this._destroyAll();
    }
    return this._followByPosition(this._object, contexts);
  }

  /**
   * Children stay at their position and move on to its new context; only the rest comes or goes.
   * Answers whether there is a child for each context: one that can't be made is left out.
   */
  _followByPosition(
    target: Target,
    contexts: Context[],
    before?: (context: Context) => void,
    after?: (context: Context, child: ManagedObject) => void,
  ): boolean {
    const { _sGetter, _sMutator } = this._aggregation;
    const children: ManagedObject[] = target[_sGetter]() ?? [];
    for (const child of children.slice(contexts.length)) {
      this._remove(child, target);
    }

    let done = 0;
    contexts.forEach((context, index) => {
      changeRound.attempt(this._object, () => {
        before?.(context);
        let child = children[index];
        if (child) {
          child.setBindingContext(context, this._info.model);
        } else {
          child = this._create(target, context, index);
          target[_sMutator](child);
        }
        after?.(context, child);
        done += 1;
      });
    });
    return done === contexts.length;
  }

  _followByDifferences(contexts: ContextList, isSameBinding: boolean): boolean {
    const { _sGetter, _sInsertMutator } = this._aggregation;
    if (!contexts.diff && !isSameBinding) {
      // what is there was made for the entries of another model
      return this._followAnew(contexts);
    }
    if (!contexts.diff || !this._object[_sGetter]()?.length) {
      return this._followByPosition(this._object, contexts);
    }

    for (const { type, index } of contexts.diff) {
      if (type === 'insert') {
        this._object[_sInsertMutator](this._create(this._object, contexts[index], index), index);
      } else if (type === 'delete') {
        this._remove(this._object[_sGetter]()[index], this._object);
      } else {
        future.errorThrows(`Unknown diff type "${type}"`);
      }
    }
    this._object[_sGetter]().forEach((child: ManagedObject, index: number) => {
      child.setBindingContext(contexts[index], this._info.model);
    });
    return true;
  }

  /** Adds a header before the first entry of each group. */
  _headerStep(binding: ListBinding): (context: Context) => void {
    let lastGroup: Group | undefined;
    return (context) => {
      const group = binding.getGroup(context);
      if (group && (!lastGroup || !deepEqual(group.key, lastGroup.key))) {
        lastGroup = group;
        this._object[this._groupHook](group, this._info.groupHeaderFactory?.(group));
      }
    };
  }

  get _groupHook(): string {
    return `${this._aggregation._sMutator}Group`;
  }

  /** The id starts with that of the parent, which in a tree is another one on each level. */
  _create(parent: ManagedObject, context: Context, index: number): ManagedObject {
    const kept = this._kept.get(index);
    if (kept) {
      this._kept.delete(index);
      return kept;
    }
    const isPlaceTaken = this._object.bUseExtendedChangeDetection || this._info.isShifted;
    const id = isPlaceTaken
      ? this._object._classMetadata.uid('clone')
      : `${parent.getId()}-${index}`;
    const child = this._info.factory!(id, context);
    child.setBindingContext(context, this._info.model);
    return child;
  }

  /** The child's part of the document stays until its parent is rendered. */
  _remove(child: ManagedObject, target: Target): void {
    target[this._aggregation._sRemoveMutator](child);
    child.destroy('KeepDom');
  }

  _destroyAll(): void {
    this._object[this._aggregation._sDestructor]();
  }

  _holdsUserState(): boolean {
    const hasState = () => !!this._object._holdsUserState?.(this._name);
    return !!this._info.template && (holdsInput(this._info) || hasState());
  }

  /** By their new places. */
  _findKept(contexts: Context[], focused: Place | undefined): Map<number, ManagedObject> {
    if (!this._awaitsEntries && !this._holdsUserState()) {
      return new Map(focused && [[focused.index, focused.child]]);
    }
    const children: ManagedObject[] = this._object[this._aggregation._sGetter]();
    const places = entryPlaces.findAll(this._info, children, contexts);
    return new Map(
      children.flatMap((child, index) => (places[index] < 0 ? [] : [[places[index], child]])),
    );
  }

  _destroyOthers(kept: Map<number, ManagedObject>, contexts: Context[]): void {
    for (const [index, child] of kept) {
      this._info.isShifted = true;
      child.setBindingContext(contexts[index], this._info.model);
      this._object[this._aggregation._sRemoveMutator](child, true);
    }
    this._kept = kept;
    this._destroyAll();
  }
}
