/*
 * Holds one comment and converts it to and from the plain record that is saved. The two dimensions
 * and the series make up `key()`, by which `Comments` groups comments and matches them to drawn
 * data points. The accessors read without an argument and write with one, answering the comment
 * itself so that writes can be chained, as `fromJSON` does.
 */
import LangManager from '../../common/managers/LangManager.ts';
import className from '../../common/utils/className.ts';

export interface CommentJSON {
  dimension: string;
  dimension2: string | null;
  series: string;
  createTime: string;
  text: string;
}

/** A note on a data point, which is known by its members and its measure. */
export class Comment {
  static {
    className(this, 'kaw.viz.controls.annotation.models.Comment');
  }

  private _dimension: string;
  private _dimension2: string | null;
  private _series: string;
  /**
   * A new comment starts with this language text; `fromJSON` overwrites it with the saved value.
   */
  private _createTime = LangManager.get('VIZ_ANNOTATION_COMMENT');
  private _text = '';

  constructor(dimension: string, dimension2: string | null, series: string) {
    this._dimension = dimension;
    this._dimension2 = dimension2;
    this._series = series;
  }

  /**
   * A missing time or text becomes an empty string, so both fields hold strings after loading.
   */
  static fromJSON({ dimension, dimension2, series, createTime, text }: CommentJSON): Comment {
    return new Comment(dimension, dimension2, series)
      .createTime(String(createTime ?? ''))
      .text(String(text ?? ''));
  }

  toJSON(): CommentJSON {
    return {
      dimension: this._dimension,
      dimension2: this._dimension2,
      series: this._series,
      createTime: this._createTime,
      text: this._text,
    };
  }

  /** The same for all comments of a data point. */
  key(): string {
    // As JSON the parts stay apart whatever they contain, and a null second dimension differs from
    // the text "null": `["A",null,"S"]` against `["A","null","S"]`.
    return JSON.stringify([this._dimension, this._dimension2, this._series]);
  }

  dimension(): string;
  dimension(dimension: string): this;
  /**
   * Changing this, the second dimension or the series changes `key()`, while `Comments` keeps the
   * comment under the key it had when filed.
   */
  dimension(...given: [] | [string]) {
    if (given.length === 0) {
      return this._dimension;
    }
    [this._dimension] = given;
    return this;
  }

  dimension2(): string | null;
  dimension2(dimension2: string | null): this;
  /**
   * The number of arguments decides between reading and writing, so `dimension2(null)` writes null
   * and does not read.
   */
  dimension2(...given: [] | [string | null]) {
    if (given.length === 0) {
      return this._dimension2;
    }
    [this._dimension2] = given;
    return this;
  }

  series(): string;
  series(series: string): this;
  series(...given: [] | [string]) {
    if (given.length === 0) {
      return this._series;
    }
    [this._series] = given;
    return this;
  }

  createTime(): string;
  createTime(createTime: string): this;
  createTime(...given: [] | [string]) {
    if (given.length === 0) {
      return this._createTime;
    }
    [this._createTime] = given;
    return this;
  }

  text(): string;
  text(text: string): this;
  text(...given: [] | [string]) {
    if (given.length === 0) {
      return this._text;
    }
    [this._text] = given;
    return this;
  }
}
export default Comment;
