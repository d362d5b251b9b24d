/** Lays out the groups of an object card: side by side as far as the width allows, or stretched. */
import { FlexItemData } from '../../../../m/FlexItemData.ts';
import { VBox } from '../../../../m/VBox.ts';
import type { Control } from '../../../core/Control.ts';
import Rem from '../../../dom/Rem.ts';
import { AlignedFlowLayout } from '../../../layout/AlignedFlowLayout.ts';

const LAST_IN_COLUMN = 'kawFCardObjectGroupLastInColumn';

export class GroupLayout {
  readonly root = new VBox({ renderType: 'Bare' });

  /**
   * A stretched group stands alone in the root and closes the current flow. Groups A, B, stretched
   * C and D thus give a flow with A and B, then C, then a second flow with D.
   */
  constructor(groups: { control: Control; isStretched: boolean }[]) {
    let flow: AlignedFlowLayout | undefined;
    for (const { control, isStretched } of groups) {
      if (isStretched) {
        this.root.addItem(control.setLayoutData(new FlexItemData({ growFactor: 1 })));
        flow = undefined;
      } else if (flow) {
        flow.addContent(control);
      } else {
        flow = new AlignedFlowLayout({ content: [control] });
        this.root.addItem(flow);
      }
    }
    // Holds until `setWidth` marks the rows of a flow that comes last; without groups there is
    // nothing to mark.
    groups.at(-1)?.control.addStyleClass(LAST_IN_COLUMN);
  }

  /** Tells the groups where their rows end. */
  setWidth(width: number): void {
    const items = this.root.getItems();
    for (const item of items) {
      if (item instanceof AlignedFlowLayout) {
        markRows(item, width, item === items.at(-1));
      }
    }
  }
}

export default GroupLayout;

function markRows(flow: AlignedFlowLayout, width: number, isLast: boolean): void {
  const size = flow.getMinItemWidth();
  const minWidth = size.includes('rem') ? Rem.toPx(size) : Number.parseFloat(size);
  // With a width of zero, or a minimum that gives no number, the marks stay as they are.
  if (!width || !minWidth) {
    return;
  }
  const groups = flow.getContent();
  const visible = groups.filter((group) => group.getVisible()).length;
  // With a width of 1000, a minimum of 300 and five visible groups, three fit in a row and the
  // last row starts at index 3. The lower bound of 1 avoids a division by zero when no group is
  // visible.
  const perRow = Math.max(1, Math.min(Math.floor(width / minWidth), visible));
  const lastRowStart = (Math.ceil(visible / perRow) - 1) * perRow;

  for (const [index, group] of groups.entries()) {
    // In that example index 2 ends a full row and loses the space class, while index 4 keeps it
    // because its row isn't full.
    const endsRow = index < visible && (index + 1) % perRow === 0;
    group.toggleStyleClass('kawFCardObjectSpaceBetweenGroup', !endsRow);
    group.toggleStyleClass(LAST_IN_COLUMN, isLast && index >= lastRowStart);
  }
}
