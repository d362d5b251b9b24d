import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import datasetAxisOf from '../../../data/datasetAxisOf.ts';
import type MultiAxesDataAdapter from '../../../data/MultiAxesDataAdapter.ts';
import type { SelectionContext } from '../../../data/types.ts';

type Members = Record<string, unknown>;

/** Marks that stand for a member and not for a value, such as the nodes of a network. */
const memberPoints = {
  /** The member under the name of each dimension that has it; nothing for the mark of a value. */
  read(adapter: MultiAxesDataAdapter, node: Element): Members | undefined {
    const datum = DataGraphics.getContext<{ val?: unknown; ctx?: SelectionContext }>(node);
    const contexts = [datum?.ctx].flat().filter((context) => context?.type === 'Dimension');
    const names = contexts.flatMap((context) => nameOf(adapter, context!) ?? []);

    return names.length > 0
      ? Object.fromEntries(names.map((name) => [name, datum!.val]))
      : undefined;
  },

  /** Whether a selection names the member, alone or in a list. */
  isNamed: (members: Members, wanted: Members | undefined): boolean =>
    Object.entries(members).some(([name, member]) => [wanted?.[name]].flat().includes(member)),
};

function nameOf(adapter: MultiAxesDataAdapter, { path }: SelectionContext): string | undefined {
  const axis = adapter.getAnalysisAxisDataByIdx().find((one) => datasetAxisOf(one) === path.aa);
  const name = axis?.values.filter(({ type }) => type !== 'MND')[path.di ?? 0]?.col.val;
  return name === undefined ? undefined : String(name);
}

export default memberPoints;
