import Geometry from '../../../ui/dom/Geometry.ts';
import SVG from '../../framework/common/util/SVG.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import MultiAxesDataAdapter from '../data/MultiAxesDataAdapter.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import type { SpaceAxisModule } from './axis/contract.ts';
import type Bar3D from './bar3d.ts';
import type { Module, ModuleContext, ResolvedModuleManifest } from './contract.ts';
import boxGeometry, { type BoxSize } from './threeD/boxGeometry.ts';
import doTextsCross from './threeD/doTextsCross.ts';
import ProjectionMatrix from './threeD/ProjectionMatrix.ts';
import placeAxis, { type AxisSide } from './threeD/placeAxis.ts';
import spaceMargins, { type Margins } from './threeD/spaceMargins.ts';
import visibleFaces from './threeD/visibleFaces.ts';
import cornersOf from './util/cornersOf.ts';
import type { PropertyZone } from './util/propertyZone.ts';
import XYContainer from './XYContainer.ts';
import type { AxisName, PartName } from './xy/modules.ts';

/** From where the box of the plot is seen, in degrees. */
export interface ViewAngles {
  xAngle: number;
  yAngle: number;
}

const AXES: [name: AxisName, along: 'x' | 'y' | 'z', side: AxisSide][] = [
  ['xAxis', 'x', 'south'],
  ['yAxis', 'y', 'west'],
  ['zAxis', 'z', 'none'],
];
/** What the box asks of its plot. */
type SpacePlot = Module & Pick<Bar3D, 'depth' | 'matrix' | 'axes'>;

const USUAL: ViewAngles = { xAngle: 20, yAngle: 50 };
/** Of the height that the box would have by itself. */
const FLATTEST = 0.5;
/** Labels beside the box take more room than those below. */
const SURPLUS = 1.25;
/** Axes that take more of the chart are left out. */
const LARGEST_SHARE = 1 / 3;
/** They tell the scale of an axis. */
const LEAST_NUMBERS = 2;

