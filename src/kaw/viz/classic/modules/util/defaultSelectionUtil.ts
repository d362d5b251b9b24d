import DataGraphics from '../../../framework/common/util/DataGraphics.ts';

interface PointInfo {
  defaultSelection?: { isSelected: boolean; index?: number };
}

/** Several values have a list of theirs. */
interface PointDatum {
  info?: PointInfo | (PointInfo | null)[];
}

const defaultSelectionUtil = {
  /** Notes in the data of the data points whether they are selected. The root has no meaning. */
  clearSelectionInfo(
    _root: unknown,
    isSelected: boolean,
    nodes: Element | readonly Element[],
  ): void {
    for (const selection of [nodes].flat().flatMap(selectionsOf)) {
      selection.isSelected = isSelected;
    }
  },

  /** What the data says of a data point; nothing if the data knows of no selection. */
  isSelected(node: Element): boolean | undefined {
    const selections = selectionsOf(node);
    return selections.length > 0 ? selections.some(({ isSelected }) => isSelected) : undefined;
  },
};

function selectionsOf(node: Element): { isSelected: boolean }[] {
  const datum = DataGraphics.getContext<PointDatum | PointDatum[]>(node);
  return [datum]
    .flat()
    .flatMap((point) => point?.info)
    .flatMap((info) => info?.defaultSelection ?? []);
}

export default defaultSelectionUtil;
