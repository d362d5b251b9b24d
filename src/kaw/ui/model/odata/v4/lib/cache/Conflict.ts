/**
 * Whether a change may replace what others have written meanwhile. Where they have changed the same property and the
 * user has not been told, it is sent with the state that the user has seen, so that the server refuses it. Where the
 * record has another state only since the user has changed something else of it, the change is sent again unseen. Once
 * the user has been told of a conflict and the record has been read, the next attempt replaces what others wrote.
 */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { SeenValue } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import type { RequestError } from '../helper/errors.ts';
import type { Patch } from './Patch.ts';
import type { Entity } from './types.ts';
import unitOfAmount from './unitOfAmount.ts';

export class Conflict {
  private readonly patch: Patch;
  private seenETag?: string;
  private sentETag?: string;
  /** The state with which the record was refused last, if the user has been told of that. */
  private refusedETag?: string;
  /** What the user takes the amount for, such as euros. */
  private seenUnit: unknown;

  constructor(patch: Patch, entity: Entity) {
    this.patch = patch;
    this.seenETag = entity['@odata.etag'];
    this.seenUnit = unitOfAmount.find(entity, patch.update);
  }

  /** Others may have changed the same while the user was typing. */
  goBackTo({ value, unit, eTag }: SeenValue): void {
    const isOther = !_Helper.deepEqual(this.patch.old.value, value);
    if (!this.seenETag || (!isOther && unit === this.seenUnit)) {
      return;
    }
    if (isOther) {
      this.patch.goBackTo(value);
    }
    this.seenUnit = unit;
    this.seenETag = eTag;
  }

  /** The state of the record that the change is sent with, given the latest one that is known. */
  chooseState(latest: Entity | string): Entity | string {
    const latestETag = typeof latest === 'object' ? latest['@odata.etag'] : latest;
    for (const { conflict } of this.patch.family()) {
      conflict.acceptOwnDoing(latestETag);
    }
    this.sentETag = this.overtakenState() ?? latestETag;
    // what was typed before the former value had come may look overtaken, and goes with the other changes all the same
    return this.sentETag === latestETag ? latest : this.sentETag!;
  }

  /** Whether others have changed the same, and the user does not know it yet. */
  isOvertaken(): boolean {
    const { old, update } = this.patch;
    const served = this.patch.servedValue();
    const known = [old.value, update.value];
    return (
      this.hasOtherUnit() ||
      (!!served && !known.some((value) => _Helper.deepEqual(value, served.value)))
    );
  }

  /** What the server has now comes from the user's own doing, or else the user has been told of it. */
  accept(): void {
    this.patch.old = this.patch.servedValue() ?? this.patch.old;
    this.seenUnit = this.findUnit();
  }

  /** Whether the server has refused the change only since the user has changed something else of the record. */
  isOwnDoing(error: RequestError): boolean {
    if (error.status !== 412 || error.changeSet) {
      return false;
    }
    const { oRequestor: requestor } = this.patch.cache;
    const path = this.patch.resourcePath();
    // the refusal can be here before the answer to the change of a part
    error.isOwnConflict ??=
      !this.overtakenState() &&
      (requestor.ownChanges.hasNewsBeside(path) ||
        requestor.isSavingPartsOf(path, this.patch.groupLock.getGroupId()));
    return error.isOwnConflict;
  }

  /**
   * The user is told of the refusal while the record is read. Of a change set the server tells but one such record, so
   * that any other has to be refused by itself. A record can have a new state each time, as where the service has kept its
   * change. So it counts only once as the refused one, unless others have changed the same again, or the next save has
   * gone out before it was read.
   */
  acceptAfter(error: RequestError, reading: unknown): void {
    if (error.status !== 412) {
      return;
    }
    const { patch, sentETag } = this;
    const { changeSet = {} } = error;
    const url = patch.update.editUrl + patch.cache.getCustomQuery();
    const upToDate = SyncPromise.resolve(reading).then(() => patch.followOutOfList());
    upToDate.then(() => {
      const hasNewState = patch.entity()['@odata.etag'] !== sentETag;
      const toldOf = patch.family().flatMap(({ conflict }) => conflict.refusedETag ?? []);
      const isFirst = !toldOf.length || toldOf.includes(sentETag!);
      const isRefused = hasNewState && (isFirst || !!this.overtakenState());
      if (isRefused && (changeSet.refusedUrl ??= url) !== url) {
        return;
      }
      this.refusedETag = hasNewState ? sentETag : undefined;
      for (const { conflict } of patch.family()) {
        conflict.accept();
      }
    });
  }

  /** The server may have written the last change in its own way, in capitals or rounded. */
  private acceptOwnDoing(latestETag: string | undefined): void {
    const { patch, seenETag } = this;
    const { ownChanges } = patch.cache.oRequestor;
    const isOwn = () => ownChanges.leadsTo(patch.update.editUrl, seenETag!, latestETag!);
    if (seenETag && latestETag && this.isOvertaken() && isOwn()) {
      this.accept();
    }
  }

  /** The state that the server refuses. */
  private overtakenState(): string | undefined {
    return this.patch.family().find(({ conflict }) => conflict.isOvertaken())?.conflict.seenETag;
  }

  /** Whether others have changed what the amount means. Where the user has done so, too, that change tells of it. */
  private hasOtherUnit(): boolean {
    if (this.seenUnit === undefined || this.findUnit() === this.seenUnit) {
      return false;
    }
    const { cache, update: amount } = this.patch;
    const path = unitOfAmount.getPath(amount);
    return !cache.patches.some(
      ({ update }) => update.entityPath === amount.entityPath && update.propertyPath === path,
    );
  }

  private findUnit(): unknown {
    return unitOfAmount.find(this.patch.entity(), this.patch.update);
  }
}
export default Conflict;
