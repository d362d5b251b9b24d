/*
 * Turns rows of data into nested rectangles and draws them as SVG. Parsing builds the hierarchy;
 * drawing gives it boxes for the current size, then draws the groups, the leaves and the leaf
 * labels in that order. Both share _nodes, into which the layout writes boxes and label heights,
 * so parsing has to come before drawing. Depth tells the nodes apart: 0 is a leaf, more than that
 * a group.
 */
import type { DrawnElement } from '../../framework/common/svg/Selection.ts';
import ColorUtils from '../../framework/common/util/ColorUtils.ts';
import type { MeasureColumn } from '../data/types.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import type Transition from '../svg/Transition.ts';
import GlobalConstants from './GlobalConstants.ts';
import type { RenderOptions } from './plot/BasePlot.ts';
import drawRectangles from './plot/drawRectangles.ts';
import RangePlot, { type RangeMark } from './plot/RangePlot.ts';
import TextPen from './plot/TextPen.ts';
import nodes, { type TreemapNode, type TreemapRecord } from './treemap/nodes.ts';

type Leaf = RangeMark & { color: string; label: string };

const LABEL = 'v-treemapdatalabel';
/** Beside a label, on both sides together. */
const PADDING = 6;
/** By how many levels lie below a group. */
const GROUPS = [
  { fill: '#f9f9f9', text: '#464646' },
  { fill: '#e3e3e3', text: '#595959' },
  { fill: '#bfbfbf', text: 'white' },
  { fill: '#989898', text: 'white' },
  { fill: '#717171', text: 'white' },
];

/** Nested rectangles, a level for each dimension, whose areas follow one measure and whose colours another. */
export class TreeMap extends RangePlot {
  private _nodes: TreemapNode[] = [];
  private readonly _pen = new TextPen(this._styleManager, LABEL);

  colorMeasure(): MeasureColumn | undefined {
    return this._measure(1);
  }

  parseData(): void {
    const dimensions = this._data!.getAnalysisAxisDataByIdx(0)?.values ?? [];
    // A missing measure drops out, so a record can hold the weight alone. Without the first
    // measure there are no records, so a colour never slips into the weight's place.
    const measures = [this._measure(0), this._measure(1)].flatMap((measure) => measure ?? []);
    // Turns columns into rows: with years [2020, 2020] and cities [A, B], record 1 has the members
    // 2020 and B.
    const records = (this._measure(0)?.rows[0] ?? []).map(
      (_cell, index): TreemapRecord => ({
        members: dimensions.map(({ rows }) => rows[index]),
        values: measures.map(({ rows }) => rows[0][index]),
      }),
    );
    // Counted before _nodes is replaced. Going from 5 leaves to 6 changes the structure, while 5
    // others in place of 5 count as new values only; a flag already set stays set.
    const before = this._leaves().length;

    this._nodes = nodes.build(records);
    this._dataStructureChange ||= this._leaves().length !== before;
    this._dataValueChange = true;
  }

  /** Everything follows from the size. */
  makeScales(): void {}

  draw(options: RenderOptions): Transition[] {
    const area = { x: 0, y: 0, width: this._width!, height: this._height! };
    // Has to come first, as the steps below read the boxes. Nodes without weight keep their empty
    // box.
    nodes.layOut(this._nodes, area, this.gap, this._pen.lineHeight);

    const leaves = this._leaves().map((node) => this._leafOf(node));
    this._drawGroups(nodes.flatten(this._nodes).filter(({ depth }) => depth > 0));
    const movements = drawRectangles(this, leaves, this.isAnimated(options));

    this._datashapesgroup!.selectAll(':scope > .v-datashape')
      .selectAll('text')
      .join('text', (leaf: Leaf) => [leaf], { class: LABEL, 'text-anchor': 'middle' })
      .attr('fill', ({ color }) => ColorUtils.getDataLabelColor(color))
      .attr('x', ({ box }) => box.width / 2)
      .attr('y', ({ box }) => this._pen.baseline(box.height / 2))
      .call((texts) => this._write(texts, ({ label, box }) => ({ label, ...box })));
    return movements;
  }

