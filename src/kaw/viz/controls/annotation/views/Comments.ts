/*
 * Files comments by data point and draws each group as a box, joined to its point by a line and an
 * arrow. `_comments` and `commentsPositionMap` outlive the drawing, while `_drawn` describes just
 * what is on the layer now and is emptied by `clean`. Drawing goes from `redraw` or `add` through
 * `_drawComment`, which finds the element for a key, makes the box if needed and fills it.
 * Dragging and removing change the stored state first and then raise an `AnnotationEvent`.
 * `setChartInfo` only stores the chart, so a `redraw` has to follow it.
 */
import dragByFinger from '../../../../ui/dom/dragByFinger.ts';
import interactions from '../../../../ui/dom/interactions.ts';
import type CrosstableDataset from '../../../api/data/CrosstableDataset.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import type { ChartData, DataPoint, PointContext } from '../../common/chartContents.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import EventDispatcher from '../../common/EventDispatcher.ts';
import LangManager from '../../common/managers/LangManager.ts';
import type { Saved } from '../../common/records.ts';
import createPart from '../../common/utils/createPart.ts';
import Utils from '../../common/utils/Utils.ts';
import VizUtils from '../../common/utils/VizUtils.ts';
import menuItemTable from '../../contextmenu/menuItemTable.ts';
import AnnotationEvent from '../AnnotationEvent.ts';
import Comment, { type CommentJSON } from '../models/Comment.ts';
import CommentEditorView from './CommentEditorView.ts';
import commentConnector from './commentConnector.ts';
import commentItem from './commentItem.ts';
import DialogEvent from './DialogEvent.ts';
import pathInfo, { type PathInfo } from './pathInfo.ts';

type Wrapped = JQuery<HTMLElement>;
type Position = { left: number; top: number };
/**
 * Elements of the present chart by the key of the comments that belong to them.
 */
type DataPoints = ReadonlyMap<string, Element>;

export interface ChartInfo {
  vizType: string | null;
  vizData: ChartData | null;
}

/** What is drawn for the comments of one data point. */
interface Drawn {
  box$: Wrapped;
  line$: Wrapped;
  arrow$: Wrapped;
  point: Element;
}

const { ANNOTATION_PREFIX: NOTE, PREFIX } = CSSConst;
const [WIDTH, ITEM_GAP] = [160, 4];
const OWN_MEMBERS = ['needConfirm', 'commentsPositionMap'];

/**
 * Draws the comments of a chart beside their data points, in boxes that can be moved. A comment whose
 * point the present chart does not show waits for one that does.
 */
export class Comments extends EventDispatcher {
  static readonly Event_DragComment = AnnotationEvent.DRAG_COMMENT;
  static readonly Event_RemoveComment = AnnotationEvent.REMOVE_COMMENT;

  needConfirm = false;
  /** By comment and chart type, where the user has left the boxes. */
  commentsPositionMap = new Map<string, Record<string, Position>>();
  private readonly _frame$: Wrapped;
  private readonly _comments = new Map<string, Comment[]>();
  /**
   * An entry here must match elements on the layer. A stale one would make `_drawComment` fill a
   * box that is no longer in the page.
   */
  private readonly _drawn = new Map<string, Drawn>();
  private readonly _confirmation: CommentEditorView<Comment>;
  private readonly _layer$ = createPart(`${NOTE}comments`).attr('id', 'comments-parent');
  private _chartInfo: ChartInfo = { vizType: null, vizData: null };

  constructor(frame$: Wrapped) {
    super();
    this._frame$ = frame$;
    // The question makes this a dialog without a text field. Its `userData` is the comment that
    // may be removed.
    this._confirmation = new CommentEditorView(
      frame$,
      LangManager.get('VIZ_ANNOTATION_REMOVE_QUESTION'),
    );
    this._confirmation.addEventListener(DialogEvent.OK, () =>
      this._onRemoveComment(this._confirmation.userData),
    );
  }

  setChartInfo(info: ChartInfo): void {
    this._chartInfo = info;
  }

