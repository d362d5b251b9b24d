/** Moves pieces of lines that would lie on each other apart. */
import axes, { type Axis } from '../axes.ts';
import MEASURES from './MEASURES.ts';
import type { Route } from './Route.ts';

const { LINE_STEP, LINES_AT_MOST } = MEASURES;

/** A straight piece between two points of a line. */
interface Fragment {
  route: Route;
  /** Of its first point. */
  index: number;
  /** What both points share. */
  place: number;
  start: number;
  end: number;
}

/** The horizontal pieces first; the vertical ones follow them. */
function spreadOverlays(routes: Route[]): void {
  for (const axis of ['y', 'x'] as const) {
    const left = new Set(routes.flatMap((route) => fragmentsOf(route, axis)));
    for (const fragment of left) {
      spread(takeBundle(fragment, left), axis);
    }
  }
}

/** Those whose points share their place on the axis. */
function fragmentsOf(route: Route, axis: Axis): Fragment[] {
  const other = axes.other(axis);
  return route.points.slice(1).flatMap((point, index) => {
    const before = route.points[index];
    const [start, end] = [before[other], point[other]].toSorted((a, b) => a - b);
    return before[axis] === point[axis] ? [{ route, index, place: point[axis], start, end }] : [];
  });
}

function doOverlap(one: Fragment, other: Fragment): boolean {
  return one.place === other.place && one.start < other.end && other.start < one.end;
}

/** With all that overlap it or each other, so that none of them has to move twice. */
function takeBundle(first: Fragment, left: Set<Fragment>): Fragment[] {
  const bundle = [first];
  left.delete(first);
  for (const fragment of bundle) {
    for (const other of left) {
      if (doOverlap(fragment, other)) {
        bundle.push(other);
        left.delete(other);
      }
    }
  }
  return bundle;
}

/** Around their place, in the order in which their lines lie. Those that don't overlap can share a track. */
function spread(bundle: Fragment[], axis: Axis): void {
  const tracks = new Map<Fragment, number>();
  for (const fragment of bundle.toSorted(
    (a, b) => a.route.centroid[axis] - b.route.centroid[axis],
  )) {
    const taken = Array.from(tracks, ([other, track]) => (doOverlap(fragment, other) ? track : -1));
    tracks.set(fragment, Math.max(-1, ...taken) + 1);
  }
  const last = Math.max(...tracks.values());
  const step = Math.min(LINE_STEP, LINES_AT_MOST / last);

  for (const [{ route, index, place }, track] of tracks) {
    route.points[index][axis] = route.points[index + 1][axis] = place + (track - last / 2) * step;
  }
}

export default spreadOverlays;
