/*
 * Builds a modal-looking dialog with a title, a placeholder picture and buttons for OK and Cancel.
 * Each way of closing ends in one method, which tells the answer first, then that the editor is
 * closed, and then takes the dialog out of the document. The dialog is only detached, so whoever
 * created it still has to remove and destroy it.
 */
import CSSConst from '../../common/constants/CSSConst.ts';
import LangManager from '../../common/managers/LangManager.ts';
import UIControl from '../../common/UIControl.ts';
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import ChartEditorEvent from './ChartEditorEvent.ts';

type Wrapped = JQuery<HTMLElement>;

const { FRAME_PREFIX, COMMON_PREFIX } = CSSConst;
const EDITOR = `${FRAME_PREFIX}editor`;

/** A dialog with a picture of the chart editor, which a host can put in its place. */
export class ChartEditor extends UIControl {
  static {
    className(this, 'kaw.viz.controls.frame.chartEditor.ChartEditor');
  }

  constructor(element: HTMLElement | Wrapped, assetFolderPath: string) {
    super(element);
    const { EDIT_CONFIRMED, EDIT_CANCELED } = ChartEditorEvent;
    // Makes a footer button; the key is looked up once, when the dialog is built.
    const button = (key: string, close: () => void) =>
      createPart(`${EDITOR}-footer-button ${COMMON_PREFIX}button`, 'button')
        .text(LangManager.get(key))
        .on('click', close);
    // Shared by the Cancel button and the close icon, so both give the same answer.
    const cancel = () => this._close(EDIT_CANCELED);

    this._dom$.addClass(EDITOR).append(
      createPart(`${EDITOR}-main ${COMMON_PREFIX}popUp`).append(
        createPart(`${EDITOR}-header`).append(
          createPart('', 'h3').text(LangManager.get('VIZ_FRAME_CHART_EDITOR')),
        ),
        createPart(`${EDITOR}-content`).append(
          createPart(`${EDITOR}-content-img`, 'img').attr({
            src: `${assetFolderPath}/chartEditorPH.png`,
            alt: '',
          }),
        ),
        createPart(`${EDITOR}-footer`).append(
          button('VIZ_COMMON_OK', () => this._close(EDIT_CONFIRMED, {})),
          button('VIZ_COMMON_CANCEL', cancel),
        ),
        createPart(`${COMMON_PREFIX}icon16 ${EDITOR}-close`).on('click', cancel),
      ),
    );
  }

  /**
   * Listeners run while the dialog is still in the document, and get the answer before
   * EDITOR_CLOSED. Only OK passes data, an empty object.
   */
  private _close(answer: string, data?: object): void {
    this._dispatchEvent(new ChartEditorEvent(answer, this, data));
    this._dispatchEvent(new ChartEditorEvent(ChartEditorEvent.EDITOR_CLOSED, this));
    this._dom$.detach();
  }
}
export default ChartEditor;