  /** The data point that a selection of the chart names. */
  infoOf(context?: PointContext | null): PathInfo {
    const table = this._chartInfo.vizData as Partial<CrosstableDataset> | null;
    // The path is taken from the context where it has one, else the context itself is read as a
    // path. Without chart data the table is empty.
    return pathInfo(context?.path ?? context ?? {}, table?.data?.() ?? {});
  }

  add(comment: Comment): void {
    // The comment is filed first, because `_drawComment` draws whatever the list under the key
    // holds.
    this._drawComment(this._file(comment));
  }

  redraw(): void {
    // The old drawing goes even when nothing may be drawn anew, as with a chart type that takes no
    // comments or with fake data.
    this.clean();
    const { vizType, vizData } = this._chartInfo;
    const isShown = menuItemTable.supports('comment', vizType) && !VizUtils.hasFakeData(vizData);
    if (isShown && this._comments.size > 0) {
      // The points are looked up once for all keys; left to its default, `_drawComment` would
      // search the chart again for each.
      const points = this._dataPoints();
      for (const key of this._comments.keys()) {
        this._drawComment(key, points);
      }
    }
  }

  /** The chart is about to change. */
  clean(): void {
    // Comments and the places of their boxes are kept, so that `redraw` can bring the boxes back.
    this._drawn.clear();
    this._initDIV().empty();
  }

  size(css?: JQuery.PlainObject): void {
    if (css) {
      this._initDIV().css(css);
    }
    // The middle moves with the size of the layer, so an open question is centred again.
    if (this._confirmation.isVisible()) {
      this._confirmation.setPos(this._middle());
    }
  }

  /** Packages can name a data point otherwise than `Comment` does. */
  json2CommentsMap(json: Saved): void {
    // Leads from the name in the package to the key computed here. Positions saved under the name
    // `p1` thus end up under, say, `["A",null,"S"]`, where `_initCommentUI` looks for them. A name
    // without comments keeps its positions under itself.
    const keys = new Map<string, string>();
    for (const [name, records] of Object.entries(json)) {
      if (!OWN_MEMBERS.includes(name) && Array.isArray(records)) {
        for (const record of records as CommentJSON[]) {
          keys.set(name, this._file(Comment.fromJSON(record)));
        }
      }
    }
    // Anything but the boolean `true` turns the question off, a missing value included.
    this.needConfirm = json.needConfirm === true;
    this.commentsPositionMap = new Map(
      Object.entries(json.commentsPositionMap ?? {}).map(([name, positions]) => [
        keys.get(name) ?? name,
        readPositions(positions),
      ]),
    );
  }

  /** Plain records, which a host may keep as they are. */
  commentsMap2Json(): Saved {
    // The two settings come after the comments in the same object, under the names that
    // `OWN_MEMBERS` keeps from being read as comments.
    return {
      ...Object.fromEntries(
        [...this._comments].map(([key, comments]) => [key, comments.map((one) => one.toJSON())]),
      ),
      needConfirm: this.needConfirm,
      commentsPositionMap: Utils.clone(Object.fromEntries(this.commentsPositionMap)),
    };
  }

  /** Forgets all comments. */
  reset(): void {
    // The positions and `needConfirm` stay; `json2CommentsMap` replaces those.
    this._comments.clear();
    this.clean();
  }

  destroy(): void {
    this.removeAllEventListeners();
    this._confirmation.destroy();
    this._layer$.remove();
  }

  /** Answers the key of its data point. */
  private _file(comment: Comment): string {
    const key = comment.key();
    const comments = this._comments.get(key);
    if (comments) {
      comments.push(comment);
    } else {
      this._comments.set(key, [comment]);
    }
    return key;
  }

  // drawing

  /** By the key of the comments on them. */
  private _dataPoints(): DataPoints {
    const points = new Map<string, Element>();
    for (const element of this._frame$.find('.v-datapoint').toArray()) {
      for (const context of contextsOf(element)) {
        const { dimension, dimension2, series } = this.infoOf(context);
        // Made by way of a `Comment`, so that the key has the very form under which comments are
        // filed.
        const key = new Comment(dimension, dimension2, series).key();
        // If several elements stand for the same point, the first in the document gets the line.
        if (!points.has(key)) {
          points.set(key, element);
        }
      }
    }
    return points;
  }

