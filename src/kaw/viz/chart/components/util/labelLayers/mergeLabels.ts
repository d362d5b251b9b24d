import type { DataContext, DimensionValue } from '../../../../framework/chartmodel/types.ts';
import DataUtils from '../../../../framework/common/util/DataUtils.ts';
import type { LabelCell, LabelHost, LabelLayer } from './types.ts';

type Entry = readonly DimensionValue[];

/**
 * The layers of a category domain. In every layer but the innermost, equal values that follow each
 * other under one parent become one cell. The host's cell dictionary is replaced.
 */
function mergeLabels(
  host: LabelHost,
  domain: readonly Entry[],
  fieldIds: readonly string[],
  onlyFirstAndLast = false,
): LabelLayer[] {
  const count = domain[0]?.length ?? 0;
  const contexts = domain.map((entry) => contextOf(entry, fieldIds));
  const dictionary = (host._cellDict = new Map<number, LabelCell>());
  const toTexts = DataUtils.getDisplayTextsConverter(host._bindingFields ?? []);
  const texts = domain.map((entry, index) =>
    onlyFirstAndLast && index > 0 && index < domain.length - 1 ? [] : toTexts(entry),
  );
  const layers: LabelLayer[] = [];
  /** For each entry the cell that spans it, in the layer that was built last. */
  let owners: LabelCell[] = [];

  for (let layer = 0; layer < count; layer++) {
    const cells: LabelCell[] = [];
    const parents = owners;

    owners = domain.map((entry, index) => {
      const continues =
        layer < count - 1 &&
        index > 0 &&
        parents[index] === parents[index - 1] &&
        isSameValue(entry[layer], domain[index - 1][layer]);

      if (continues) {
        return absorb(cells.at(-1)!, contexts[index]);
      }
      const cell = newCell(dictionary.size, layer, texts[index][layer], contexts[index]);
      dictionary.set(cell.id, cell);
      cells.push(cell);
      if (parents[index]) {
        (parents[index].children ??= []).push(cell);
      }
      return cell;
    });
    layers.push({ cells, layerBand: 0, minLayerBand: 0, niceLayerBand: 0, maxLayerBand: 0 });
  }
  return layers;
}

function contextOf(entry: Entry, fieldIds: readonly string[]): DataContext {
  // from entries, so that a field may be called "__proto__"
  return Object.fromEntries(
    entry.flatMap((value, index) => {
      const id = fieldIds[index];
      return DataUtils.isPlainValue(value)
        ? [[id, value]]
        : [
            [id, DataUtils.getDimensionValue(value)],
            [id + DataUtils.DIMENSION_DISPLAYNAME_SUFFIX, DataUtils.getDimensionDisplayName(value)],
          ];
    }),
  );
}

function isSameValue(a: DimensionValue, b: DimensionValue): boolean {
  return DataUtils.getDimensionValue(a) === DataUtils.getDimensionValue(b);
}

/** The cell's context keeps what all its entries have in common. */
function absorb(cell: LabelCell, context: DataContext): LabelCell {
  cell.space++;
  cell.ctx = Object.fromEntries(
    Object.entries(cell.ctx).filter(([key, value]) => context[key] === value),
  );
  return cell;
}

function newCell(id: number, layer: number, text: unknown, ctx: DataContext): LabelCell {
  const place = { cellWidth: 0, cellHeight: 0, cellStart: 0, cellEnd: 0, middle: 0 };
  return { id, layer, text: String(text ?? ''), ctx, space: 1, ...place };
}

export default mergeLabels;
