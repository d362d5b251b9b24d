/*
 * Prepares a chart view's dock layout and finishes it afterwards. `configure` must run before the
 * algorithm, since it writes each child's size limits and position and then the total size and
 * paddings into the configuration. `complete` takes the resulting boxes, keyed by child name,
 * sizes and lays out the plot container, and may then correct the boxes in place.
 */
import Constants from '../../framework/common/util/Constants.ts';
import XYContainer from '../components/container/XYContainer.ts';
import type {
  ChartPaddingInfo,
  Child,
  LayoutResult,
  Position,
  RenderOptions,
} from '../components/contracts.ts';
import Edges from '../layout/Edges.ts';
import type ChartView from './ChartView.ts';

const LEGEND_GROUP = Constants.LEGEND_GROUP.KEY;

/** What a chart view does before and after its dock layout has run. */
export class ViewLayout {
  private readonly _view: ChartView;

  constructor(view: ChartView) {
    this._view = view;
  }

  /** Takes sizes, paddings and the children's places from the settings. */
  configure(): void {
    const view = this._view;
    const { width, height } = view.getSize();
    const paddings = view.calculatePaddingInPX(view._properties, width, height);

    for (const [name, child] of view._children) {
      this._refreshOption(name, child);
    }
    view._layoutAlgorithm?.config.set({
      totalWidth: width,
      totalHeight: height,
      padding: paddings.propertyPaddingInPX,
      paddingTop: paddings.propertyPaddingTopInPX,
      paddingRight: paddings.propertyPaddingRightInPX,
      paddingBottom: paddings.propertyPaddingBottomInPX,
      paddingLeft: paddings.propertyPaddingLeftInPX,
    });
  }

  /** Publishes the paddings, which the axes read, and lays out the inside of the plot container. */
  complete(result: LayoutResult, options: RenderOptions): void {
    const view = this._view;
    const { config } = view._layoutAlgorithm!;
    const container = view._plotArea;
    const paddings: ChartPaddingInfo = {
      padding: config.get('padding') ?? 0,
      paddingLeft: config.get('paddingLeft') ?? 0,
      paddingRight: config.get('paddingRight') ?? 0,
      paddingTop: config.get('paddingTop') ?? 0,
      paddingBottom: config.get('paddingBottom') ?? 0,
    };

    view.runtime().statusManager().set('ChartPaddingInfo', paddings);
    if (!container) {
      return;
    }
    const { x, y, width, height } = result[container.alias];

    container.setRealSize({ width, height });
    // The container has to be laid out before the alignment below, which reads the plot's box from
    // the container's own layout result.
    container.layout?.({ ...options, origin: { x, y }, margins: config.get('margins') });
    if (container instanceof XYContainer) {
      this._alignWithPlot(result, container);
    }
  }

  private _refreshOption(name: string, { module, option }: Child): void {
    const view = this._view;
    const layout = view._properties.proxy(`${name}.layout`);
    const wanted = layout.get<Position | 'auto' | undefined>('position');
    const automatic = view._automaticLegendEdge();
    const position = wanted === 'auto' ? automatic : wanted;

    view._readSizeSettings(name, option);
    if (name === LEGEND_GROUP) {
      // Set before `getPosition` is asked further down. A legend position that isn't an edge falls
      // back to the automatic one.
      module.setPosition?.(Edges.isEdge(position) ? position : automatic);
      if (view._properties.get('legendGroup.forceToShow') === true) {
        option.maxWidth = option.maxHeight = 1;
      }
    }
    // An explicit size replaces the limit, even the 1 set by `forceToShow`: with a width of 0.3,
    // `maxWidth` ends as 0.3.
    option.maxWidth = option.width ?? option.maxWidth;
    option.maxHeight = option.height ?? option.maxHeight;
    // A module that reports its own position overrides the setting, and then no default position
    // is passed on.
    option.position = module.getPosition?.() ?? position;
    option.defaultPosition = module.getPosition
      ? undefined
      : layout.getDefault<Position>('position');
  }

  /** A title or legend that respects the plot's position is only as long as the plot beside it. */
  private _alignWithPlot(result: LayoutResult, container: XYContainer): void {
    const plot = container._layoutResult?.plot;

    for (const [name, { module, option }] of this._view._children) {
      const respects = this._view._properties.get(`${name}.layout.respectPlotPosition`);

      if (plot && respects && Edges.isEdge(option.position) && module.isVisible()) {
        const { along, length } = Edges.orientation(option.position);
        // The plot's offset is relative to its container, so both are added. Along x, a container
        // at 40 with a plot at 30 that is 300 wide puts the title at 70 with a width of 300.
        result[name][along] = result[container.alias][along] + plot[along];
        result[name][length] = plot[length];
        // The module holds its own size, so it must be told as well as the result.
        module.setSize({ width: result[name].width, height: result[name].height });
      }
    }
  }
}

export default ViewLayout;
