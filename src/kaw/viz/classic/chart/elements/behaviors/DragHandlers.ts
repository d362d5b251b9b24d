/*
 * Follows one drag at a time, from its first event to its release, and turns it into a selection,
 * a moved plot or nothing. The beginning settles the kind of drag in one shared field, moves and
 * ends act by that field alone, and finishing sets it back to null. A start has to come first: a
 * move without one does nothing. Drawing is left to the decorations of the interaction, which also
 * holds the selection and tells listeners.
 */
import type { Point } from '../../../../chart/components/contracts.ts';
import type { InputEvent, Trigger } from '../../../behaviors/contract.ts';
import GlobalConstants from '../../../modules/GlobalConstants.ts';
import BoundingBox from '../../../util/BoundingBox.ts';
import type LassoDecoration from '../utils/LassoDecoration.ts';
import type Interaction from './Interaction.ts';
import InteractionHelper from './InteractionHelper.ts';
import pointsInLasso from './pointsInLasso.ts';
import selectionModes from './selectionModes.ts';

/** A drag that is refused does nothing, but is one all the same. */
type Operation = 'lasso' | 'pan' | 'pinch' | 'refused';

const { KEY } = GlobalConstants.TRIGGER;
const { getBoundingBox } = InteractionHelper;
/** Data points that go with the pointer, away from what is told of them. */
const MOVED = '.v-draggable';
/** What the user drags itself. */
const DRAGGED = `${MOVED}, .v-scrollbarThumb, .v-scrollbarSlot`;

/**
 * Lasso, pan and pinch. What a drag is, its beginning decides, whatever the monitor calls it: the mouse
 * knows no pan.
 */
export class DragHandlers {
  private readonly _interaction: Interaction;
  private readonly _lasso: LassoDecoration;
  private _operation: Operation | null = null;
  /**
   * Where the latest lasso began. It stands in for the point of an end event that has none, and
   * stays set after the drag.
   */
  private _start?: Point;

  constructor(interaction: Interaction, lasso: LassoDecoration) {
    this._interaction = interaction;
    this._lasso = lasso;
  }

  all() {
    // Lasso and pan share these two, because a drag announced as a lasso may have become a pan in
    // _begin.
    const move = (event: InputEvent) => this._move(event);
    const end = (event: InputEvent, trigger: Trigger) => this._end(event, trigger);

    return {
      [KEY.LASSO_START_ON_EVENTLAYER]: (event: InputEvent) => this._begin(event),
      [KEY.LASSO_MOVE_ON_EVENTLAYER]: move,
      [KEY.LASSO_END_ON_EVENTLAYER]: end,
      [KEY.PAN_START_ON_EVENTLAYER]: (event: InputEvent) => this._beginPan(event),
      [KEY.PAN_MOVE_ON_EVENTLAYER]: move,
      [KEY.PAN_END_ON_EVENTLAYER]: end,
      [KEY.PINCH_START_ON_EVENTLAYER]: (event: InputEvent) => this._beginPinch(event),
      [KEY.PINCH_END_ON_EVENTLAYER]: () => this._finish(),
    };
  }

  /** The release of the button that ends a drag means nothing else. */
  isUnderWay(): boolean {
    return this._operation !== null;
  }

  private _begin(event: InputEvent): void {
    const interaction = this._interaction;
    const { point, target } = event.data;
    const canLasso = this._allowsLasso(event);
    const isTaken = target?.closest(DRAGGED);

    // Comes before the refusal below: dragging such a data point is refused here, yet its details
    // have to go.
    if (target?.closest(MOVED)) {
      interaction.hideDetails();
    }
    // With lassoWithCtrlKey set and ctrlKey false, for example, canLasso is false, so on a zoomed
    // plot with panning enabled the same drag pans.
    if (!isTaken && !canLasso && interaction.canPan()) {
      this._beginPan(event);
      return;
    }
    const layer = interaction._rootNode?.select('.v-eventLayer').node();
    const isOnChart = layer && point && BoundingBox.contains(getBoundingBox(layer), point);
    if (isTaken || !canLasso || !isOnChart || interaction.points().length === 0) {
      this._operation = 'refused';
      return;
    }

    this._operation = 'lasso';
    this._start = point;
    interaction.runDecoration('lassostart', event.data.currentTarget, point);
    interaction.tell('lassoStart', point);
    interaction.hideDetails();
  }

