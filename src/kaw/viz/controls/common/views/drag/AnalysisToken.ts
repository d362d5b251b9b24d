import interactions from '../../../../../ui/dom/interactions.ts';
import type AnalysisObject from '../../feeds/AnalysisObject.ts';
import UIControl from '../../UIControl.ts';
import className from '../../utils/className.ts';
import Utils from '../../utils/Utils.ts';
import DropAction, { type DropActionName } from './DropAction.ts';

type Wrapped = JQuery<HTMLElement>;
type DragInfo = { position: JQuery.Coordinates; offset: JQuery.Coordinates };

const ACTION = 'kaw.viz.controls.analysisDrag.action';

/** One drag of an analysis object. Its source and the places below the pointer meet only in it. */
export class AnalysisToken extends UIControl {
  static {
    className(this, 'kaw.viz.controls.common.views.drag.AnalysisToken');
  }

  // what is triggered on the moving element
  static readonly DRAG_EVENT = 'kaw.viz.controls.analysisDrag.events.drag';
  static readonly ACTION_EVENT = 'kaw.viz.controls.analysisDrag.events.dropAction';

  analysisObject: AnalysisObject;
  /** Further objects of the source. */
  backupAOs: readonly AnalysisObject[] | undefined;
  /** The feed that gives the object up, if it stands on a shelf. */
  sourceFeedId: string | undefined;
  /** The place that has taken the object has taken it off its feed as well. */
  hasLeftSource = false;

  /** What moves with the pointer. */
  readonly _domHelper$: Wrapped;
  readonly _domDraggable$: Wrapped;
  _defaultAction: DropActionName = DropAction.DENY;
  private _dropTarget: Element | null | undefined;

  constructor(
    moving: HTMLElement | Wrapped,
    source: HTMLElement | Wrapped | undefined,
    object: AnalysisObject,
  ) {
    super(moving, source);
    this._domHelper$ = interactions(moving as HTMLElement);
    this._domDraggable$ = interactions(source as HTMLElement);
    this.analysisObject = object;
    this._followPointer();
    this.playDefaultAction();
  }

  /** The present action stays until this one is played. */
  defaultAction(): DropActionName;
  defaultAction(action: DropActionName): this;
  defaultAction(action?: DropActionName) {
    if (!action) {
      return this._defaultAction;
    }
    this._defaultAction = action;
    return this;
  }

  /** What would happen if the object were dropped now. */
  currentAction(): DropActionName;
  currentAction(action: DropActionName): this;
  currentAction(action?: DropActionName) {
    if (!action) {
      return this._domHelper$.data(ACTION);
    }
    this._domHelper$.data(ACTION, action);
    this._domHelper$.triggerHandler(AnalysisToken.ACTION_EVENT, [action]);
    return this;
  }

  playDefaultAction(): void {
    this.currentAction(this._defaultAction);
  }

  /** The place that the pointer is over, if that takes part. Null clears it. */
  dropTarget(): Element | undefined;
  dropTarget(target: Element | null): this;
  dropTarget(...given: [] | [Element | null]) {
    if (given.length === 0) {
      return this._dropTarget ?? undefined;
    }
    [this._dropTarget] = given;
    return this;
  }

  /** Hook for tokens that can show why a place refuses them. */
  showWarn(_message: string): void {}

  /** What is dropped now does not fly back, and its drag ends within the drop. */
  killRevertAnimation(): void {
    const source$ = this._domDraggable$;
    // its shelf may have been drawn anew during the drag
    if (!source$.draggable('instance')) {
      return;
    }
    const revert = source$.draggable('option', 'revert');
    source$.draggable('option', 'revert', false);
    Utils.defer(() => {
      try {
        source$.draggable('option', 'revert', revert);
      } catch {
        // the source is gone by now
      }
    });
  }

  /** The moving element goes by the page, wherever in the document it stands. */
  private _followPointer(): void {
    const source$ = this._domDraggable$;
    const onDrag = (event: { pageX?: number; pageY?: number }, info: DragInfo) => {
      Object.assign(info.position, { top: info.offset.top, left: info.offset.left });
      this._domHelper$.triggerHandler(AnalysisToken.DRAG_EVENT, [event.pageX, event.pageY]);
    };
    const onStop = () => {
      source$.off('drag', onDrag).off('dragstop', onStop);
    };
    source$.on('drag', onDrag).on('dragstop', onStop);
  }
}
export default AnalysisToken;
