import DataGraphics from '../../../framework/common/util/DataGraphics.ts';

interface PointInfo {
  defaultSelection?: { isSelected: boolean; index?: number };
}

const defaultSelectionUtil = {
  /** Notes in the data of the data points whether they are selected. The root has no meaning. */
  clearSelectionInfo(
    _root: unknown,
    isSelected: boolean,
    nodes: Element | readonly Element[],
  ): void {
    for (const node of [nodes].flat()) {
      const datum = DataGraphics.getContext<{ info?: PointInfo | (PointInfo | null)[] }>(node);

      for (const info of [datum?.info].flat()) {
        if (info?.defaultSelection) {
          info.defaultSelection.isSelected = isSelected;
        }
      }
    }
  },
};

export default defaultSelectionUtil;
