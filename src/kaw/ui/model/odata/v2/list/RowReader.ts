/** Reads the rows of a list binding, as many pages as the server makes of them. */

import Log from '../../../../../base/Log.ts';
import { Uri } from '../../../../../base/util/Uri.ts';
import { Filter } from '../../../Filter.ts';
import type { ModelData } from '../../../Model.ts';
import CountMode from '../../CountMode.ts';
import ODataUtils from '../../ODataUtils.ts';
import type { Context } from '../Context.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import type { ODataModel } from '../ODataModel.ts';
import isOutage from '../requests/isOutage.ts';
import { LatestRead } from '../requests/LatestRead.ts';
import type { ErrorInfo } from '../requests/types.ts';
import { MovedRows, type MoveSign } from './MovedRows.ts';
import { PageTrail } from './PageTrail.ts';
import type { RowCount } from './RowCount.ts';
import type { SkipAndTop } from './RowWindow.ts';

interface Answer {
  results?: ModelData[];
  __count?: string | number;
  /** The server has more, but sends no more at a time. */
  __next?: string;
}

/** What is to be read: a range of the rows, or all of them. */
interface Wish {
  range: SkipAndTop | undefined;
  /** The range with all else that whoever wants it looks at. */
  view: SkipAndTop | undefined;
  /** Its answer has all saved entities in their places. */
  isRefresh: boolean;
  /** Why rows that were known are read again with it. */
  signs?: MoveSign[];
}

/** What has come of a wish whose answer the server has cut into pages. */
interface Progress {
  keys: string[];
  /** It may have come with the first page only. */
  count?: Answer['__count'];
  /** Behind a page without rows, the read goes on at the addresses that the server gives. These are all up to now. */
  addresses: string[];
}

const NOTHING: Progress = { keys: [], addresses: [] };

export class RowReader {
  private readonly binding: ODataListBinding;
  private readonly trail = new PageTrail();
  private readonly count: RowCount;
  private readonly latest: LatestRead;
  private readonly moved: MovedRows;
  /** Stands for a read that goes on when a deletion is over. */
  private waiting: object | undefined;

  constructor(binding: ODataListBinding, count: RowCount) {
    this.binding = binding;
    this.count = count;
    this.latest = new LatestRead(binding.oModel);
    this.moved = new MovedRows(binding);
  }

  /** Reads a range, or the whole collection. */
  load(skip?: number, top?: number): void {
    this.binding.fireDataRequested();
    const range = top === undefined ? undefined : { skip: skip ?? 0, top };
    this.request({
      range,
      view: range && this.moved.withView(range),
      isRefresh: this.binding.bRemovePersistedCreatedAfterRefresh,
    });
  }

  forgetPages(): void {
    this.trail.forget();
    this.moved.forget();
  }

  abort(): void {
    this.waiting = undefined;
    this.latest.abort();
  }

  /** Leaves out of the server's rows those that the binding shows as created here. */
  addFilterOption(urlParameters: string[], includesFilter: boolean): void {
    const { sFilterParams } = this.binding;
    const exclusion = this.binding._getCreatedPersistedExcludeFilter();

    if (sFilterParams && includesFilter) {
      const expression = sFilterParams.slice('$filter='.length);
      urlParameters.push(
        exclusion ? `$filter=(${expression})%20and%20${exclusion}` : sFilterParams,
      );
    } else if (exclusion) {
      urlParameters.push(`$filter=${exclusion}`);
    }
  }

  getExclusion(): string | undefined {
    const { binding } = this;
    const filters = binding._getCreatedPersistedContexts().map((context) => {
      const path = context.getPath();
      return binding._getFilterForPredicate(path.slice(path.indexOf('(')));
    });
    if (!filters.length) {
      return undefined;
    }
    const filter = filters.length === 1 ? filters[0] : new Filter(filters, false);
    const { oMetadata } = binding.oModel;
    return `not(${ODataUtils._createFilterParams(filter, oMetadata, binding.oEntityType)})`;
  }

  /** The filter for one entity, by its key with the brackets around it. */
  toFilter(predicate: string): Filter {
    const { binding } = this;
    const filters = split(predicate.slice(1, -1), ',').map((part) => {
      const [first, ...rest] = split(part, '=');
      const [name, value] = rest.length
        ? [first, rest.join('=')]
        : [binding.oModel.oMetadata.getKeyPropertyNamesByPath(binding.sDeepPath ?? '')![0], first];
      return new Filter(name, 'EQ', ODataUtils.parseValue(decodeURIComponent(value)));
    });
    return filters.length === 1 ? filters[0] : new Filter(filters, true);
  }

