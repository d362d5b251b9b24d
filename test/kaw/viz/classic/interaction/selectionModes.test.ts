/*
 * Checks how one gesture changes a selection in each mode. A letter stands for a point, and
 * `change` answers the new selection, what was added and what was removed.
 */
import { expect, it } from 'vitest';
import selectionModes from '../../../../../src/kaw/viz/classic/chart/elements/behaviors/selectionModes.ts';

// A control click removes points only if all targets are selected: P on P leaves nothing, but RP
// on PQ adds R. A control lasso removes none. Duplicate targets count once, so QQ passes in single
// mode; names are read in any case, and an unknown one adds.
it.each<[string, string, string, string, [selected: string, added: string, removed: string]]>([
  ['exclusive', 'P', 'P', 'click', ['P', '', '']],
  ['exclusive', 'P', 'Q', 'click', ['Q', 'Q', 'P']],
  ['exclusive', 'P', 'P', 'ctrl click', ['', '', 'P']],
  ['exclusive', 'PQ', 'RP', 'ctrl click', ['RPQ', 'R', '']],
  ['exclusive', 'PQ', 'QP', 'ctrl lasso', ['PQ', '', '']],
  ['exclusive', 'PQ', '', 'lasso', ['', '', 'PQ']],
  ['inclusive', 'P', 'Q', 'click', ['QP', 'Q', '']],
  ['inclusive', 'P', '', 'lasso', ['P', '', '']],
  ['multiple', 'PQ', 'P', 'click', ['Q', '', 'P']],
  ['single', 'P', 'P', 'click', ['', '', 'P']],
  ['single', 'P', 'Q', 'click', ['Q', 'Q', 'P']],
  ['SINGLE', 'P', 'QQ', 'click', ['Q', 'Q', 'P']],
  ['unheard', 'P', 'Q', 'click', ['QP', 'Q', '']],
])('%s: with %j selected, %j is meant by a %s', (name, present, targets, gesture, expected) => {
  const { selected, added, removed } = selectionModes.change([...present], [...targets], {
    mode: selectionModes.read(name),
    isAdditive: gesture.startsWith('ctrl'),
    isClick: gesture.endsWith('click'),
  });
  expect([selected, added, removed].map((points) => points.join(''))).toEqual(expected);
});