  /** Fingers have no key to hold. */
  private _allowsLasso({ data }: InputEvent): boolean {
    const { selectability, supportLassoEvent } = this._interaction.properties();
    const { plotLassoSelection, lassoWithCtrlKey } = selectability;

    // An undefined supportLassoEvent counts as allowed. With lassoWithCtrlKey, a ctrlKey of true
    // or undefined passes and only false is turned down.
    return Boolean(
      plotLassoSelection &&
        supportLassoEvent !== false &&
        selectionModes.allowsSeveral(this._interaction.selectionMode()) &&
        !(lassoWithCtrlKey && data.ctrlKey === false),
    );
  }

  private _beginPan({ data: { point } }: InputEvent): void {
    const interaction = this._interaction;
    const bound = interaction._rootNode?.select('.v-m-main > .v-bound').node();
    const isOnPlots = bound && point && BoundingBox.contains(getBoundingBox(bound), point);

    interaction.runDecoration('unhoverOnAxisLabel');
    // Pan triggers come here without asking canPan, so the property is tested again.
    if (!interaction.properties().pan?.enable || !isOnPlots) {
      this._operation = 'refused';
      return;
    }
    this._operation = 'pan';
    interaction.runDecoration('panStart', point);
    interaction.hideDetails();
  }

  /** A drag that is under way selects nothing any more. */
  private _beginPinch(event: InputEvent): void {
    // Has to precede the assignment, since _stop ends by setting the operation to null.
    this._stop(event);
    this._operation = 'pinch';
    this._interaction.hideDetails();
  }

  private _move({ data: { currentTarget, point } }: InputEvent): void {
    const interaction = this._interaction;

    if (this._operation === 'pan') {
      interaction.runDecoration('panMove', point);
    } else if (this._operation === 'lasso') {
      interaction.runDecoration('lassomove', currentTarget, point);
      interaction.runDecoration('unhoverOnAxisLabel', currentTarget, interaction._selb_plots);
      interaction.runDecoration('unhighlightLegendItem', currentTarget);
    }
  }

  private _end(event: InputEvent, trigger: Trigger): void {
    // While a pinch lasts, the end of a lasso or pan must not clear it; only the trigger for the
    // end of the pinch does.
    if (this._operation === 'pinch') {
      return;
    }
    if (this._operation !== 'lasso' || event.data.isCancelled) {
      this._stop(event);
      return;
    }
    const interaction = this._interaction;
    // A lasso begins only with a point, so _start is set whenever this line is reached.
    const { point = this._start!, target, currentTarget, ctrlKey } = event.data;
    // Measured before 'lassoend' runs, because the hits depend on the box of the lasso's node.
    const hits = this._hits();

    // Ends the drag first, so that isUnderWay is already false for whatever the selection calls,
    // an application's processTarget included.
    this._finish();
    // Runs even without hits, so the selection mode decides what an empty lasso does. Listeners
    // still hear lassoEnd before selectData, which is told with a delay.
    interaction.processTargetsSelection(hits, trigger, ctrlKey);
    interaction.runDecoration('lassoend', currentTarget, point);
    interaction.tell('lassoEnd', point);
    if (hits.length > 0) {
      interaction.showSelection(point, target?.closest('.v-datapoint'));
    } else {
      interaction.hideDetail('actionMode');
    }
  }

  /**
   * Gives a lasso that was started its matching end, but leaves the selection as it was.
   */
  private _stop({ data: { currentTarget, point = this._start } }: InputEvent): void {
    if (this._operation === 'pan') {
      this._interaction.runDecoration('panEnd');
    } else if (this._operation === 'lasso') {
      this._interaction.runDecoration('lassoend', currentTarget, point);
      this._interaction.tell('lassoEnd', point);
    }
    this._finish();
  }

  private _finish(): void {
    this._operation = null;
  }

  private _hits(): Element[] {
    const lasso = this._lasso.getNode();
    // An application's function replaces the measuring and may return several boxes for one data
    // point; otherwise the node's own box is the only one. Without a lasso node there are no hits.
    const ownBoxes = this._interaction.extensionPoint('getBoundingBoxes');

    return lasso
      ? pointsInLasso(getBoundingBox(lasso), this._interaction.mainPlots(), (plot, node) =>
          ownBoxes ? ownBoxes.call(plot, node) : [getBoundingBox(node)],
        )
      : [];
  }
}

export default DragHandlers;
