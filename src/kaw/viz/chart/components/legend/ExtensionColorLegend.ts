import type { DimensionValue, FieldMetadata } from '../../../framework/chartmodel/types.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import type { Listener } from '../../../framework/common/util/EventDispatch.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import ColorScale from '../../scales/ColorScale.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { LegendOptions } from './BaseLegend.ts';
import ColorLegend from './ColorLegend.ts';

/** What an extension chart tells its legend. */
export interface RawLegendData {
  /** One item for each. */
  data: readonly DimensionValue[];
  /** The chart's palette unless given. */
  color?: readonly string[];
  /** Of the dimension that the values are members of. */
  metadata?: FieldMetadata[];
}

type Registration = [type: string, listener: Listener, scope?: unknown];

/** The colour legend of an extension chart: it lists plain values, and tells the chart of a selection. */
export class ExtensionColorLegend extends ColorLegend {
  static readonly EVENTS: readonly string[] = ['selectionChanged'];

  /** By event, from each listener to its call within its scope. */
  private _listeners = new Map<string, Map<Listener, Listener>>();

  constructor(runtime: Runtime, options: LegendOptions) {
    super(runtime, options);
    runtime
      .eventDispatcher()
      .on('addEventListener.colorLegend', (given: Registration) => this.addEventListener(...given))
      .on('removeEventListener.colorLegend', ([type, listener]: Registration) =>
        this.removeEventListener(type, listener),
      );
    this.initEvent();
  }

  override setData(data: ChartData): this;
  override setData(data: RawLegendData, isRaw: true): this;
  override setData(data: ChartData | RawLegendData, isRaw = false): this {
    return super.setData((isRaw ? this._buildData(data as RawLegendData) : data) as ChartData);
  }

  override render(selection: Selection): void {
    super.render(selection);
    this.registerEvent();
  }

  addEventListener(type: string, listener: Listener, scope?: unknown): void {
    this._listeners.get(type)?.set(listener, listener.bind(scope));
  }

  removeEventListener(type: string, listener: Listener): void {
    this._listeners.get(type)?.delete(listener);
  }

  initEvent(): void {
    this._listeners = new Map(ExtensionColorLegend.EVENTS.map((type) => [type, new Map()]));
  }

  /** Under a name of its own, since the chart's user may listen to the same event. */
  registerEvent(): void {
    this._runtime.eventDispatcher().on('legendSelection.colorLegend', (context) => {
      for (const call of [...(this._listeners.get('selectionChanged')?.values() ?? [])]) {
        call(context);
      }
    });
  }

  override destroy(): void {
    this._listeners.clear();
    super.destroy();
  }

  _buildData({ data, color, metadata: metaData = [] }: RawLegendData): Pick<ChartData, 'color'> {
    const ofChart = this._properties.origin.get<string[] | null>('plotArea.colorPalette');
    const palette =
      [color, ofChart].find((own) => own?.length) ?? Constants.COLOR.KAWColorSingleAxis;
    const domain = data.map((value) => [value]);
    const scale = new ColorScale(domain, palette, { metaData, needRuntimeColorScales: false });
    const rowArray = data.map((value) => Object.assign([value], { mndIndex: -1 }));

    return { color: { scale, metaData, rowArray, values: [[...data]] } };
  }
}

export default ExtensionColorLegend;