  /** Goes on where the server has cut what was asked for. */
  private request(wish: Wish, progress = NOTHING): void {
    const { keys: earlier, addresses } = progress;
    const { binding } = this;
    const model = binding.oModel;
    const excluded = binding._getCreatedPersistedContexts();
    const urlParameters = addresses.length
      ? this.readOptions(addresses.at(-1)!)
      : this.writeOptions(wish.range, earlier.length);

    binding.bPendingRequest = true;
    this.latest.start(binding.sPath, {
      context: binding.oContext,
      groupId: binding.sRefreshGroupId ?? binding.sGroupId,
      urlParameters,
      canonicalRequest: binding.bCanonicalRequest,
      ...(binding.bTransitionMessagesOnly && { headers: { 'kaw-messages': 'transientOnly' } }),
      success: (data: Answer | undefined) => {
        // some services answer -1 where they have not counted
        const isCounted = Number.parseInt(String(data?.__count), 10) >= 0;
        const answer = { ...data, __count: isCounted ? data!.__count : progress.count };
        binding.bPendingRequest = false;
        const known = new Set(earlier);
        const sent = toKeys(model, data);
        // an entity may have been deleted since the server has written the answer
        const gone = sent.filter((key) => !model._getEntity(key));
        const next = sent.filter((key) => !known.has(key) && !gone.includes(key));
        const isFull =
          earlier.length + sent.length >= (wish.range?.top ?? Number.POSITIVE_INFINITY);
        const lacksRows = gone.length > 0 && (isFull || !!answer.__next);
        binding._leaveExpandedList();
        // beside earlier ones that the answer leaves out, a new row would leave its place: it is left out, too
        if (!wish.range || !excluded.length) {
          binding._joinCreated(next);
        }
        const isOutdated =
          this.followMoves(wish, earlier, lacksRows) ||
          this.followCreations(wish, excluded) ||
          this.followOthers(wish, [...earlier, ...next], answer);
        if (!isOutdated) {
          this.takePage(wish, progress, next, answer);
        }
      },
      error: (error: ErrorInfo) => {
        binding.bPendingRequest = false;
        if (!error.aborted) {
          this.takeFailure(isOutage(error));
          this.finish(binding.bFaultTolerant ? {} : { error });
        } else if (!binding.bSkipDataEvents) {
          binding.fireDataReceived();
        }
      },
    });
  }

  /**
   * When rows before them or among them have been deleted meanwhile, some may have moved up and been left out; when one
   * is being created, some may have moved down and come twice. Answers whether all is read again for that.
   */
  private followMoves(wish: Wish, earlier: string[], lacksRows: boolean): boolean {
    const { binding } = this;
    const { range } = wish;
    const model = binding.oModel;
    const isMoved = lacksRows || earlier.some((key) => !model._getEntity(key));
    const moved = range ? binding._dropDeletedRows(range.skip) : 0;
    if (isMoved || moved) {
      this.forgetPages();
      this.request({ ...wish, range: range && { ...range, skip: range.skip - moved } });
      return true;
    }

    const before = [...earlier, ...(range ? binding.aKeys.slice(0, range.skip) : [])];
    const created = binding._getCreatedContexts().map((context) => context.getPath().slice(1));
    const change =
      model._parts.inFlight.whenDeleted(before) ??
      (before.length ? model._parts.inFlight.whenLanded(created) : undefined);
    if (change) {
      // nobody knows yet whether the server has done it
      const waiting = {};
      this.waiting = waiting;
      binding.bPendingRequest = true;
      change.then(() => {
        if (this.waiting === waiting) {
          this.request(wish);
        }
      });
    }
    return !!change;
  }

  /** Entities that were saved meanwhile may stand twice. Answers whether all is read again for that. */
  private followCreations(wish: Wish, excluded: Context[]): boolean {
    const isOutdated = (wish.isRefresh || !!wish.range) && this.count.isOutdated(excluded);
    if (isOutdated) {
      if (wish.isRefresh) {
        // they are to be among the server's rows, and counted with them
        this.binding._formerRows.releaseSaved();
        this.count.request();
      }
      this.request(wish);
    }
    return isOutdated;
  }

  /** Other users may have added or deleted rows. Answers whether all that is in view is read again for that. */
  private followOthers(wish: Wish, keys: string[], { __count, __next }: Answer): boolean {
    const { range } = wish;
    if (!range || wish.signs || (__next && !keys.length)) {
      return false;
    }
    const count = __count === undefined ? undefined : Number(__count);
    const signs = this.moved.findSigns(range, keys, count);
    if (signs.length) {
      this.trail.forget();
      this.count.request();
      this.request({ ...wish, range: wish.view, signs });
    }
    return signs.length > 0;
  }

