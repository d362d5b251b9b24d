/*
 * Shows a modal dialog with OK and Cancel around either a text field or a fixed question, chosen
 * once in the constructor. `show` stores the subject and opens the modal; a button or the closing
 * of the modal leads to `_answer`, which hides the dialog and raises a `DialogEvent` with the
 * typed text. The dialog elements are kept between showings, so the subject and the text last
 * until the next `show` replaces them.
 */
import CSSConst from '../../common/constants/CSSConst.ts';
import LangManager from '../../common/managers/LangManager.ts';
import UIControl from '../../common/UIControl.ts';
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import openModal from '../../common/views/openModal.ts';
import DialogEvent from './DialogEvent.ts';

type Wrapped = JQuery<HTMLElement>;
type Point = { pageX: number; pageY: number };

const { ANNOTATION_PREFIX: NOTE, COMMON_PREFIX } = CSSConst;

/** The dialog in which a comment is written. Without a text to edit it only asks. */
export class CommentEditorView<Subject = unknown> extends UIControl<DialogEvent> {
  static readonly WIDTH = 497;
  static readonly HEIGHT = 213;

  static {
    className(this, 'kaw.viz.controls.annotation.views.CommentEditorView');
  }

  /** What is being commented on. */
  userData: Subject | undefined;
  private readonly _dialog$ = createPart(`${NOTE}dialog`);
  private readonly _blockLayer$ = createPart(`${NOTE}block-layer`);
  private readonly _field$: Wrapped | undefined;
  /**
   * Closes the open modal. It is set just while the dialog is shown, and `isVisible` goes by that.
   */
  private _end: (() => void) | undefined;

  constructor(element: HTMLElement | Wrapped, question?: string) {
    super(element);
    const button = (key: string, type: string) =>
      createPart(`${NOTE}dialog-button ${COMMON_PREFIX}button`, 'button')
        .text(LangManager.get(key))
        .on('click', () => this._answer(type));

    // Without a question there is a field to type in; with one there is no field, and `comment()`
    // answers an empty string.
    if (question === undefined) {
      this._field$ = createPart(`${NOTE}dialog-text`, 'textarea');
    }
    this._dialog$
      .attr('role', 'dialog')
      .css({ width: CommentEditorView.WIDTH, height: CommentEditorView.HEIGHT })
      .append(
        this._field$ ?? createPart(`${NOTE}dialog-question`).text(question!),
        createPart(`${NOTE}dialog-footer`).append(
          button('VIZ_COMMON_OK', DialogEvent.OK),
          button('VIZ_COMMON_CANCEL', DialogEvent.Cancel),
        ),
      );
  }

  comment(): string {
    return String(this._field$?.val() ?? '');
  }

  /**
   * What the options leave out stays as it was: the former subject, the former text and the former
   * position.
   */
  override show(options?: { userData?: Subject; comment?: string; position?: Point }): this {
    this.userData = options?.userData ?? this.userData;
    if (typeof options?.comment === 'string') {
      this._field$?.val(options.comment);
    }
    // Closes a showing that is still open, since its closing function would otherwise be
    // overwritten and lost.
    this.hide();
    this._end = openModal({
      dialog$: this._dialog$,
      blockLayer$: this._blockLayer$,
      // Closing the modal by its own means counts as Cancel, so listeners hear of that too.
      close: () => this._answer(DialogEvent.Cancel),
    });
    if (options?.position) {
      this.setPos(options.position);
    }
    // An element takes the focus only when it is in the page, so this comes after the opening.
    this._field$?.trigger('focus');
    return this;
  }

  /**
   * Raises no event, and does nothing when the dialog is already hidden.
   */
  override hide(): this {
    this._end?.();
    this._end = undefined;
    return this;
  }

  private _answer(type: string): void {
    // Hidden before the event goes out, so a listener may call `show` again without having that
    // showing closed here.
    this.hide();
    this._dispatchEvent(new DialogEvent(type, this, { comment: this.comment() }));
  }

  /** Centres it on the point of the page. */
  setPos({ pageX, pageY }: Point): void {
    // With the fixed size of 497 by 213, the point 600, 300 gives left 351.5 and top 193.5.
    this._dialog$.css({
      position: 'absolute',
      left: pageX - CommentEditorView.WIDTH / 2,
      top: pageY - CommentEditorView.HEIGHT / 2,
    });
  }

  isVisible(): boolean {
    return !!this._end;
  }

  /** The element that it belongs to is another's. */
  override destroy(): void {
    this.removeAllEventListeners();
    this.hide();
    this._blockLayer$.remove();
    this._dialog$.remove();
  }
}
export default CommentEditorView;
