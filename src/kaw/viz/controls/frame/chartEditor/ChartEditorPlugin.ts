/*
 * Opens the chart editor inside the frame's element, blurs what is there already, and clears the
 * blur once the editor reports that it closed. At most one editor is held at a time; a closed one
 * stays referenced until the next opening or the end of the plugin.
 */
import CSSConst from '../../common/constants/CSSConst.ts';
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import ChartEditor from './ChartEditor.ts';
import ChartEditorEvent from './ChartEditorEvent.ts';

const BLUR = `${CSSConst.COMMON_PREFIX}blur`;
/**
 * Upper limit in pixels for the distance from the top, so in a tall frame the editor sits above
 * the middle.
 */
const LOWEST_TOP = 120;

/** Lays the chart editor over the frame of a chart, which blurs meanwhile. */
export class ChartEditorPlugin {
  static {
    className(this, 'kaw.viz.controls.frame.chartEditor.ChartEditorPlugin');
  }

  private readonly _frame$: JQuery<HTMLElement>;
  private readonly _assetFolderPath: string;
  private _editor: ChartEditor | undefined;

  constructor(
    frame$: JQuery<HTMLElement>,
    _frame: unknown,
    uiConfig: { chartEditorAssetFolderPath?: string },
  ) {
    this._frame$ = frame$;
    // An empty path falls back to the default as well, not only a missing one.
    this._assetFolderPath = uiConfig.chartEditorAssetFolderPath || '../src/controls/frame/assets';
  }

  validateSize(): void {
    this._locateChartEditor();
  }

  /** Ends the frame's element, too. */
  destroy(): void {
    this._dropEditor();
    this._frame$.remove();
  }

  _popUpEditor(): void {
    this._dropEditor();
    // Must come before the editor is appended, or the editor would be blurred along with the other
    // children.
    this._frame$.children().addClass(BLUR);
    this._editor = new ChartEditor(createPart('').appendTo(this._frame$), this._assetFolderPath);
    this._editor.addEventListener(ChartEditorEvent.EDITOR_CLOSED, () =>
      this._frame$.children().removeClass(BLUR),
    );
    this._locateChartEditor();
  }

  /**
   * Without an editor nothing is placed. A frame of 800 by 600 with an editor of 400 by 200 gives
   * left 200 and top 120, since the centred top of 200 exceeds the limit; at a height of 300 the
   * top is 50.
   */
  _locateChartEditor(): void {
    const editor$ = this._editor?._dom$;
    const [width, height] = [this._frame$.width() ?? 0, this._frame$.height() ?? 0];
    editor$?.css({
      position: 'absolute',
      left: (width - (editor$.width() ?? 0)) / 2,
      top: Math.min(LOWEST_TOP, (height - (editor$.height() ?? 0)) / 2),
    });
  }

  /**
   * Listeners go first, so nothing that happens during the teardown reaches the plugin. Does
   * nothing when no editor is held.
   */
  private _dropEditor(): void {
    this._editor?.removeAllEventListeners();
    this._editor?._dom$.remove();
    this._editor?.destroy();
    this._editor = undefined;
  }
}
export default ChartEditorPlugin;
