/*
 * Walks the keyboard focus along the labels of a time axis. The active labels are turned into rows
 * of cells, each with a start and an end in time. Where a move along a row finds no next label,
 * the plot is scrolled, the rows are built anew and the search goes on from the start of the
 * focused label.
 */
import directions from '../../../components/accessibility/directions.ts';
import type {
  Cell,
  Direction,
  ElementId,
  NavigatorOptions,
} from '../../../components/accessibility/types.ts';
import TimeBodyRenderer from '../../../components/axis/renderer/TimeBodyRenderer.ts';
import type TimeAxisBody from '../../../components/axis/sub/TimeAxisBody.ts';
import ChartConstants from '../../../components/util/ChartConstants.ts';
import AxisZone from './AxisZone.ts';
import type { FoundId } from './FocusZone.ts';
import PlotScroll from './PlotScroll.ts';
import Zones from './Zones.ts';

/** The labels of the time axis, which knows only those near its window. */
export class TimeAxisZone extends AxisZone {
  readonly number = Zones.AXIS;

  hasElements(): boolean {
    return Boolean(this._body()?.getParent()?.select('.v-timeaxis-item'));
  }

  find(id: ElementId): Element | undefined {
    const items = this._body()?.getParent()?.selectAll('.v-label-interaction > [timelabel-id]');
    return items?.find((item) => item.attr('timelabel-id') === id)?.node;
  }

  focusedId(): FoundId {
    return this._service.getStatus('hoveredTimeLabelId');
  }

  remember(element: Element, id: ElementId): void {
    this._service
      .setStatus('keyArrowHoveredTimeLabel', element)
      .setStatus('hoveredTimeLabelId', id);
  }

  override nextId(id: ElementId, direction: Direction, changesSeries: boolean): FoundId {
    const next = super.nextId(id, direction, changesSeries);
    const isAlong = directions.isHorizontal(direction) && !changesSeries;

    // Only a move along the row may scroll; one that changes rows or series and finds nothing
    // gives null.
    return next ?? (isAlong ? this._scrollOn(id, directions.readingStep(direction)) : null);
  }

  override reveal(id: ElementId, direction?: Direction): void {
    const element = this.find(id);

    if (element) {
      const box = PlotScroll.boxInPlot(this._service, element);
      PlotScroll.toFocus(this._service, box, { direction, along: 'x' });
    }
  }

  protected _describeNavigator(): [string, NavigatorOptions] {
    return [ChartConstants.TIMEAXIS_NAVIGATOR, { position: this._body()?._position ?? undefined }];
  }

  /** A label covers the time up to the next of its row. */
  protected _cells(): Required<Cell>[][] {
    const rows: Required<Cell>[][] = [];

    for (const label of this._body()?.getActiveLabels() ?? []) {
      for (const [row, layer] of label.layers.entries()) {
        const cells = (rows[row] ??= []);

        // An empty layer adds no cell and ends none: labels at 10, 20 and 30 with the middle one
        // empty give 10 to 30 and 30 to infinity. The first cell of a row has none before it, so
        // that end goes to a throwaway object.
        if (!layer.isEmpty) {
          const id = TimeBodyRenderer.idOf(label, layer);
          Object.assign(cells.at(-1) ?? {}, { cellEnd: label.value });
          cells.push({ id, cellStart: label.value, cellEnd: Number.POSITIVE_INFINITY });
        }
      }
    }
    return rows;
  }

  /** Until a further label of the same row shows, or the plot ends. */
  private _scrollOn(id: ElementId, step: number): FoundId {
    const rows = this._cells();
    const row = rows.findIndex((cells) => cells.some((cell) => cell.id === id));
    const from = rows[row]?.find((cell) => cell.id === id);
    let next: Cell | undefined;

    // Ends when the plot can move no further, which gives no id. The cells are read afresh in each
    // pass, since scrolling changes the active labels; an id in no row scrolls nothing.
    while (from && !next && PlotScroll.byPages(this._service, step / 2)) {
      const beyond = this._cells()[row]?.filter(
        ({ cellStart }) => step * (cellStart - from.cellStart) > 0,
      );
      // Counts on cells in rising order of time: going back from 30, both 10 and 20 qualify, and
      // the last, 20, is the nearest.
      next = beyond?.at(step > 0 ? 0 : -1);
    }
    return next?.id;
  }

  private _body(): TimeAxisBody | undefined {
    return this._service.getModule('main.timeAxis.axisBody');
  }
}

export default TimeAxisZone;