  _drawComment(key: string, points = this._dataPoints()): void {
    const comments = this._comments.get(key) ?? [];
    // Without comments or without a point in this chart there is nothing to show, so a box left
    // from before is removed. The comments themselves stay filed.
    const point = comments.length > 0 ? points.get(key) : undefined;
    if (!point) {
      this._removeCommentUI(key);
      return;
    }
    const drawn = this._drawn.get(key) ?? this._initCommentUI(key, point);
    // A box that is used again may have been tied to another element, and the line has to lead to
    // the present one.
    drawn.point = point;
    this._addCommentUI(drawn, comments);
  }

  _removeCommentUI(key: string): void {
    // A key with nothing drawn gives three undefined parts, which the loop passes over.
    const { box$, line$, arrow$ } = this._drawn.get(key) ?? {};
    for (const part$ of [box$, line$, arrow$]) {
      part$?.remove();
    }
    this._drawn.delete(key);
  }

  /** Each view of the chart has a holder of its own. Before the first one the layer stands nowhere. */
  _initDIV(): Wrapped {
    // When a new view has replaced the holder, the layer is no longer in the document and is put
    // into the first holder found.
    if (!this._layer$[0].isConnected) {
      this._frame$.find(`.${PREFIX}chart-holder`).first().append(this._layer$);
    }
    return this._layer$;
  }

  /** A box beside its data point, or where the user has left it in charts of this type. */
  _initCommentUI(key: string, point: Element): Drawn {
    const layer$ = this._initDIV();
    const drawn: Drawn = {
      box$: createPart(`${NOTE}comment`).css('width', WIDTH),
      line$: createPart(`${NOTE}line`),
      arrow$: createPart(`${NOTE}arrow`),
      point,
    };
    const { box$ } = drawn;
    // boxes lie above all lines
    layer$.prepend(drawn.arrow$, drawn.line$).append(box$);
    // A place that the user chose counts for the chart type it was chosen in; with other types the
    // box starts beside its point.
    box$
      .css(
        this.commentsPositionMap.get(key)?.[this._chartInfo.vizType ?? ''] ??
          this._firstPlace(point),
      )
      .on('contextmenu', (event) => event.stopPropagation())
      .on('click', (event) => {
        event.stopPropagation();
        // The last child is painted on top among overlapping siblings, so a clicked box moves to
        // the end. One already there is not inserted again.
        if (box$[0] !== layer$[0].lastElementChild) {
          layer$.append(box$);
        }
      });
    // Runs for each step of a drag and at its end, so the line keeps up with the box and the
    // stored place is the final one.
    const follow = (event: { stopPropagation(): void }) => {
      event.stopPropagation();
      this._moved(key, drawn);
    };
    interactions(box$[0]).draggable({ containment: layer$[0], drag: follow, stop: follow });
    dragByFinger(box$);
    this._drawn.set(key, drawn);
    return drawn;
  }

  _addCommentUI(drawn: Drawn, comments: readonly Comment[]): void {
    const { box$ } = drawn;
    const layer = this._initDIV()[0].getBoundingClientRect();
    // The items are built anew from the list, while resize handles, which are no comments, remain.
    box$.children().not('.ui-resizable-handle').remove();
    box$.append(
      ...comments.map((comment) =>
        commentItem(comment, () => this._askToRemove(comment)).css('margin-bottom', ITEM_GAP),
      ),
    );
    // Keeps the box within the layer. In a layer 500 wide a box of 160 may have left at most 340,
    // so 400 becomes 340. If the layer is narrower than the box, the limit is negative and counts
    // as 0.
    const clamp = (value: number, most: number) => Math.min(Math.max(value, 0), Math.max(most, 0));
    const { left, top } = positionOf(box$);
    // The size is measured after the items are in, since they determine the height.
    box$.css({
      left: clamp(left, layer.width - (box$.outerWidth() ?? 0)),
      top: clamp(top, layer.height - (box$.outerHeight() ?? 0)),
    });
    // Comes last, as the line starts from where the box finally stands.
    this._connect(drawn);
  }

