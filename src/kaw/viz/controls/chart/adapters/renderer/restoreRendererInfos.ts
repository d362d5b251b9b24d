/*
 * Turns saved renderer settings back into live infos: each record picks its class by the
 * implClassPath it carries, and fromJSON of that class builds the info, filed under the key it was
 * saved with.
 */
import BarShapeRendererInfo from './BarShapeRendererInfo.ts';
import CategoryAxisLabelRendererInfo from './CategoryAxisLabelRendererInfo.ts';
import DataLabelRendererInfo from './DataLabelRendererInfo.ts';
import LineDataPointRendererInfo from './LineDataPointRendererInfo.ts';
import LineRendererInfo from './LineRendererInfo.ts';
import PieDataPointRendererInfo from './PieDataPointRendererInfo.ts';
import type { RendererInfoBase, SavedRendererInfo } from './RendererInfoBase.ts';
import StackDecoratorInfo from './StackDecoratorInfo.ts';

/**
 * The path is an instance field, so one throwaway object of each class is made just to read it.
 */
const KINDS = new Map(
  [
    BarShapeRendererInfo,
    CategoryAxisLabelRendererInfo,
    DataLabelRendererInfo,
    LineDataPointRendererInfo,
    LineRendererInfo,
    PieDataPointRendererInfo,
    StackDecoratorInfo,
  ].map((Kind) => [new Kind('', '').implClassPath, Kind]),
);

/** Infos of unknown kinds are passed over: the saved name says which class, and loads none. */
function restoreRendererInfos(
  saved: Record<string, SavedRendererInfo> | null | undefined,
): Map<string, RendererInfoBase> {
  const infos = new Map<string, RendererInfoBase>();
  for (const [id, one] of Object.entries(saved ?? {})) {
    // A null record looks up undefined, finds no class and is skipped too.
    const Kind = KINDS.get(one?.implClassPath);
    if (Kind) {
      infos.set(id, Kind.fromJSON(one));
    }
  }
  return infos;
}

export default restoreRendererInfos;
