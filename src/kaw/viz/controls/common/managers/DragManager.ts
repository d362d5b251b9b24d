import jQuery from '../../../../ui/dom/jQuery.ts';
import type AnalysisObject from '../feeds/AnalysisObject.ts';
import className from '../utils/className.ts';
import AnalysisToken from '../views/drag/AnalysisToken.ts';

/** What a drag tells of itself. */
export interface DragInfo {
  /** What moves with the pointer. */
  helper: JQuery<HTMLElement>;
}

type Source = HTMLElement | JQuery<HTMLElement>;

const KEY = 'kaw.viz.controls.reserved.draggableFeeding';
let instance: DragManager | undefined;

/** Makes elements sources of analysis objects, and hands out the token of a drag. */
export class DragManager {
  /** Places for drops accept elements of this class. */
  static readonly DRAGGABLE_CLASS_ANALYSIS = 'viz-controls-common-analysisDraggable';
  static readonly _KEY_ANALYSIS = `${KEY}.analysisObject`;
  static readonly _KEY_BACKUPAOS = `${KEY}.backupAnalysisObjects`;
  static readonly _KEY_TOKEN = `${KEY}.analysisToken`;
  static readonly _KEY_DRAGGABLE = `${KEY}.domDraggable`;

  static {
    className(this, 'kaw.viz.controls.common.managers.DragManager');
  }

  static instance(): DragManager {
    return (instance ??= new DragManager());
  }

  static enableDraggableFeeding(
    source: Source,
    object: AnalysisObject,
    furtherObjects?: readonly AnalysisObject[],
  ): void {
    jQuery(source as HTMLElement)
      .off('dragstart', DragManager._feedingDragStartHandler)
      .on('dragstart', DragManager._feedingDragStartHandler)
      .addClass(DragManager.DRAGGABLE_CLASS_ANALYSIS)
      .data(DragManager._KEY_ANALYSIS, object)
      .data(DragManager._KEY_BACKUPAOS, furtherObjects ?? null);
  }

  static disableDraggableFeeding(source: Source): void {
    jQuery(source as HTMLElement)
      .off('dragstart', DragManager._feedingDragStartHandler)
      .removeClass(DragManager.DRAGGABLE_CLASS_ANALYSIS)
      .removeData([DragManager._KEY_ANALYSIS, DragManager._KEY_BACKUPAOS]);
  }

  /** What moves with the pointer: an element for the object that the source holds. */
  static getDefaultHelper(source: Source): HTMLElement | null {
    const source$ = jQuery(source as HTMLElement);
    const object = source$.data(DragManager._KEY_ANALYSIS) as AnalysisObject | undefined;
    if (!object) {
      return null;
    }
    const moving$ = jQuery<HTMLElement>('<div></div>');
    const token = new AnalysisToken(moving$, source$, object);
    token.backupAOs = source$.data(DragManager._KEY_BACKUPAOS) ?? undefined;
    moving$.data(DragManager._KEY_TOKEN, token);
    return moving$[0];
  }

  static _feedingDragStartHandler(
    this: HTMLElement,
    event: { target: HTMLElement },
    info?: { helper: JQuery<HTMLElement> },
  ): void {
    const source$ = jQuery(event.target);
    // the browser has an event of this name too, without what moves
    info?.helper
      .data(DragManager._KEY_ANALYSIS, source$.data(DragManager._KEY_ANALYSIS))
      .data(DragManager._KEY_DRAGGABLE, event.target);
  }

  /** The same for all who ask during one drag. */
  getAnalysisToken(moving$: JQuery<HTMLElement>): AnalysisToken | null {
    const present = moving$.data(DragManager._KEY_TOKEN) as AnalysisToken | undefined;
    const object = moving$.data(DragManager._KEY_ANALYSIS) as AnalysisObject | undefined;
    if (present || !object) {
      return present ?? null;
    }
    const token = new AnalysisToken(moving$, moving$.data(DragManager._KEY_DRAGGABLE), object);
    moving$.data(DragManager._KEY_TOKEN, token);
    return token;
  }
}
export default DragManager;
