/**
 * Hands out the contexts that a control asks for, and reads the missing ones. An answer that says that more is
 * on its way is followed by a change, or by the news that there is nothing more.
 *
 * With automatic `$expand` and `$select` the first answer is a template's context: from what is bound to it the
 * list learns what its rows need. It is gone before the real rows come.
 */
import type ChangeReason from '../../../ChangeReason.ts';
import type { ContextList } from '../../../ListBinding.ts';
import { Context } from '../Context.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import contextArray from './contextArray.ts';
import queries from './queries.ts';

const COMPONENT = 'kaw.ui.model.odata.v4.ODataListBinding';

const listWindow = {
  getContexts(
    binding: ODataListBinding,
    start: number,
    length: number,
    prefetchLength: number,
    keepsCurrent?: boolean,
  ): ContextList {
    if (!binding.isResolved()) {
      return [];
    }
    if (binding.isRootBindingSuspended()) {
      const loaded = getLoaded(binding, start, length);
      if (!keepsCurrent) {
        compare(binding, loaded);
      }
      return loaded;
    }
    if (binding.sChangeReason === 'AddVirtualContext') {
      return [createTemplateContext(binding)];
    }
    if (binding.isTemplatePhase) {
      return Object.assign([], { dataRequested: true });
    }

    const reason = binding.sChangeReason;
    binding.sChangeReason = undefined;
    if (binding.hasUnseenRows && !keepsCurrent) {
      binding.hasUnseenRows = false;
      contextArray.leaveFormerRowsLater(binding);
    }
    if (!keepsCurrent) {
      const offset = binding.isFirstCreateAtEnd() ? binding.iCreatedContexts : 0;
      binding.iCurrentBegin = start + offset;
      binding.iCurrentEnd = start + offset + length;
    }
    const isPending =
      reason !== 'Failure' && read(binding, { start, length, prefetchLength, reason });

    const contexts = getLoaded(binding, start, length);
    if (isPending) {
      contexts.dataRequested = true;
    }
    if (!keepsCurrent && (!isPending || (reason === undefined && !binding.bDetectUpdates))) {
      if (isPending) {
        keepShown(binding, contexts);
      }
      compare(binding, contexts);
    }
    return contexts;
  },

  /** After the change that has asked for a template. */
  endTemplatePhaseLater(binding: ODataListBinding, reason: ChangeReason): void {
    binding.isTemplatePhase = true;
    binding.oModel.addPrerenderingTask(() => endTemplatePhase(binding, reason), true);
  },
};
export default listWindow;

interface Window {
  start: number;
  length: number;
  prefetchLength: number;
  /** Of the refresh that the window answers, if it does. */
  reason?: ODataListBinding['sChangeReason'];
}

/** Answers whether the outcome is still open. */
function read(
  binding: ODataListBinding,
  { start, length, prefetchLength, reason }: Window,
): boolean {
  const isSilent = binding.isRefreshWithoutBubbling();
  const { messages } = binding.oModel;
  const path = binding.getResolvedPath();
  // by the time that it fails, the list can have lost its owner
  const place = binding.describeRead(start, length);
  const isRefresh = reason !== undefined;
  let isRequested = false;
  const onDataRequested = () => {
    if (!isRequested) {
      isRequested = true;
      binding.fireDataRequested(isSilent);
    }
  };

  const reading = binding.resolveRefreshPromise(
    binding.fetchContexts(start, length, prefetchLength, undefined, isRefresh, onDataRequested),
  );
  const isPending = reading.isPending();
  if (isPending) {
    binding.oLatestRead = reading;
  }
  if (isQuery(reason)) {
    binding.sOpenQuery = reason;
  }
  reading
    .then(
      (hasChanged): unknown => {
        const { oLatestRead: latest, sOpenQuery: open } = binding;
        // a refresh that has overtaken a search brings the rows of that
        const news = isQuery(open) ? open : ((reason as ChangeReason | undefined) ?? 'Change');
        binding.bReadFailed = false;
        binding.sOpenQuery = undefined;
        // a page that has brought nothing must not be asked for again and again
        if (isPending && (hasChanged || isRefresh || !isRequested)) {
          tellNews(binding, news);
        } else if (
          isPending &&
          binding.oLatestRead === reading &&
          hasRows(binding, start, length)
        ) {
          // the control still waits for the rest of a page, of which nothing is there, or not any more
          showLoaded(binding, 'Change');
        }
        if (!isRequested) {
          return undefined;
        }
        messages.forgetFailureOf(path);
        const finish = () => binding.fireDataReceived({ data: {} }, isSilent);
        // where the server has ended a page early, the control asks for the rest of it and still waits, perhaps repeatedly
        const finishAfter = (known: typeof latest): unknown => {
          const { oLatestRead: next } = binding;
          const goOn = () => finishAfter(next);
          return next === known ? finish() : next!.then(goOn, goOn);
        };
        return finishAfter(latest);
      },
      (error) => {
        if (!error.canceled) {
          messages.reportFailureOf(path, `Failed to get contexts for ${place}`, COMPONENT, error);
          onDataRequested();
          binding.bReadFailed = true;
          if (binding.aContexts && binding.oLatestRead === reading) {
            endWithoutRest(binding, start, length);
          }
        }
        if (isRequested) {
          binding.fireDataReceived(error.canceled ? { data: {} } : { error }, isSilent);
        }
        if (error.canceled && contextArray.isOutdated(binding)) {
          // the list above was read once more, and has these rows by now
          binding.refreshInternal('');
        }
      },
    )
    .catch(binding.oModel.getReporter());
  return isPending;
}