  private _connect({ box$, line$, arrow$, point }: Drawn): void {
    // Both rectangles are measured afresh on each call, so they fit the scroll position and the
    // place of the box at that moment.
    const [box, layer] = [box$[0], this._initDIV()[0]].map((one) => one.getBoundingClientRect());
    commentConnector.draw(line$, arrow$, box, commentConnector.anchorOf(point), layer);
  }

  private _firstPlace(point: Element): Position {
    const anchor = commentConnector.anchorOf(point);
    const layer = this._initDIV()[0].getBoundingClientRect();
    // An anchor 10 wide counts as 40. In the left sector the box then starts 190 before the left
    // edge of the anchor, elsewhere 40 after it, and 80 above in both cases. The result may lie
    // outside the layer; `_addCommentUI` corrects that.
    const away = Math.max(anchor.width, 40);
    const side = commentConnector.isLeftSector(point) ? -away - 150 : away;
    return { left: anchor.left - layer.left + side, top: anchor.top - layer.top - 80 };
  }

  private _moved(key: string, drawn: Drawn): void {
    const type = this._chartInfo.vizType ?? '';
    const position = { [type]: positionOf(drawn.box$) };
    this._connect(drawn);
    // Places for other chart types are carried over, and just the one for the present type is
    // replaced.
    this.commentsPositionMap.set(key, { ...this.commentsPositionMap.get(key), ...position });
    this._raise(Comments.Event_DragComment, this._comments.get(key));
  }

  // removing

  _onRemoveComment(comment?: Comment): void {
    const key = comment?.key() ?? '';
    const comments = this._comments.get(key);
    // Goes by identity, because several comments can share a key and even a text. A comment that
    // is no longer filed, or none at all, changes nothing and raises no event.
    if (comment && comments?.includes(comment)) {
      this._comments.set(
        key,
        comments.filter((other) => other !== comment),
      );
      // An emptied list stays under its key, and `_drawComment` then takes the box, line and arrow
      // away. The event follows after that, so listeners find the comment gone.
      this._drawComment(key);
      this._raise(Comments.Event_RemoveComment, comment);
    }
  }

  private _askToRemove(comment: Comment): void {
    if (this.needConfirm) {
      // The removal waits for OK, when the listener from the constructor reads the comment back
      // from `userData`.
      this._confirmation.show({ userData: comment, position: this._middle() });
    } else {
      this._onRemoveComment(comment);
    }
  }

  private _middle(): { pageX: number; pageY: number } {
    const layer$ = this._initDIV();
    const { left = 0, top = 0 } = layer$.offset() ?? {};
    return {
      pageX: left + (layer$.width() ?? 0) / 2,
      pageY: top + (layer$.height() ?? 0) / 2,
    };
  }

  private _raise(type: string, data: unknown): void {
    this._dispatchEvent(new AnnotationEvent(type, this, data));
  }
}
export default Comments;

/** A box shows several values, each with a context of its own. */
function contextsOf(element: Element): PointContext[] {
  const datum = DataGraphics.getContext(element) as DataPoint | DataPoint[] | undefined;
  // Data and contexts may each be one or a list: `[{ ctx: [a, b] }, { ctx: c }]` gives `[a, b,
  // c]`. An element without data gives an empty list.
  return [datum]
    .flat()
    .flatMap((one) => [one?.ctx].flat())
    .filter((one) => !!one);
}

/** By chart type, as they come with a saved chart. */
function readPositions(saved: unknown): Record<string, Position> {
  // Whatever is no number becomes 0: `{ left: '12' }` is read as left 12 and top 0, and a null
  // place as 0 and 0.
  return Object.fromEntries(
    Object.entries((saved ?? {}) as Record<string, Partial<Position> | null>).map(
      ([type, place]) => [type, { left: Number(place?.left) || 0, top: Number(place?.top) || 0 }],
    ),
  );
}

function positionOf(box$: Wrapped): Position {
  // Computed styles are texts: `12.5px` gives 12.5, and `auto` gives 0.
  const [left, top] = ['left', 'top'].map((name) => Number.parseFloat(box$.css(name)) || 0);
  return { left, top };
}
