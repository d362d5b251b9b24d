/*
 * Bundles an id, a type, a data point, a style and contents into one record that can be changed.
 * AnnotationControl reads the data point from it to ask for its position. Values are stored by
 * reference and unchecked, and a write raises no event, so holders of an item must read it again
 * to notice a change.
 */
import type { DataPoint } from '../common/chartContents.ts';
import className from '../common/utils/className.ts';

/** A data point of the chart, as the frame tells of it. */
export interface DataContext {
  context: DataPoint;
}

/** A note on a data point. Each accessor reads without an argument, and writes with one. */
export class AnnotationItem {
  static {
    className(this, 'kaw.viz.controls.annotationcontrol.AnnotationItem');
  }

  private _id: string;
  private _type: string;
  private _dataContext: DataContext;
  private _style: unknown;
  private _contents: unknown;

  constructor(
    id: string,
    type: string,
    dataContext: DataContext,
    style: unknown,
    contents: unknown,
  ) {
    this._id = id;
    this._type = type;
    this._dataContext = dataContext;
    this._style = style;
    this._contents = contents;
  }

  id(): string;
  id(id: string): void;
  id(...given: [] | [string]) {
    if (given.length === 0) {
      return this._id;
    }
    [this._id] = given;
    return undefined;
  }

  type(): string;
  type(type: string): void;
  type(...given: [] | [string]) {
    if (given.length === 0) {
      return this._type;
    }
    [this._type] = given;
    return undefined;
  }

  dataContext(): DataContext;
  dataContext(dataContext: DataContext): void;
  dataContext(...given: [] | [DataContext]) {
    if (given.length === 0) {
      return this._dataContext;
    }
    [this._dataContext] = given;
    return undefined;
  }

  style(): unknown;
  style(style: unknown): void;
  style(...given: [] | [unknown]) {
    if (given.length === 0) {
      return this._style;
    }
    [this._style] = given;
    return undefined;
  }

  contents(): unknown;
  contents(contents: unknown): void;
  /**
   * As undefined is a possible value of the contents, the count of arguments has to tell the two
   * uses apart: contents() reads, while contents(undefined) overwrites what was there.
   */
  contents(...given: [] | [unknown]) {
    if (given.length === 0) {
      return this._contents;
    }
    [this._contents] = given;
    return undefined;
  }
}
export default AnnotationItem;
