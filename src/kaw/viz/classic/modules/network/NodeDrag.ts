import type { Point } from '../../../chart/components/contracts.ts';
import followPointer from '../../util/followPointer.ts';
import type BasicLayout from './basicLayout.ts';
import type { GraphNode } from './graph.ts';

/** Between two steps of the layout, in milliseconds. */
const FRAME = 17;
const START_ALPHA = 0.1;

/** Has a node follow the pointer, and the others make room for it if they are to. */
export class NodeDrag {
  private readonly _layout: BasicLayout;
  private readonly _moved: () => void;
  private _node: GraphNode | null = null;
  /** From a place on the screen to that in the plot. */
  private _toPlot: (event: MouseEvent) => Point = ({ clientX: x, clientY: y }) => ({ x, y });
  private _hasLayout = false;
  private _release: (() => void) | null = null;
  private _timer: ReturnType<typeof setInterval> | undefined;

  /** It is told whenever nodes have moved. */
  constructor(layout: BasicLayout, moved: () => void) {
    this._layout = layout;
    this._moved = moved;
  }

  start(node: GraphNode, toPlot: (event: MouseEvent) => Point, hasLayout: boolean): void {
    this._end();
    this._node = node;
    this._toPlot = toPlot;
    this._hasLayout = hasLayout;
    this._release = followPointer(
      (event) => this._follow(event),
      () => this._end(),
    );
  }

  stop(): void {
    this._end();
    this._rest();
  }

  private _follow(event: MouseEvent): void {
    const node = this._node!;
    const { x, y } = this._toPlot(event);

    Object.assign(node, { fixed: true, onDrag: true, eventX: x, eventY: y });
    // what was pushed meanwhile starts from here
    Object.assign(node, { x, y, px: x, py: y });
    if (this._hasLayout) {
      this._layout._alpha = START_ALPHA;
      this._layout._tickfn = this._moved;
      this._timer ??= this._run();
    }
    this._moved();
  }

  /** The others come to rest by themselves. */
  private _end(): void {
    if (this._node) {
      Object.assign(this._node, { fixed: false, onDrag: false });
      this._node = null;
    }
    this._release?.();
  }

  private _run(): ReturnType<typeof setInterval> {
    const tick = this._layout._tick();
    return setInterval(() => {
      if (tick()) {
        this._rest();
      }
    }, FRAME);
  }

  private _rest(): void {
    clearInterval(this._timer);
    this._timer = undefined;
  }
}

export default NodeDrag;