  private _measure(group: number): MeasureColumn | undefined {
    return this._data?.getMeasureValuesGroupDataByIdx(group)?.values[0];
  }

  private _leaves(): TreemapNode[] {
    return nodes.flatten(this._nodes).filter(({ depth }) => depth === 0);
  }

  private _leafOf({ label, ctx, record: { values }, box }: TreemapNode) {
    const [, color] = values;
    const colors = this.rangeColors;

    return {
      ...{ label, ctx, box },
      val: values.map(({ val }) => val),
      info: values.map(({ info }) => info),
      // what has no colour of its own belongs to no range
      colorValue: color ? color.val : Number.MAX_VALUE,
      color: colors ? colors.colorOf(color.val) : GlobalConstants.COLOR.KAWColorSingleAxis[0],
    };
  }

  /** Below the leaves. The band with a group's name selects all that is in it, as a label of an axis does. */
  private _drawGroups(groups: readonly TreemapNode[]): void {
    // One holder for the groups, then a g for each, moved to its box, so that what is drawn inside
    // counts from 0. Outer groups come before their inner ones in the list, and SVG paints later
    // elements over earlier ones.
    const holders = this._datashapesgroup!.selectAll(':scope > .v-groups')
      .join('g', [null], { class: 'v-groups' })
      .selectAll(':scope > g')
      .join('g', groups)
      .attr('transform', ({ box }) => `translate(${box.x},${box.y})`);
    const crisp = { 'shape-rendering': 'crispEdges' };
    // Depth 1 takes the first look, and depths from 5 on share the last: depth 7 gives index 4.
    const lookOf = ({ depth }: TreemapNode) => GROUPS[Math.min(depth, GROUPS.length) - 1];

    holders
      .selectAll('.v-item')
      .join('rect', (node: TreemapNode) => [node], { class: 'v-item', ...crisp })
      .attr('fill', (node) => this.fillOf(lookOf(node).fill))
      .attr('width', ({ box }) => box.width)
      .attr('height', ({ box }) => box.height);
    holders
      .selectAll('text')
      .join('text', (node: TreemapNode) => [node])
      .attr('fill', (node) => lookOf(node).text)
      .attr('x', PADDING / 2)
      .attr('y', ({ labelHeight }) => this._pen.baseline(labelHeight / 2))
      .call((texts) =>
        this._write(texts, ({ label, box, labelHeight }) => ({
          label,
          width: box.width,
          height: labelHeight,
        })),
      );
    // Has to follow the writing of the text, whose title it takes over. At opacity 0 it still
    // catches the pointer.
    holders
      .selectAll('.v-labelarea')
      .join('rect', (node: TreemapNode) => [node], {
        class: 'v-labelarea v-axis-item',
        opacity: 0,
        ...crisp,
      })
      .attr('width', ({ box }) => box.width)
      .attr('height', ({ labelHeight }) => labelHeight)
      .each(({ ctx }, _index, _group, node) => {
        // the text is out of the pointer's reach, so its title is shown here
        const title = node.parentElement!.querySelector('text > title');
        // An element has only one parent, so this moves the title out of the text. An empty list
        // clears a title left from an earlier draw.
        node.replaceChildren(...(title ? [title] : []));
        Object.assign(node, { labelContexts: ctx });
      });
  }

  /** As much of each label as has room. */
  private _write<D>(
    texts: NodeSelection<DrawnElement, D>,
    roomOf: (datum: D) => { label: unknown; width: number; height: number },
  ): void {
    texts.attr('pointer-events', 'none').each((datum, _index, _group, node) => {
      const { label, width, height } = roomOf(datum);
      const text = String(label ?? '');
      const hasRoom = this._pen.lineHeight <= height;

      // A band without room for its name has height 0 and so passes -1, which leaves no width for
      // text. Otherwise a width of 50 leaves 44.
      this._pen.write(node, text, hasRoom ? width - PADDING : -1);
    });
  }
}

export default TreeMap;
