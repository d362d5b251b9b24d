/** How the selection of a chart changes by what the user points at. */

const MODES = ['NONE', 'SINGLE', 'EXCLUSIVE', 'INCLUSIVE', 'MULTIPLE'] as const;

export type SelectionMode = (typeof MODES)[number];

export interface SelectionGesture {
  mode: SelectionMode;
  /** The key that adds to a selection is held. */
  isAdditive: boolean;
  /** It points at single things, so it can also take them out again. */
  isClick: boolean;
}

export interface SelectionChange<Point> {
  /** What is selected now: the newcomers first. */
  selected: Point[];
  added: Point[];
  removed: Point[];
}

const selectionModes = {
  /** What is no mode adds to the selection. */
  read(mode: unknown): SelectionMode {
    const name = String(mode ?? '').toUpperCase();
    return MODES.find((one) => one === name) ?? 'INCLUSIVE';
  },

  /** Whether several points can be selected at once. */
  allowsSeveral: (mode: SelectionMode): boolean => mode !== 'NONE' && mode !== 'SINGLE',

  change<Point>(
    present: readonly Point[],
    targets: readonly Point[],
    { mode, isAdditive, isClick }: SelectionGesture,
  ): SelectionChange<Point> {
    const [meant, known] = [new Set(targets), new Set(present)];
    const added = [...meant].filter((point) => !known.has(point));
    const again = present.filter((point) => meant.has(point));
    const others = present.filter((point) => !meant.has(point));
    const adds = { selected: [...added, ...again, ...others], added, removed: [] };

    if (mode === 'SINGLE') {
      return { selected: added, added, removed: [...again, ...others] };
    }
    if (mode === 'MULTIPLE' || isAdditive) {
      const takesOut = isClick && added.length === 0;
      return takesOut ? { selected: others, added, removed: again } : adds;
    }
    return mode === 'EXCLUSIVE' ? { selected: [...added, ...again], added, removed: others } : adds;
  },
};

export default selectionModes;
