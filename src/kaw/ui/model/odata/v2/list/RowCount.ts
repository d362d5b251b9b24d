/** Asks how many rows a list has. In some lists that decides who sorts and filters them. */
import Log from '../../../../../base/Log.ts';
import CountMode from '../../CountMode.ts';
import OperationMode from '../../OperationMode.ts';
import type { Context } from '../Context.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import { LatestRead } from '../requests/LatestRead.ts';
import type { ErrorInfo } from '../requests/types.ts';

export class RowCount {
  private readonly binding: ODataListBinding;
  private readonly latest: LatestRead;
  /** Saved entities that stand beside the server's rows, and are not in their number. */
  private excluded: Context[] = [];

  constructor(binding: ODataListBinding) {
    this.binding = binding;
    this.latest = new LatestRead(binding.oModel);
  }

  abort(): void {
    this.latest.abort();
    this.excluded = [];
    this.binding._bAwaitsCount = false;
  }

  isRunning(): boolean {
    return this.latest.isRunning();
  }

  /** One that corrects a number which the list shows already is told to it. */
  request(corrects = false): void {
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

    this.latest.start(`${binding.sPath}/$count`, {
      context: binding.oContext,
      groupId: binding.sRefreshGroupId ?? binding.sGroupId,
      urlParameters,
      canonicalRequest: binding.bCanonicalRequest,
      success: (text, response) => {
        const count = Number.parseInt(text, 10);
        if (!(count >= 0)) {
          this.takeFailure({ message: 'the answer is no count' });
        } else if (this.isOutdated(excluded)) {
          this.request(corrects);
        } else if (response?.mayPrecedeDeletion) {
          // the rows may have come by now
          this.request(true);
        } else if (!this.isEmptied() && !(binding.useClientMode() && binding.aAllKeys)) {
          // rows that are on their way bring the news along; until then the list keeps those that somebody may type into
          const isNews = corrects && count !== binding.iLength && !binding.bPendingRequest;
          this.excluded = excluded;
          this.take(count);
          if (isNews) {
            binding._fireChange({ reason: 'Change' });
          }
        }
      },
      error: (error: ErrorInfo) => {
        if (!error.aborted) {
          this.takeFailure(error);
        }
      },
    });
  }

  /**
   * Whether an entity that was made here has been saved in the meantime, or has joined the server's rows. The
   * answer may count it among these though it still stands beside them, or the other way round.
   */
  isOutdated(excluded: Context[]): boolean {
    const present = this.binding._getCreatedPersistedContexts();
    return (
      present.length !== excluded.length || present.some((context) => !excluded.includes(context))
    );
  }

  /**
   * These entities are among the server's rows from now on. A read that began earlier may bring them. A number that
   * was asked for before they were saved may hold them or not, so it is asked for again.
   */
  include(joined: Context[]): void {
    const others = this.excluded.filter((context) => !joined.includes(context));
    const added = this.excluded.length - others.length;
    this.binding.iLength += added;
    this.excluded = others;
    if (added < joined.length && this.binding.bLengthRequested) {
      this.renew();
    }
  }

  /** The number may have changed. What is known of it counts until it is there. */
  renew(): void {
    this.request(true);
    this.reopen();
  }

  /** Where the server never counts, only the end of the list tells how many rows there are. */
  private reopen(): void {
    const { binding } = this;
    const isCounted = binding.sCountMode === CountMode.Inline || this.isRunning();
    if (!isCounted && !binding.useClientMode()) {
      binding.bLengthFinal = false;
    }
  }

  private take(count: number): void {
    const { binding } = this;
    binding.iLength = count;
    binding.bLengthFinal = true;
    binding.bLengthRequested = true;
    this.endWaiting();
    if (this.isDeciding()) {
      binding.bThresholdRejected = !(count <= (binding.mParameters?.threshold ?? Number.NaN));
      this.followDecision();
    }
  }

  /** Also where no more rows are left, the list needs to know: it may be offering them. */
  private endWaiting(): void {
    const { binding } = this;
    if (binding._bAwaitsCount) {
      binding._bAwaitsCount = false;
      binding._fireChange({ reason: 'Change' });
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

  private takeFailure({ message, statusCode, statusText }: ErrorInfo): void {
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
    this.endWaiting();
  }

  /** After a failure, a number of rows that nobody can see helps nobody. */
  private isEmptied(): boolean {
    return this.binding._bReadFailed && !this.binding.aKeys.length;
  }
}
export default RowCount;
