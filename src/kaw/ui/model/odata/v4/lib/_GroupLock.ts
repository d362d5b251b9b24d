/**
 * Travels with a request and names its group, its owner, and by its serial number the change set it
 * belongs to. A group is not submitted while one of its locks is locked, so that the request that the
 * lock was taken for joins the coming batch.
 */
import { SyncPromise } from '../../../../base/SyncPromise.ts';

/** A value as it was in view, and the state that its record had then. */
export interface SeenValue {
  value: unknown;
  /** That of an amount. */
  unit?: unknown;
  eTag: string;
}

export class _GroupLock {
  /** Reads with it answer from the caches alone: a request with it fails. */
  static readonly $cached: _GroupLock = Object.assign(
    new _GroupLock('$cached', 'kaw.ui.model.odata.v4.lib._GroupLock'),
    { unlock() {} },
  );

  readonly sGroupId: string;
  readonly oOwner: unknown;
  readonly bModifying: boolean;
  readonly iSerialNumber: number;
  readonly fnCancel: (() => void) | undefined;
  bLocked: boolean;
  bCanceled = false;
  /** Whether the group is sent without the request, which still counts as one to come. */
  private isLeftBehind = false;
  /** What the user has typed over, for the lock of a change. */
  typedOver?: SeenValue;
  /** For all who wait until the lock is unlocked. */
  oPromise: SyncPromise<void> | null = null;
  private _resolve: (() => void) | undefined;

  /** A lock without serial number comes after all change sets. */
  constructor(
    groupId: string,
    owner: unknown,
    isLocked?: boolean,
    isModifying?: boolean,
    serialNumber = Number.POSITIVE_INFINITY,
    cancel?: () => void,
  ) {
    if (!owner) {
      throw new Error('Missing owner');
    }
    if (isModifying && !isLocked) {
      throw new Error('A modifying group lock has to be locked');
    }
    this.sGroupId = groupId;
    this.oOwner = owner;
    this.bLocked = !!isLocked;
    this.bModifying = !!isModifying;
    this.iSerialNumber = serialNumber;
    this.fnCancel = cancel;
  }

  /** Releases the lock, and lets any request that still comes with it fail. */
  cancel(): void {
    if (!this.bCanceled) {
      this.bCanceled = true;
      this.fnCancel?.();
      this.unlock(true);
    }
  }

  /** The request has to wait for something that others in the group may be needed for. */
  letOthersGo(): void {
    this.isLeftBehind = true;
    this._resolve?.();
  }

  /** Harmless for a lock that is not locked. Those who give up after a failure pass true. */
  unlock(_isForced?: boolean): void {
    this.bLocked = false;
    this._resolve?.();
  }

  /** Settles when the lock is unlocked; nothing when there is nothing to wait for. */
  waitFor(groupId: string): SyncPromise<void> | undefined {
    if (!this.bLocked || this.isLeftBehind || groupId !== this.sGroupId) {
      return undefined;
    }
    this.oPromise ??= new SyncPromise((resolve) => {
      this._resolve = () => resolve();
    });
    return this.oPromise;
  }

  /** For further reads that have to be part of the same batch. */
  getUnlockedCopy(): _GroupLock {
    return new _GroupLock(this.sGroupId, this.oOwner, false, false, this.iSerialNumber);
  }

  getGroupId(): string {
    return this.sGroupId;
  }

  getOwner(): unknown {
    return this.oOwner;
  }

  getSerialNumber(): number {
    return this.iSerialNumber;
  }

  isCanceled(): boolean {
    return this.bCanceled;
  }

  isLocked(): boolean {
    return this.bLocked;
  }

  isModifying(): boolean {
    return this.bModifying;
  }

  toString(): string {
    const { sGroupId, oOwner, bLocked, bModifying } = this;
    const states = `${bLocked ? ', locked' : ''}${bModifying ? ', modifying' : ''}`;
    return `kaw.ui.model.odata.v4.lib._GroupLock(group=${sGroupId}, owner=${oOwner}${states})`;
  }
}
export default _GroupLock;
