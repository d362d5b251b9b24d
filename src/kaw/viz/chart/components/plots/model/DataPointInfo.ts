import type { DataContext, SeriesItem } from '../../../../framework/chartmodel/types.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import type { Box } from '../../contracts.ts';
import type { NodeData, NullValue, PointContext, PointNode, WrapperConfig } from '../types.ts';

/** What a plot knows of one data point: its item, what was worked out for it, and its node. */
export class DataPointInfo {
  private readonly _seriesIndex: number;
  private readonly _itemIndex: number;
  private readonly _id: number;
  private _rawData: SeriesItem;
  private _node: PointNode | null = null;
  private _refNode: SVGElement | null = null;
  private _isVisible = true;
  private _position: Box | null = null;
  private _config: WrapperConfig | null = null;
  private _dataId: number | null = null;
  private _data: NodeData | null = null;
  private _dataPointId: number | NullValue | null = null;
  private _onlyOneMndIndex: number | undefined = undefined;

  /** The id counts the points of one plot. */
  constructor(seriesIndex: number, itemIndex: number, rawData: SeriesItem, id: number) {
    this._seriesIndex = seriesIndex;
    this._itemIndex = itemIndex;
    this._rawData = rawData;
    this._id = id;
  }

  /** Makes it ready to be drawn, with the ids that it and its item have. */
  configure(config: WrapperConfig, data: NodeData, onlyOneMndIndex?: number): this {
    this.init(
      config,
      this._id,
      data,
      this._rawData.dp?.id ?? Constants.NULL_VALUE,
      onlyOneMndIndex,
    );
    return this;
  }

  init(
    config: WrapperConfig,
    dataId: number,
    data: NodeData,
    dataPointId: number | NullValue,
    onlyOneMndIndex?: number,
  ): void {
    this._config = config;
    this._dataId = dataId;
    this._data = data;
    this._dataPointId = dataPointId;
    this._onlyOneMndIndex = onlyOneMndIndex;
  }

  /** Forgets what was worked out. The node stays, for the next pass to update. */
  reset(): void {
    this._position = this._config = this._dataId = this._data = this._dataPointId = null;
  }

  getSeriesIndex(): number {
    return this._seriesIndex;
  }

  getItemIndex(): number {
    return this._itemIndex;
  }

  getId(): number {
    return this._id;
  }

  getDataId(): number | null {
    return this._dataId;
  }

  /** Its id in the data model. */
  getDataPointId(): number | NullValue | null {
    return this._dataPointId;
  }

  /** The place of the measure's name among the colour members, where all series share that name. */
  getOnlyOneMndIndex(): number | undefined {
    return this._onlyOneMndIndex;
  }

  getContext(): PointContext | null | undefined {
    return this._config?.ctx;
  }

  getAdditionCtx(): DataContext | undefined {
    return this._config?.additionCtx;
  }

  getRawData(): SeriesItem {
    return this._rawData;
  }

  setRawData(rawData: SeriesItem): this {
    this._rawData = rawData;
    return this;
  }

  getConfig(): WrapperConfig | null {
    return this._config;
  }

  setConfig(config: WrapperConfig): void {
    this._config = config;
  }

  getData(): NodeData | null {
    return this._data;
  }

  setData(data: NodeData): void {
    this._data = data;
  }

  getPosition(): Box | null {
    return this._position;
  }

  setPosition(position: Box | null): this {
    this._position = position;
    return this;
  }

  getNode(): PointNode | null {
    return this._node;
  }

  setNode(node: PointNode | null): this {
    this._node = node;
    return this;
  }

  /** A second node that belongs to the point. */
  getRefNode(): SVGElement | null {
    return this._refNode;
  }

  setRefNode(node: SVGElement | null): this {
    this._refNode = node;
    return this;
  }

  isVisible(): boolean {
    return this._isVisible;
  }

  setVisible(isVisible: boolean): this {
    this._isVisible = isVisible;
    return this;
  }
}

export default DataPointInfo;
