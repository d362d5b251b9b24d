import deepEqual from '../../../base/util/deepEqual.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { ManagedObject } from '../../base/ManagedObject.ts';
import { Element } from '../../core/Element.ts';
import idOf from '../../model/idOf.ts';
import type { Host } from '../Host.ts';
import type { DataSection } from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';
import { BoundSection } from './BoundSection.ts';
import cardLog from './cardLog.ts';
import mapLeaves from './mapLeaves.ts';
import toDataError from './toDataError.ts';

/**
 * So many loads may follow from one another. Sections that read each other would go on without end where
 * a server never answers the same.
 */
const MAX_FOLLOWING = 100;

interface AskedRecords {
  asked: unknown;
  names: Map<unknown, unknown>;
  /** Of the latest. */
  name: unknown;
}

/** The number, among those that follow from one another, of the load whose data is being delivered. */
let delivering = 0;

/**
 * Gets the data of one data section, and gets it again when a value changes that the section is bound
 * to. This class delivers the section's own `json`; the other sources have subclasses.
 */
export class DataProvider extends ManagedObject {
  static {
    declareClass(this, 'kaw.ui.integration.util.DataProvider', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: {
          configuration: { type: 'object' },
          /** The `dataType` of a request counts. */
          allowCustomDataType: { type: 'boolean', defaultValue: false },
        },
        associations: {
          card: { type: 'kaw.ui.integration.widgets.Card' },
          host: { type: 'kaw.ui.integration.Host' },
        },
        events: {
          dataRequested: {},
          dataChanged: { parameters: { data: 'any' } },
          error: {
            parameters: {
              message: 'string',
              response: 'object',
              responseText: 'string',
              settings: 'object',
            },
          },
        },
      },
    });
  }

  declare _card: Card | undefined;
  declare _section: BoundSection | undefined;
  /** Each answers a promise while something that the section reads is still on its way. */
  declare _dependencies: (() => Promise<unknown> | undefined)[];
  /** Whether the named data, which the section reads, is loaded only after this: the two read each other. */
  declare goesBefore: (name: string | undefined) => boolean;
  /** Those that bring the data which the section reads. */
  declare findSources: () => DataProvider[];
  /** The latest load, by their numbers, until it has ended. */
  declare _loading: Promise<void> | undefined;
  /**
   * Loads are numbered as they start, and once more as they read the section, so that a slow one can't undo one that
   * has read later values: who started first may wait longest for what the section reads.
   */
  declare _lastStarted: number;
  declare _lastDelivered: number;
  /** The first load that has read the present values of the section. */
  declare _firstWithValues: number;
  /** The values of the section for which the latest data has been delivered. */
  declare deliveredFor: readonly unknown[] | undefined;
  /** Whether the data that is being delivered answers the same request as the data before. */
  declare isRepeated: boolean;
  /** What has led to the record that the data in view is about; at first, to that under way. */
  declare origin: string | undefined;
  /** The same for the latest answer: by then, the user may have picked another record. */
  declare answeredOrigin: string | undefined;
  /** Whether its data has had an id so far; unknown before any has come. */
  declare hasIds: boolean | undefined;
  /** What the card's form has asked for with the data in view. */
  declare asked: unknown;
  /** For each origin, what the form has asked for last, and by which names it knows the ids that have come for that. */
  declare _records: Map<string | undefined, AskedRecords>;
  /** From the change of a value in the section until its load has ended. */
  declare _update: Promise<void> | undefined;
  declare _isUpdateDue: boolean | undefined;
  /** Of those that wait for the latest load. */
  declare _onLatestEnded: (() => void)[];
  /** The latest load has been ignored for a due one, which is needed even if the values are the same again. */
  declare _isMissing: boolean | undefined;
  declare _hasFailed: boolean | undefined;
  /** The ids of the records that have been saved, the latest last. */
  declare _saved: unknown[];
  /** How many loads have led to the latest one. */
  declare _followed: number;

  constructor(...args: Arguments<DataProvider>) {
    super(...args);
  }

  override init(): void {
    this._dependencies = [];
    this._onLatestEnded = [];
    this.goesBefore = () => false;
    this.findSources = () => [];
    this._records = new Map();
    this._lastStarted = 0;
    this._lastDelivered = 0;
    this._firstWithValues = 0;
    this._followed = 0;
    this._saved = [];
    this.isRepeated = false;
  }

  override exit(): void {
    this._section?.destroy();
    this._dependencies = [];
  }

  /** Loads the data, and tells the outcome by `dataChanged` or `error`. Never fails. */
  triggerDataUpdate(): Promise<void> {
    this.fireDataRequested();

    const onRead = () => {
      this._loading = loading;
    };
    const loading = this._load(++this._lastStarted, onRead).finally(() => {
      if (this._loading === loading) {
        this._loading = undefined;
        this._update = this._isUpdateDue ? this._update : undefined;
        for (const resolve of this._onLatestEnded.splice(0)) {
          resolve();
        }
      }
      if (this._update === loading) {
        this._update = undefined;
      }
    });
    this._loading = loading;
    if (this.isOutdated()) {
      this._update ??= loading;
    }
    return loading;
  }

  async getData(): Promise<unknown> {
    return this.getResolvedConfiguration().json;
  }

  /** For the parts of the card. Fails for what is no data to them. */
  _getShownData(): Promise<unknown> {
    return this.getData();
  }

  /** Where the data comes from, for people. */
  getDetails(): string {
    return 'Static JSON data provided in the manifest.';
  }

  /** A copy of the section, with the values that its bindings have now. */
  getResolvedConfiguration(): DataSection {
    return (
      this._section?.resolve() ??
      (mapLeaves(this.getConfiguration() ?? {}, (leaf) => leaf) as DataSection)
    );
  }

  setCard(card: Card | string | null | undefined): this {
    this._card = typeof card === 'string' ? undefined : (card ?? undefined);
    return this.setAssociation('card', card ?? null);
  }

  /** A card that has ended is found no more by its id, but counts as long as its form is on its way. */
  getCardInstance(): Card | undefined {
    const isSending = this._card?.isDestroyed() && !this._card._outbox.isEmpty;
    return isSending ? this._card : Element.getElementById(this.getCard());
  }

  getHostInstance(): Host | undefined {
    return Element.getElementById(this.getHost());
  }

  /** Binds the section to the card's models, and answers the names of those that it reads. */
  bindConfiguration(card: Card): Set<string | undefined> {
    this._section = new BoundSection(this.getConfiguration(), card, () => this._scheduleUpdate());
    return this._section.modelNames;
  }

  addDependency(getPending: () => Promise<unknown> | undefined): void {
    this._dependencies.push(getPending);
  }

  /**
   * For who reads the data: fulfilled when no load is due or in progress. One that was ignored for a later one
   * has brought nothing to read, so that is waited for as well.
   */
  async whenLoaded(): Promise<void> {
    let pending = this._update ?? this._loading;
    while (pending) {
      await this.whenOvertaken(pending);
      pending = this.isAwaited() ? (this._update ?? this._loading) : undefined;
    }
  }

  /** The same for one load, which may hang: it is over once a later one has ended. */
  async whenOvertaken(load: Promise<void>): Promise<void> {
    const later = new Promise<void>((resolve) => this._onLatestEnded.push(resolve));
    await Promise.race([load, later]);
  }

  /** Whether no data has come for the present values of the section. */
  isAwaited(): boolean {
    return !this.deliveredFor || this.isOutdated();
  }

  /** Whether the latest data was asked for with other values than those that the section has now. */
  isOutdated(): boolean {
    return !!this.deliveredFor && !!this._section?.hasChanged(this.deliveredFor);
  }

  /** Whether it is asked for by what the user fills into the card's form, as the rooms of a hall are. */
  readsForm(): boolean {
    return !!this._section?.modelNames.has('form');
  }

  /** Whether a field of the form, or the one with that id, leads to it, be it by other data. */
  followsForm(id?: string): boolean {
    const isAsked = id === undefined ? this.readsForm() : this._section?.readsField(id);
    return !!isAsked || this.findSources().some((provider) => provider.followsForm(id));
  }

  /** What the card's form has asked for with the data that comes now, and with that which this is asked for by. */
  readAsked(): unknown[] {
    return [this._section?.getTyped(), ...this.findSources().map(({ asked }) => asked)];
  }

  /**
   * What leads to the record that the section asks for now: what is picked for that, and for the data that it is asked
   * for by. That data itself doesn't count, nor does the card's form.
   */
  readOrigin(): string {
    const { json: _, ...source } = this.getConfiguration() ?? {};
    const origins = this.findSources().map((provider) => provider.readOrigin());
    return JSON.stringify([source, this._section?.getPicked(), ...origins]);
  }

  /**
   * The name of the record in view, which has that id, for the form that asks for it. What is picked there brings other
   * ids, and leaves it the same record. It is another one when the same question has another answer.
   */
  nameRecord(id: unknown): unknown {
    const { origin, asked, _records: records } = this;
    const last = records.get(origin);
    if (id === undefined) {
      return last ? last.name : origin;
    }
    const isAsked = !!last && deepEqual(last.asked, asked);
    const names = isAsked ? last.names : new Map([[id, last ? last.name : id]]);
    const name = names.has(id) ? names.get(id) : id;
    records.set(origin, { asked, names: names.set(id, name), name });
    return name;
  }

  /** It goes on with the data that another has brought. */
  follow(former: DataProvider | undefined): void {
    this.origin = former?.origin;
    this.asked = former?.asked;
    this.hasIds = former?.hasIds;
    this._records = former?._records ?? this._records;
  }

  /** Whether another record has been picked than that of the data in view. */
  isLeavingRecord(): boolean {
    return this.origin !== this.readOrigin();
  }

  /** Whether a changed filter is to bring another record, be it by other data that is yet to come. */
  isFollowingFilter(): boolean {
    const isLed = () => this.findSources().some((source) => source.isFollowingFilter());
    return this.isLeavingRecord() && (!!this._update || isLed());
  }

  /** Another try, if the data for the present values has failed to come. */
  retry(): void {
    if (this._hasFailed) {
      this._isMissing = true;
      this._scheduleUpdate();
    }
  }

  /**
   * A form of the records with these ids has been saved. Where a load is in progress, its answer is ignored for that to
   * another. One for changed values mostly brings the next record, so it goes on, and asks again only if it brings the
   * saved one. What code has asked for is bound to nothing: it may be an order, and would be sent twice.
   */
  repeatLoad(ids: unknown[]): void {
    if (!this._section) {
      return;
    }
    this._saved.push(...ids);
    if (this._loading && !this.isOutdated()) {
      this._lastDelivered = this._lastStarted;
      this.triggerDataUpdate();
    }
  }

  _waitDependencies(): Promise<unknown> {
    return Promise.allSettled(this._dependencies.map((getPending) => getPending()));
  }

  /** Whether the load that reads the section now asks for something else than the one before. */
  _asksAnew(): boolean {
    return !!this._section?.hasChanged();
  }

  async _load(started: number, onRead: () => void): Promise<void> {
    let number = started;
    let data: unknown;
    let valuesRead: readonly unknown[] = [];
    let origin: string | undefined;
    const isWanted = () => number > this._lastDelivered && !this._isSuperseded(number, valuesRead);
    try {
      // what the section reads may be brought by a part that is made after this one, in the same turn
      await Promise.resolve();
      await this._waitDependencies();
      if (this.isDestroyed()) {
        return;
      }
      this._isMissing = false;
      this._hasFailed = false;
      number = ++this._lastStarted;
      onRead();
      if (this._asksAnew()) {
        this._firstWithValues = number;
        this._section?.markAsRead();
      }
      valuesRead = this._section?.valuesRead ?? valuesRead;
      origin = this.readOrigin();
      this.origin ??= origin;
      // with a gap in it, the request could bring what the card must not show, such as rows of all regions
      const cause = this._section?.findFailure(this.goesBefore);
      if (cause) {
        throw [cause.message, cause.response, cause.responseText, cause.settings];
      }
      let savedBefore: number;
      do {
        savedBefore = this._saved.length;
        data = await this._getShownData();
      } while (isWanted() && holdsRecord(data, this._saved.slice(savedBefore)));
    } catch (failure) {
      if (isWanted()) {
        // an earlier load may still mend the failure, but only one that has asked for the same
        this._lastDelivered = Math.max(this._lastDelivered, this._firstWithValues - 1);
        this._hasFailed = true;
        this.answeredOrigin = origin;
        this.fireError(toDataError(failure));
      }
      return;
    }

    if (isWanted()) {
      this._lastDelivered = number;
      this.isRepeated = deepEqual(valuesRead, this.deliveredFor, 100);
      this.deliveredFor = valuesRead;
      this.answeredOrigin = origin;
      this._deliver(data);
    }
  }

  /**
   * Whether a load with other values is to follow, or has started. Who has picked one record and then another
   * is not to be shown the first, nor to have it change under what is being typed.
   */
  _isSuperseded(number: number, valuesRead: readonly unknown[]): boolean {
    const isFollowed = this._isUpdateDue || number < this._firstWithValues;
    const isSuperseded = isFollowed && !!this._section?.hasChanged(valuesRead);
    this._isMissing ||= isSuperseded && !!this._isUpdateDue;
    return isSuperseded;
  }

  /** Data that a part can't show is that part's error, and must not leave it loading. */
  _deliver(data: unknown): void {
    const outer = delivering;
    delivering = this._followed;
    try {
      this.fireDataChanged({ data });
    } catch (failure) {
      this.fireError(toDataError(failure));
    } finally {
      delivering = outer;
    }
  }

  /** All changes of one turn give one load. The first load reads the values when it starts. */
  _scheduleUpdate(): void {
    if (this._lastStarted === 0 || this._isUpdateDue) {
      return;
    }
    if (delivering >= MAX_FOLLOWING) {
      cardLog.error('Data sections that read each other are not loaded any more.');
      return;
    }
    this._followed = delivering + 1;
    this._isUpdateDue = true;
    const update = this._updateSoon().finally(() => {
      if (this._update === update) {
        this._update = undefined;
      }
    });
    this._update = update;
  }

  async _updateSoon(): Promise<void> {
    await new Promise((resolve) => setTimeout(resolve));
    await this._waitDependencies();
    this._isUpdateDue = false;
    const hasChanged = !this.isDestroyed() && (this._isMissing || this._section?.hasChanged());
    await (hasChanged ? this.triggerDataUpdate() : this._loading);
  }
}

export default DataProvider;

/** One with any of the ids. It can stand in a list, and that within what some services put around their answers. */
function holdsRecord(data: unknown, ids: unknown[], depth = 4): boolean {
  const isSearched = ids.length > 0 && depth > 0 && typeof data === 'object';
  const parts = isSearched ? Object.values(data ?? {}) : [];
  return ids.includes(idOf(data)) || parts.some((part) => holdsRecord(part, ids, depth - 1));
}
