/** The requests of a list binding: its rows, and how many there are. */
import Log from '../../../../../base/Log.ts';
import { Filter } from '../../../Filter.ts';
import CountMode from '../../CountMode.ts';
import ODataUtils from '../../ODataUtils.ts';
import OperationMode from '../../OperationMode.ts';
import type { Context } from '../Context.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import { LatestRead } from '../requests/LatestRead.ts';
import type { ErrorInfo } from '../requests/types.ts';
import type { SkipAndTop } from './RowWindow.ts';

interface Answer {
  results?: any[];
  __count?: string | number;
  /** The server has more, but sends no more at a time. */
  __next?: string;
}

/** A server that has more pages than that for a whole collection is not asked for the rest. */
const MAX_PAGES = 1000;

export class RowReader {
  private readonly binding: ODataListBinding;
  /** Where each page began that went on at an address, by that address. */
  private readonly pages = new Map<string, number>();
  private readonly rows: LatestRead;
  private readonly number: LatestRead;
  /** Stands for a read that goes on when a deletion is over. */
  private waiting: object | undefined;

  constructor(binding: ODataListBinding) {
    this.binding = binding;
    this.rows = new LatestRead(binding.oModel);
    this.number = new LatestRead(binding.oModel);
  }

  /** Reads a range, or the whole collection. */
  load(skip?: number, top?: number): void {
    this.binding.fireDataRequested();
    this.request(top === undefined ? undefined : { skip: skip ?? 0, top });
  }

  forgetPages(): void {
    this.pages.clear();
  }

  abortRows(): void {
    this.waiting = undefined;
    this.rows.abort();
  }

  abortCount(): void {
    this.number.abort();
  }

  isCounting(): boolean {
    return this.number.isRunning();
  }

