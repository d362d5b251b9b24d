import type { SelectionRequest } from './events.ts';

/** Mode and behaviour are in upper case. */
export interface SelectionSettings {
  mode?: string;
  behavior?: string;
  /** All points of a time count as one. */
  isByTime?: boolean;
  /** A press leads somewhere, so it counts each time: what it hits stays selected and is told again. */
  answersEachPress?: boolean;
}

export interface SelectionOutcome {
  /** The newest first. */
  selection: readonly string[];
  /** What the listeners hear of as selected. */
  added: readonly string[];
  removed: readonly string[];
  /** The request has taken its targets out of the selection. */
  isDeselect: boolean;
  /** What was selected before has given way to the targets. */
  isReplaced: boolean;
}

/** What becomes of a selection through a request. */
function decideSelection(
  previous: readonly string[],
  request: SelectionRequest,
  settings: SelectionSettings = {},
): SelectionOutcome {
  const outcome = changeBy(previous, request, settings);
  const isPress = request.deselectable && !request.ctrlKeyPressed;

  if (!settings.answersEachPress || !isPress || outcome.added.length > 0) {
    return outcome;
  }
  const added = [request.targets].flat();
  return outcome.isDeselect
    ? { selection: previous, added, removed: [], isDeselect: false, isReplaced: false }
    : { ...outcome, added };
}

export default decideSelection;

function changeBy(
  previous: readonly string[],
  request: SelectionRequest,
  { mode, behavior, isByTime }: SelectionSettings,
): SelectionOutcome {
  const isOnePoint = !isByTime && mode === 'SINGLE' && behavior === 'DATAPOINT';
  const given = [request.targets].flat().map(String);
  const wanted = new Set(isOnePoint ? given.slice(0, 1) : given);
  const before = new Set(previous);

  const targets = [...wanted];
  const added = targets.filter((id) => !before.has(id));
  const others = previous.filter((id) => !wanted.has(id));
  const both = previous.filter((id) => wanted.has(id));

  const none = { selection: [], added: [], removed: [], isDeselect: false, isReplaced: false };
  const adding = { ...none, selection: [...added, ...previous], added };
  const replacing = { ...none, selection: targets, added, removed: others, isReplaced: true };
  const removing = { ...none, selection: others, removed: both, isDeselect: true };

  if (request.deselection) {
    return removing;
  }
  if (mode === 'SINGLE') {
    const isSameCount = previous.length === targets.length;
    const isOfWholes = behavior === 'CATEGORY' || behavior === 'SERIES';

    if (isOfWholes && both.length > 0 && !isSameCount) {
      return replacing;
    }
    const isDeselect = both.length > 0 && isSameCount;
    return { selection: added, added, removed: previous, isDeselect, isReplaced: !isDeselect };
  }
  if (request.ctrlKeyPressed || mode === 'MULTIPLE') {
    return request.deselectable && added.length === 0 ? removing : adding;
  }
  if (mode === 'EXCLUSIVE') {
    return replacing;
  }
  return mode === 'INCLUSIVE' ? adding : none;
}
