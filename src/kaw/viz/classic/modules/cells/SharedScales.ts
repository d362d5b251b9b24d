import type NodeSelection from '../../svg/NodeSelection.ts';
import ignite from '../../util/ignite.ts';
import type { AxisModule, AxisProperties } from '../axis/contract.ts';
import type { ContainerModule, ModuleContext } from '../contract.ts';
import joinAxes from '../xy/joinAxes.ts';
import type { XYModules } from '../xy/modules.ts';

type ScaleName = 'yAxis' | 'yAxis2';

const NAMES: readonly ScaleName[] = ['yAxis', 'yAxis2'];
const ID = 'kaw.viz.modules.axis';
/** For the numbers of one scale, in pixels: short ones. */
const ROOM = 50;

/**
 * The value scales of charts that stand in one row and have the same ones. Where each chart is too narrow for
 * numbers, there is one of each, at the ends of the row.
 */
export class SharedScales {
  readonly axes: Partial<Record<ScaleName, AxisModule>> = {};
  readonly groups: Partial<Record<ScaleName, NodeSelection>> = {};
  private readonly _context: ModuleContext | null;
  private readonly _parent: NodeSelection;

  constructor(context: ModuleContext | null, parent: NodeSelection) {
    this._context = context;
    this._parent = parent;
  }

  /**
   * Takes the scales off the charts, of which the first has been arranged. Their numbers may read upwards,
   * which takes less room. Answers whether there are any to take.
   */
  take(charts: readonly ContainerModule[], width: number, forceVerticalFont: boolean): boolean {
    const own = modulesOf(charts[0]);
    // scales that run along the row would need numbers in each chart
    const wanted = NAMES.filter((name) => {
      const axis = own[name];
      return axis?.labels?.().areWanted && !joinAxes.isCategory(axis);
    });
    if (wanted.some((name) => own[name]!.labels!().areShown)) {
      return false;
    }
    for (const name of wanted) {
      this._copy(name, own[name]!, { maxSizeRatio: ROOM / width, forceVerticalFont });
    }
    this._replace(charts, true);
    return wanted.length > 0;
  }

  /** After a chart has been arranged anew. */
  follow(chart: ContainerModule): void {
    for (const name of this._names()) {
      this.axes[name]!.scale(modulesOf(chart)[name]!.scale());
    }
  }

  giveBack(charts: readonly ContainerModule[]): void {
    this._replace(charts, false);
    for (const name of this._names()) {
      this.axes[name]!.destroy();
      this.groups[name]!.remove();
      delete this.axes[name];
      delete this.groups[name];
    }
  }

  /** Beside the plots, which begin that far below the top of the row. */
  render(top: number): void {
    for (const name of this._names()) {
      this.groups[name]!.selectAll('.v-shared-scale')
        .join('g', [null], { class: 'v-shared-scale' })
        .attr('transform', `translate(0, ${top})`)
        .call(this.axes[name]!);
    }
  }

  private _names(): ScaleName[] {
    return NAMES.filter((name) => this.axes[name]);
  }

  /** The properties of the charts stay as the user has them, since these are saved. */
  private _replace(charts: readonly ContainerModule[], isReplaced: boolean): void {
    for (const chart of charts) {
      for (const name of this._names()) {
        modulesOf(chart)[name]?.replaced?.(isReplaced);
      }
    }
  }

  private _copy(name: ScaleName, axis: AxisModule, changes: AxisProperties): void {
    const { color, customizedColor, ...properties } = axis.properties();
    const copy = ignite<AxisModule>(ID, this._context, `v-m-${name}`);

    copy.properties({ ...properties, color: customizedColor ?? color, ...changes });
    copy.properties({ title: { visible: false } });
    copy.scale(axis.scale());
    this.axes[name] = copy;
    // its gridlines lie beneath the charts
    this.groups[name] = this._parent.insert('g', ':first-child', { class: `v-m-${name}` });
  }
}

function modulesOf(chart: ContainerModule): XYModules {
  return chart.modules() as XYModules;
}

export default SharedScales;