  private takePage(
    wish: Wish,
    { keys: earlier, addresses }: Progress,
    next: string[],
    data: Answer,
  ): void {
    const { range } = wish;
    const { __next: address, __count: count } = data;
    const keys = [...earlier, ...next];
    const start = (range?.skip ?? 0) + earlier.length;
    const isByAddress = addresses.length > 0 || !next.length;
    const isEndless =
      !!address &&
      (isByAddress
        ? this.trail.isEndlessWay(address, start, addresses, keys.length)
        : this.trail.isEndless(address, start, !range));
    const isFull = !!range && keys.length >= range.top;
    if (address && !isFull && !isEndless) {
      this.request(wish, { keys, count, addresses: isByAddress ? [...addresses, address] : [] });
      return;
    }
    if (wish.signs) {
      this.leaveOldRows(wish.signs);
    }
    if (range) {
      if (!data.__next) {
        this.moved.noteEnd(range, keys);
      }
      this.takeRange(keys, range, data);
    } else {
      this.takeAll(keys);
    }
    if (isEndless) {
      this.endList();
    }
    this.binding._compareExpandedList(this.binding.aAllKeys ?? this.binding.aKeys);
    this.binding._formerRows.forget();
    this.finish({ data });
    if (this.binding._mayFailurePass) {
      this.binding._mayFailurePass = false;
      this.binding.oModel._parts.updates.readAfterOutage();
    }
  }

  /** Of an address that the server has given. The model adds its own again. */
  private readOptions(address: string): string[] {
    const { aUrlParams } = this.binding.oModel;
    const options = new Uri(address.replaceAll(' ', '%20'))._parameters();
    return options.filter((option) => !aUrlParams.includes(option));
  }

  private writeOptions(range: SkipAndTop | undefined, done: number): string[] {
    const { binding } = this;
    const isInline =
      binding.sCountMode === CountMode.Inline || binding.sCountMode === CountMode.Both;
    const skip = (range?.skip ?? 0) + done;
    const options: (string | false | null | undefined)[] = [
      (range || done > 0) && `$skip=${skip}`,
      range && range.top !== Infinity && `$top=${range.top - done}`,
      range && binding.sSortParams,
    ];
    const filter: string[] = [];
    binding._addFilterQueryOption(filter, !!range);
    options.push(...filter, binding.sCustomParams, isInline && range && '$inlinecount=allpages');
    return options.filter((option): option is string => !!option);
  }

  /** Nobody knows where the others are now. They are read when somebody wants to see them. */
  private leaveOldRows(signs: MoveSign[]): void {
    const { binding } = this;
    this.moved.settle(signs);
    binding.aKeys = [];
    if (this.count.isRunning()) {
      binding.iLength = 0;
      binding.bLengthFinal = false;
    }
  }

  private takeAll(keys: string[]): void {
    const { binding } = this;
    binding.aAllKeys = keys;
    binding.bLengthFinal = true;
    binding.applyFilter();
    binding.applySort();
  }

  private takeRange(keys: string[], { skip, top }: SkipAndTop, data: Answer): void {
    const { binding } = this;
    const end = skip + keys.length;
    for (const [index, key] of keys.entries()) {
      binding.aKeys[skip + index] = key;
    }

    const isShort = !data.__next && keys.length < top;
    if (data.__count !== undefined) {
      const count = Number(data.__count);
      // it may include rows that the user must not see, which would be asked for without end
      binding.iLength = keys.length ? count : Math.min(count, skip);
      binding.bLengthFinal = true;
    } else if (!binding.bLengthFinal) {
      binding.iLength = Math.max(binding.iLength, end);
      binding._bAwaitsCount = isShort && keys.length > 0 && this.count.isRunning();
      binding.bLengthFinal = !keys.length || (isShort && !binding._bAwaitsCount);
    } else if (keys.length) {
      binding.iLength = Math.max(binding.iLength, end);
    } else {
      // the count has promised rows that are no longer there
      binding.iLength = Math.min(binding.iLength, skip);
    }
  }

  /** Rows that are there stay; what is missing is not asked for again until somebody wants it. */
  private takeFailure(mayPass: boolean): void {
    const { binding } = this;
    binding._bReadFailed = true;
    binding._mayFailurePass = mayPass;
    binding._formerRows.takeBack();
    if (binding.bFaultTolerant || !binding.aKeys.length) {
      binding.iLength = binding.aKeys.length;
      binding.bLengthFinal = true;
    }
  }

  /** What has come is all there is, whatever the service promises. */
  private endList(): void {
    const { binding } = this;
    binding.iLength = binding.aKeys.length;
    binding.bLengthFinal = true;
    Log.warning(
      'The service never comes to the end of a collection; the rest is left out',
      binding.oModel.sServiceUrl + binding.getResolvedPath(),
      binding._getComponent(),
    );
  }

  private finish(parameters: Record<string, unknown>): void {
    const { binding } = this;
    binding.bDataAvailable = true;
    binding.bNeedsUpdate = true;
    // the rows are seen before anybody hears that they are there
    binding.oModel.callAfterUpdate(() => binding.fireDataReceived(parameters));
  }
}
export default RowReader;

function toKeys(model: ODataModel, data: Answer | undefined): string[] {
  const entities = Array.isArray(data?.results) ? data.results : [];
  return entities.flatMap((entity) => model.getKey(entity) ?? []);
}

/** Splits at a sign, but not within the texts of a key. */
function split(text: string, separator: ',' | '='): string[] {
  const parts = text.match(separator === ',' ? /(?:[^',]|'[^']*')+/g : /(?:[^'=]|'[^']*')+/g);
  return parts ?? [];
}
