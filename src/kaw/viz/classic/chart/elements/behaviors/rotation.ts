import type { InputEvent } from '../../../behaviors/contract.ts';
import type { ModuleWith } from '../../../modules/contract.ts';
import GlobalConstants from '../../../modules/GlobalConstants.ts';
import BoundingBox from '../../../util/BoundingBox.ts';
import RotateHandler from '../utils/RotateHandler.ts';
import type Interaction from './Interaction.ts';
import InteractionHelper from './InteractionHelper.ts';

const { KEY } = GlobalConstants.TRIGGER;

/** Of each chart that is being turned, the data points that are selected meanwhile. */
const rotations = new WeakMap<Interaction, { handler: RotateHandler; selected: Element[] }>();

/** Whether the pointer is on the main area of the chart. */
function isOnPlot({ _rootNode: root }: Interaction, { data: { point } }: InputEvent): boolean {
  const bound = root?.select('.v-m-main > .v-bound').node();
  return Boolean(
    bound && point && BoundingBox.contains(InteractionHelper.getBoundingBox(bound), point),
  );
}

function start(this: Interaction, event: InputEvent): void {
  if (!isOnPlot(this, event)) {
    return;
  }
  const handler = new RotateHandler();

  rotations.set(this, { handler, selected: [...this._lastSelected] });
  this.runDecoration('hideDetail', 'infoMode');
  this.runDecoration('hideDetail', 'actionMode');
  this.runDecoration('clearPlot');
  handler.rotateStart(event, this._selb_plots.main as ModuleWith<'rotate'>);
}

function move(this: Interaction, event: InputEvent): void {
  if (isOnPlot(this, event)) {
    rotations.get(this)?.handler.rotateMove(event);
  }
}

/** The boxes are the same, but have been drawn anew. */
function end(this: Interaction, event: InputEvent): void {
  const rotation = rotations.get(this);
  rotations.delete(this);

  if (!rotation) {
    return;
  }
  rotation.handler.rotateEnd(event);
  rotation.handler.destroy();
  if (rotation.selected.length > 0) {
    const others = this.points().filter((point) => !rotation.selected.includes(point));
    this.runDecoration('highlightBySelecting', rotation.selected);
    this.runDecoration('unhighlight', others, false, false);
  }
}

/** How the interaction of a chart in space is set up: a drag turns it in place of drawing a lasso. */
const rotation = {
  supportLassoEvent: false,
  pan: { enable: false },
  handlers: {
    [KEY.LASSO_START_ON_EVENTLAYER]: start,
    [KEY.LASSO_MOVE_ON_EVENTLAYER]: move,
    [KEY.LASSO_END_ON_EVENTLAYER]: end,
    [KEY.PAN_START_ON_EVENTLAYER]: start,
    [KEY.PAN_MOVE_ON_EVENTLAYER]: move,
    [KEY.PAN_END_ON_EVENTLAYER]: end,
  },
};

export default rotation;
