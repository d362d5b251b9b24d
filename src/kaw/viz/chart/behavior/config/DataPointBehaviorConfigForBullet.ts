import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import BehaviorUtil from './BehaviorUtil.ts';
import chartIds from './family/chartIds.ts';
import paintBullet from './family/paintBullet.ts';
import Rows from './family/Rows.ts';
import States, { type Coat } from './family/States.ts';

const asSet = States.paintedBy(paintBullet);
const { hoverOnDataPoint } = States.paintedBy((service, node, coat) =>
  paintBullet(service, node, withBorder(coat)),
);

/** Without a border, a selected bullet is told by its full strength alone. */
const { selectDataPoint } = States.paintedBy((service, node, coat) =>
  paintBullet(service, node, coat.look.stroke?.visible ? coat : { ...coat, look: { opacity: 1 } }),
);

/** The table of bullet charts. The hover draws a border, set or not. */
const DataPointBehaviorConfigForBullet: BehaviorDefinition[] = [
  ...Rows.ofStates('bullet', {
    ...asSet,
    selectDataPoint,
    hoverOnDataPoint,
  }),
  BehaviorUtil.getDeselectEvent('click_on_non_selection_bullet', chartIds.overTime('bullet')),
];

export default DataPointBehaviorConfigForBullet;

function withBorder(coat: Coat): Coat {
  const stroke = { ...coat.look.stroke, visible: true };
  return { ...coat, look: { ...coat.look, stroke } };
}
