import Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import measureValueOf from '../measureValueOf.ts';
import type DataPointInfo from '../model/DataPointInfo.ts';
import type { WrapperConfig } from '../types.ts';

/** The data of a stack's node. */
export interface StackData {
  /** The sums of its negative values and of the others. */
  range: [negative: number, positive: number];
  itemIndex: number;
  /** The id of its value axis. */
  valueAxis: string;
}

interface Stack {
  node: SVGGElement;
  data: StackData;
}

/** One group for each category and value axis, which holds the segments of that stack and knows its sums. */
export class StackNodes {
  private readonly _stacks = new Map<string, Stack>();

  /** Adds a segment's value to its stack, and marks whether it is the first on its side of zero. */
  count(point: DataPointInfo, config: WrapperConfig): void {
    const { range } = this._stackOf(point).data;
    const value = measureValueOf(config.ctx) || 0;
    const side = value < 0 ? 0 : 1;

    config.isZero = value === 0;
    config.isClose = value === 0 || range[side] !== 0;
    range[side] += value;
  }

  /** Puts the node of a segment into that of its stack. */
  file(point: DataPointInfo, segment: SVGGElement): void {
    const { node } = this._stackOf(point);

    if (segment.parentNode !== node) {
      node.appendChild(segment);
    }
  }

  /** Leaves those stacks in the group that show a segment: by category, beneath all else. */
  arrange(group: SVGGElement): void {
    const shown: Stack[] = [];

    for (const stack of this._stacks.values()) {
      if (stack.node.firstChild) {
        shown.push(stack);
      } else {
        stack.node.remove();
      }
    }
    let next = group.firstChild;
    for (const { node } of shown.sort((a, b) => a.data.itemIndex - b.data.itemIndex)) {
      if (node === next) {
        next = node.nextSibling;
      } else {
        group.insertBefore(node, next);
      }
    }
  }

  clear(): void {
    for (const { node } of this._stacks.values()) {
      node.remove();
    }
    this._stacks.clear();
  }

  private _stackOf(point: DataPointInfo): Stack {
    const itemIndex = point.getItemIndex();
    const valueAxis = 'valueAxis2' in point.getRawData() ? 'valueAxis2' : 'valueAxis';
    const key = `${valueAxis}-${itemIndex}`;
    let stack = this._stacks.get(key);

    if (!stack) {
      const { node } = Selection.create('g', { class: Constants.CSS.CLASS.STACK });
      stack = { node, data: { range: [0, 0], itemIndex, valueAxis } };
      DataGraphics.setData(node, stack.data);
      this._stacks.set(key, stack);
    }
    return stack;
  }
}

export default StackNodes;