  count(): void {
    const { binding } = this;
    const { sCountMode: mode, oModel: model } = binding;
    if ((mode !== CountMode.Request && mode !== CountMode.Both) || !binding.isResolved()) {
      return;
    }
    const excluded = binding._getCreatedPersistedContexts();
    const urlParameters: string[] = [];
    binding._addFilterQueryOption(urlParameters, !this.isDeciding());
    const { custom } = binding.mParameters ?? {};
    if (custom && Object.keys(custom).length) {
      urlParameters.push(model.createCustomParams({ custom: { ...custom } })!);
    }

    this.number.start(`${binding.sPath}/$count`, {
      context: binding.oContext,
      groupId: binding.sRefreshGroupId ?? binding.sGroupId,
      urlParameters,
      canonicalRequest: binding.bCanonicalRequest,
      success: (text) => {
        const count = Number.parseInt(text, 10);
        if (Number.isNaN(count)) {
          this.takeCountFailure({ message: 'the answer is no number' });
        } else if (this.isOutdated(excluded)) {
          this.count();
        } else if (!this.isEmptied() && !(binding.useClientMode() && binding.aAllKeys)) {
          this.takeCount(count);
        }
      },
      error: (error: ErrorInfo) => {
        if (!error.aborted) {
          this.takeCountFailure(error);
        }
      },
    });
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

  /** With earlier rows, the request goes on where the server has cut what was asked for. */
  private request(
    range: SkipAndTop | undefined,
    earlier: string[] = [],
    isRefresh = this.binding.bRemovePersistedCreatedAfterRefresh,
  ): void {
    const { binding } = this;
    const excluded = binding._getCreatedPersistedContexts();
    const urlParameters = this.writeOptions(range, earlier.length);
    const start = (range?.skip ?? 0) + earlier.length;
    const known = new Set(earlier);

    binding.bPendingRequest = true;
    this.rows.start(binding.sPath, {
      context: binding.oContext,
      groupId: binding.sRefreshGroupId ?? binding.sGroupId,
      urlParameters,
      canonicalRequest: binding.bCanonicalRequest,
      ...(binding.bTransitionMessagesOnly && { headers: { 'kaw-messages': 'transientOnly' } }),
      success: (data: Answer | undefined) => {
        binding.bPendingRequest = false;
        const next = toKeys(binding, data).filter((key) => !known.has(key));
        const keys = [...earlier, ...next];
        binding._leaveExpandedList();
        binding._joinCreated(next);

        // when rows before them have been deleted meanwhile, some may have moved up and been left out
        const isMoved = earlier.some((key) => !binding.oModel._getEntity(key));
        const moved = range ? binding._dropDeletedRows(range.skip) : 0;
        if (isMoved || moved) {
          this.forgetPages();
          this.request(range && { ...range, skip: range.skip - moved }, [], isRefresh);
          return;
        }
        const before = [...earlier, ...(range ? binding.aKeys.slice(0, range.skip) : [])];
        const deletion = binding.oModel._parts.inFlight.whenDeleted(before);
        if (deletion) {
          // the same, but nobody knows yet whether the server has deleted one
          binding.bPendingRequest = true;
          const waiting = (this.waiting = {});
          deletion.then(() => {
            if (this.waiting === waiting) {
              this.request(range, [], isRefresh);
            }
          });
          return;
        }
        if ((isRefresh || range) && this.isOutdated(excluded)) {
          if (isRefresh) {
            // they are to be among the server's rows, and counted with them
            binding._formerRows.releaseSaved();
            this.count();
          }
          this.request(range, [], isRefresh);
          return;
        }
        const isEndless = this.isEndless(data?.__next, start);
        const isFull = range && keys.length >= range.top;
        if (data?.__next && next.length && !isFull && !isEndless) {
          this.request(range, keys, isRefresh);
          return;
        }
        if (range) {
          this.takeRange(keys, range, data ?? {});
        } else {
          this.takeAll(keys);
        }
        if (isEndless) {
          this.endList();
        }
        binding._formerRows.forget();
        this.finish({ data });
      },
      error: (error: ErrorInfo) => {
        binding.bPendingRequest = false;
        if (!error.aborted) {
          this.takeFailure();
          this.finish(binding.bFaultTolerant ? {} : { error });
        } else if (!binding.bSkipDataEvents) {
          binding.fireDataReceived();
        }
      },
    });
  }

  /** Whether a page goes on where another one did, or is one of too many. */
  private isEndless(next: string | undefined, start: number): boolean {
    if (!next) {
      return false;
    }
    const isCircle = (this.pages.get(next) ?? start) !== start;
    this.pages.set(next, start);
    return isCircle || (this.binding.useClientMode() && this.pages.size >= MAX_PAGES);
  }

  /**
   * Whether an entity that was made here has been saved in the meantime. The answer may count it among
   * the server's rows, though it still stands beside them.
   */
  private isOutdated(excluded: Context[]): boolean {
    return this.binding
      ._getCreatedPersistedContexts()
      .some((context) => !excluded.includes(context));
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

  private takeCount(count: number): void {
    const { binding } = this;
    const isMore = count > binding.iLength;
    binding.iLength = count;
    binding.bLengthFinal = true;
    binding.bLengthRequested = true;
    this.endWaiting(isMore);
    if (this.isDeciding()) {
      binding.bThresholdRejected = !(count <= (binding.mParameters?.threshold ?? Number.NaN));
      this.followDecision();
    }
  }

  private endWaiting(isMore: boolean): void {
    const { binding } = this;
    if (binding._bAwaitsCount) {
      binding._bAwaitsCount = false;
      if (isMore) {
        binding._fireChange({ reason: 'Change' });
      }
    }
  }

  /** Whether the number of all rows is to tell who works on them. */
  private isDeciding(): boolean {
    const { sOperationMode, bThresholdRejected } = this.binding;
    return sOperationMode === OperationMode.Auto && !bThresholdRejected;
  }

  private followDecision(): void {
    const { binding } = this;
    if (binding.bThresholdRejected) {
      // the server gets sorters and filters from now on, and has another number of rows with these
      binding._initSortersFilters();
      if (binding.sFilterParams) {
        binding.bLengthFinal = false;
        binding.bLengthRequested = false;
        binding.iLength = 0;
      }
    }
    binding._fireChange({ reason: 'Change' });
  }

  private takeCountFailure({ message, statusCode, statusText }: ErrorInfo): void {
    const { binding } = this;
    const details = statusCode === undefined ? '' : `, ${statusCode}, ${statusText}`;
    Log.warning(
      `Request for $count failed: ${message}${details}`,
      binding.oModel.sServiceUrl + binding.getResolvedPath(),
      binding._getComponent(),
    );
    if (this.isDeciding()) {
      binding.bThresholdRejected = true;
      this.followDecision();
      // a server that can't count is not asked again
      binding.bLengthRequested = true;
    }
    this.endWaiting(true);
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
      binding.iLength = Number(data.__count);
      binding.bLengthFinal = true;
    } else if (!binding.bLengthFinal) {
      binding.iLength = Math.max(binding.iLength, end);
      binding._bAwaitsCount = isShort && keys.length > 0 && this.isCounting();
      binding.bLengthFinal = !keys.length || (isShort && !binding._bAwaitsCount);
    } else if (keys.length) {
      binding.iLength = Math.max(binding.iLength, end);
    } else {
      // the count has promised rows that are no longer there
      binding.iLength = Math.min(binding.iLength, skip);
    }
  }

  /** After a failure, a number of rows that nobody can see helps nobody. */
  private isEmptied(): boolean {
    return this.binding._bReadFailed && !this.binding.aKeys.length;
  }

  /** Rows that are there stay; what is missing is not asked for again until somebody wants it. */
  private takeFailure(): void {
    const { binding } = this;
    binding._bReadFailed = true;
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

function toKeys({ oModel: model }: ODataListBinding, data: Answer | undefined): string[] {
  const entities = Array.isArray(data?.results) ? data.results : [];
  const keys = entities.map((entity) => model.getKey(entity));
  // an entity may have been deleted since the server has written the answer
  return keys.filter((key): key is string => !!key && !!model._getEntity(key));
}

/** Splits at a sign, but not within the texts of a key. */
function split(text: string, separator: ',' | '='): string[] {
  const parts = text.match(separator === ',' ? /(?:[^',]|'[^']*')+/g : /(?:[^'=]|'[^']*')+/g);
  return parts ?? [];
}