function isQuery(reason: unknown): reason is 'Filter' | 'Sort' {
  return reason === 'Filter' || reason === 'Sort';
}

/**
 * The control does not wait for the rest of a page that nobody can read now. And rows that were there before do not
 * answer what the user is looking for since, nor do those of a function's former call.
 */
function endWithoutRest(binding: ODataListBinding, start: number, length: number): void {
  const { oContext: context, sOpenQuery: query } = binding;
  const isAnswer = context instanceof Context && !!context.getBinding()?.oOperation;
  if (query || isAnswer || getLoaded(binding, start, length).length > 0) {
    showLoaded(binding, query ?? 'Change');
  }
}

/** Without any, now or before, there is nothing to take, and a chart would only ask for the next page, and so on. */
function hasRows(binding: ODataListBinding, start: number, length: number): boolean {
  const former = Object.values(binding.mPreviousContextsByPath);
  return (
    getLoaded(binding, start, length).length > 0 ||
    former.some((context) => !context.isEffectivelyKeptAlive())
  );
}

/** Has the control take the rows that are there, without another request for the missing ones. */
function showLoaded(binding: ODataListBinding, reason: ChangeReason): void {
  binding.sChangeReason = 'Failure';
  tellNews(binding, reason);
  if (binding.sChangeReason === 'Failure') {
    binding.sChangeReason = undefined;
  }
}

function tellNews(binding: ODataListBinding, reason: ChangeReason): void {
  binding.hasUnseenRows = true;
  binding._fireChange({ reason });
}

function getLoaded(binding: ODataListBinding, start: number, length: number): ContextList {
  const { aContexts, iCreatedContexts, iMaxLength } = binding;
  const rows = binding.getContextsInViewOrder(start, length);
  if (binding.isFirstCreateAtEnd() && iMaxLength === Number.POSITIVE_INFINITY) {
    // nobody has counted the rows before them yet
    rows.push(...aContexts.slice(0, iCreatedContexts).reverse());
  }
  return rows.filter((context): context is Context => !!context).slice(0, length);
}

/**
 * While rows are read again, those that are shown stay as they are until all have come. So a row that is gone leaves at
 * once, and a new one is there before its user types into another.
 */
function keepShown(binding: ODataListBinding, contexts: ContextList): void {
  const { aContexts, shownContexts: shown } = binding;
  if (shown.some((context) => binding.isAwaited(context))) {
    // rows that have not been read yet are gaps
    const known = aContexts.filter((context): context is Context => !!context);
    const present = new Map(known.map((context) => [context.getPath(), context]));
    const rows = shown
      .filter((context) => present.has(context.getPath()) || binding.isAwaited(context))
      .map((context) => present.get(context.getPath()) ?? context);
    const added = (contexts as Context[]).filter(
      (context) => context.isTransient() && !rows.includes(context),
    );
    const length = binding.iCurrentEnd - binding.iCurrentBegin;
    const all = binding.isFirstCreateAtEnd()
      ? [...rows, ...added].slice(0, length)
      : [...added, ...rows];
    contexts.splice(0, contexts.length, ...all);
  }
}

/** Notes what the control shows, and how that differs from what it has shown before. */
function compare(binding: ODataListBinding, contexts: ContextList): void {
  if (binding.bUseExtendedChangeDetection) {
    const data = contexts.map((context) => binding.getContextData(context));
    if (binding.aPreviousData) {
      contexts.diff = binding.diffData(binding.aPreviousData, data);
    }
    binding.aPreviousData = data;
    binding.shownContexts = [...contexts] as Context[];
  }
}

// the template

function createTemplateContext(binding: ODataListBinding): Context {
  const { VIRTUAL } = Context;
  const path = `${binding.getResolvedPath()}/${VIRTUAL}`;
  const context = Context.create(binding.oModel, binding, path, VIRTUAL);
  binding.sChangeReason = undefined;
  binding.oVirtualContext?.destroy();
  binding.oVirtualContext = context;
  queries.selectGroupPath(binding);
  return context;
}

function endTemplatePhase(binding: ODataListBinding, reason: ChangeReason): void {
  if (!binding.isTemplatePhase || binding.bIsBeingDestroyed) {
    return;
  }
  const endContext = () => {
    binding.oVirtualContext?.destroy();
    binding.oVirtualContext = undefined;
  };
  if (binding.isRootBindingSuspended()) {
    binding.isTemplatePhase = false;
    binding.sChangeReason = 'AddVirtualContext';
    binding.setResumeChangeReason('Change');
    endContext();
    return;
  }

  binding.sChangeReason = undefined;
  binding._fireChange({ detailedReason: 'RemoveVirtualContext', reason: 'Change' });
  endContext();
  binding.isTemplatePhase = false;
  if (!binding.isResolved()) {
    return;
  }
  if (reason === 'Context') {
    // what was there belongs to another entity, and must not stay in view like rows that are read again
    binding._fireChange({ reason });
  } else {
    binding.sChangeReason = 'Refresh';
    binding._fireRefresh({ reason: 'Refresh' });
  }
}
