/*
 * Joins the drawn comments of a chart with the dialog in which new ones are written. `addComment`
 * works out the data point and opens the editor with it as `userData`; when the editor reports OK,
 * `_write` turns the text into a `Comment` and hands it to `Comments`, which files and draws it.
 * Chart data, size, redrawing, saving and loading are passed on to `Comments`, so `setChartInfo`
 * has to come before `redraw` or `addComment` for points to be resolved against the present chart.
 */
import encodeXML from '../../../base/security/encodeXML.ts';
import type { DataPoint, PointContext } from '../common/chartContents.ts';
import GlobalConfig from '../common/config/GlobalConfig.ts';
import type { Saved, UIConfig } from '../common/records.ts';
import className from '../common/utils/className.ts';
import VizControlBase from '../common/VizControlBase.ts';
import Comment from './models/Comment.ts';
import CommentEditorView from './views/CommentEditorView.ts';
import type { ChartInfo } from './views/Comments.ts';
import Comments from './views/Comments.ts';
import DialogEvent from './views/DialogEvent.ts';
import type { PathInfo } from './views/pathInfo.ts';

type Wrapped = JQuery<HTMLElement>;

/** The comments that users write on the data points of a chart. */
export class Annotation extends VizControlBase {
  static {
    className(this, 'kaw.viz.controls.annotation.Annotation');
  }

  /**
   * Field initialisers run after `super()` returns, so `_dom$` has to be set by the base
   * constructor.
   */
  private readonly _comments = new Comments(this._dom$);
  private readonly _editor = new CommentEditorView<PathInfo>(this._dom$);
  private _popupLayer$: Wrapped | undefined;

  constructor(element: HTMLElement | Wrapped, uiConfig?: UIConfig) {
    super(
      element,
      uiConfig ?? GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_ANNOTATION),
    );
    this._comments.needConfirm = this._uiConfig.needConfirm === true;
    // Cancel has no listener here, so a text that is cancelled goes nowhere.
    this._editor.addEventListener(DialogEvent.OK, ({ data }) => this._write(data.comment));
  }

  /** Over this the editor is centred. */
  popupLayer(layer$: Wrapped): void {
    this._popupLayer$ = layer$;
  }

  setChartInfo(info: ChartInfo): void {
    this._comments.setChartInfo(info);
  }

  override _validateSize(): void {}

  validateSize(width: number, height: number): void {
    this._comments.size({ width, height });
  }

  clean(): void {
    this._comments.clean();
  }

  /** The chart is drawn anew after this. */
  feedsChanged(): void {
    this._comments.clean();
  }

  redraw(): void {
    this._comments.redraw();
  }

  /** Asks for the text of a comment on the first selected data point. */
  addComment(selection?: readonly DataPoint[] | null): void {
    // An empty or missing selection ends here without a dialog. A point may carry its context in
    // `ctx`, as one or as a list, or be the context itself: `[{ ctx: [a, b] }]` leads to `a`.
    const [point] = selection ?? [];
    const [context] = [point?.ctx ?? (point as PointContext | undefined)].flat();
    if (!context) {
      return;
    }
    // A popup layer that is unset or has no width cannot be centred on, so the frame stands in for
    // it.
    const area$ = this._popupLayer$?.width() ? this._popupLayer$ : this._dom$;
    const { left = 0, top = 0 } = area$.offset() ?? {};
    const pageX = left + (area$.width() ?? 0) / 2;
    const pageY = top + (area$.height() ?? 0) / 2;
    this._editor.show({
      userData: this._comments.infoOf(context),
      comment: '',
      position: { pageX, pageY },
    });
  }

  save(): Saved {
    return this._comments.commentsMap2Json();
  }

  load(saved: Saved): void {
    // Loading replaces what was there. Without the reset the saved comments would be added to the
    // present ones, as `_file` appends.
    this._comments.reset();
    this._comments.json2CommentsMap(saved);
    this._comments.redraw();
  }

  /** The element is that of the frame. */
  override destroy(): void {
    this.disconnect();
    this.removeAllEventListeners();
    this._comments.destroy();
    this._editor.destroy();
  }

  /** What was typed is text, and no markup. */
  private _write(text: string): void {
    // `addComment` sets `userData` before the dialog opens, so it is there by the time OK arrives.
    const { dimension, dimension2, series } = this._editor.userData!;
    // Each line is encoded before the joining, so that the `<br>` between them stays markup. A
    // text of nothing but white space adds no comment.
    if (text.trim()) {
      this._comments.add(
        new Comment(dimension, dimension2, series).text(
          text.split('\n').map(encodeXML).join('<br>'),
        ),
      );
    }
  }
}
export default Annotation;