/** The main area of a chart in space: a box that can be turned, with the axes along its edges. */
export class XYZContainer extends XYContainer {
  override readonly _xyc_axes = AXES.map(([name]) => name);
  private _angles: ViewAngles;

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext) {
    super(manifest, context);
    const { xAngle, yAngle } = manifest.props();
    this._angles = { xAngle, yAngle };
  }

  /** An angle counts when it changes, so that the user's own view outlasts other settings. */
  override properties(values?: PropertyTree): unknown {
    if (values === undefined) {
      return this._xyc_innerProperties;
    }
    const { xyzcontainer = {} } = values;

    for (const name of ['xAngle', 'yAngle'] as const) {
      const angle = xyzcontainer[name];
      if (Number.isFinite(angle) && angle !== this._xyc_properties.xyzcontainer?.[name]) {
        this._angles[name] = this._xyc_innerProperties[name] = angle;
      }
    }
    return super.properties(values);
  }

  /** What they show depends on the direction of the plot, so it waits for the layout. */
  override _feedAxes(): void {}

  /** Turns the box, makes it as large as the axes let it be, and puts all into its place. */
  override arrange(): void {
    const modules = this.modules();
    const { width, height } = this.size();
    // the plot is drawn without room, too
    for (const name of ['plot', 'background'] as const) {
      modules[name]?.size?.({ width, height });
    }
    if (!modules.plot || AXES.some(([name]) => !modules[name]) || !(width > 0 && height > 0)) {
      return;
    }

    const box: BoxSize = { width, height, depth: this._plot().depth() };
    const proportions = this._proportionsOf(box);
    const plain = this._turn(proportions.clone());
    const margins = this._marginsOf(box, plain);
    const room = {
      width: width - margins.left - margins.right,
      height: height - margins.top - margins.bottom,
    };

    const seen = boxGeometry.projectedBounds(box, plain);
    const size = { width: seen.right - seen.left, height: seen.bottom - seen.top };
    const zoom = Math.min(room.width / (size.width || 1), room.height / (size.height || 1));
    const matrix = this._turn(proportions.scale(zoom, zoom, zoom));
    const offset = {
      x: margins.left - seen.left * zoom + (room.width - size.width * zoom) / 2,
      y: margins.top - seen.top * zoom + (room.height - size.height * zoom) / 2,
    };

    this._plot().matrix(matrix);
    this._placeAxes(box, matrix);
    this._group('plot').attr('transform', `translate(${offset.x},${offset.y})`);
    for (const [name] of AXES) {
      const group = this._group(name);
      const { x, y } = SVG.translationOf(group.node()!);
      const overhang = name === 'yAxis' ? this._axis(name).width() : 0;
      group.attr('transform', `translate(${x + offset.x - overhang},${y + offset.y})`);
    }
  }

  override render(selection: NodeSelection): void {
    super.render(selection);
    selection.classed('v-turnable', true);
    this._clearCorner();
  }

  /** Without an argument it answers the present angles. */
  rotate(angles?: ViewAngles): unknown {
    if (!angles) {
      return { ...this._angles };
    }
    this._angles = { ...angles };
    Object.assign(this._xyc_innerProperties, angles);
    this.arrange();
    for (const name of this._childNames()) {
      const group = this._xyc_selections[name];
      if (group) {
        this._xyc_modules[name]?.(group, name === 'plot');
      }
    }
    this._clearCorner();
    return this;
  }

  /** Also a plot without extent has its zone. */
  override getPropertyZone(): PropertyZone[] {
    const plot = this._xyc_selections.plot?.node();
    return plot ? [{ name: 'plot', bound: [cornersOf(Geometry.boxOf(plot))] }] : [];
  }

  /**
   * Labels meet at the foot of the upright axis. A number goes before a name, since others tell its scale,
   * and otherwise the upright axis keeps its own.
   */
  private _clearCorner(): void {
    const labelsOf = (name: AxisName) =>
      this._xyc_selections[name]?.selectAll<SVGTextElement>('.v-body text').nodes() ?? [];
    const upright = labelsOf('yAxis');
    const spare = this._plot().axes().y.labels ? 0 : upright.length - LEAST_NUMBERS;

    for (const label of [...labelsOf('xAxis'), ...labelsOf('zAxis')]) {
      const met = upright.filter((one) => one.isConnected && doTextsCross(one, label));
      for (const text of met.length <= spare ? met : [label]) {
        text.remove();
      }
    }
  }

  // Where this is called, `arrange` has seen to it that all are there

  private _plot(): SpacePlot {
    return this._xyc_modules.plot as SpacePlot;
  }

  private _axis(name: AxisName): SpaceAxisModule {
    return this._xyc_modules[name] as SpaceAxisModule;
  }

  private _group(name: PartName): NodeSelection {
    return this._xyc_selections[name]!;
  }

  private _turn(matrix: ProjectionMatrix): ProjectionMatrix {
    return matrix.rotateY(this._angles.yAngle).rotateX(this._angles.xAngle);
  }

  /** A box that is seen from the usual place fills the chart, if it does not get too flat for that. */
  private _proportionsOf(box: BoxSize): ProjectionMatrix {
    const usual = new ProjectionMatrix().rotateY(USUAL.yAngle).rotateX(USUAL.xAngle);
    const whole = boxGeometry.projectedBounds(box, usual);
    const ground = boxGeometry.projectedBounds({ ...box, height: 0 }, usual);
    const [width, deep] = [whole.right - whole.left, ground.bottom - ground.top];
    const high = whole.bottom - whole.top - deep;
    const wanted = (SURPLUS * width * box.height) / box.width;

    return new ProjectionMatrix().scale(
      1,
      Math.min(Math.max((wanted - deep) / high, FLATTEST), 1),
      1,
    );
  }

  /** Where there is no room for the axes they lose their titles, and then all. */
  private _marginsOf(box: BoxSize, matrix: ProjectionMatrix): Margins {
    const axes = AXES.map(([name]) => this._axis(name));
    this._labelAxes();
    const measure = (isDrawable: boolean, hasTitle: boolean): Margins => {
      for (const axis of axes) {
        axis.drawable(isDrawable, hasTitle);
      }
      const [x, y, z] = this._placeAxes(box, matrix).map((labelAngle, index) => ({
        labelAngle,
        size: axes[index].getPreferredSize(),
      }));
      return spaceMargins(x, y, z, this._angles.xAngle);
    };
    const fits = ({ left, right, bottom }: Margins) =>
      Math.max(left, right) <= box.width * LARGEST_SHARE && bottom <= box.height * LARGEST_SHARE;
    const whole = measure(true, true);
    const margins = fits(whole) ? whole : measure(true, false);

    return fits(margins) ? margins : measure(false, false);
  }

  /** Each shows what the plot has along its edge. */
  private _labelAxes(): void {
    const all = this._plot().axes();

    for (const [name, along] of AXES) {
      const adapter = new MultiAxesDataAdapter();
      adapter.addAnalysisAxis({ index: 0, values: all[along].labels?.values ?? [] });
      const axis = this._axis(name);
      axis.data(adapter);
      axis.title(all[along].title ?? null);
    }
  }

  /** Answers the angles of their labels. */
  private _placeAxes(box: BoxSize, matrix: ProjectionMatrix): number[] {
    const edges = boxGeometry.axisEdges(visibleFaces(matrix), box);
    const all = this._plot().axes();

    return AXES.map(([name, along, side]) => {
      const [axis, group] = [this._axis(name), this._group(name)];
      const labelAngle = placeAxis({ side, axis, group, shown: all[along] }, matrix, box, edges);
      const { width, height } = axis.getPreferredSize();
      axis[side === 'west' ? 'width' : 'height'](side === 'west' ? width : height);
      return labelAngle;
    });
  }
}

export default XYZContainer;
