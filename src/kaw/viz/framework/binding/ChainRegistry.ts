import type { ContextEntry } from '../chartmodel/datasetTypes.ts';
import type FlatTableDataset from '../chartmodel/FlatTableDataset.ts';
import type {
  BindingResults,
  ContextResult,
  DimensionResult,
  MeasureResult,
} from '../chartmodel/types.ts';
import type { BindingInformation, ChartBinding, DataModelOptions, GroupOption } from './types.ts';

export interface PassInput extends BindingInformation {
  table: FlatTableDataset;
  groupOption: GroupOption;
  options: DataModelOptions;
}

/**
 * The steps by which one family of charts binds a flat table, in the order in which they run. All that
 * they share is the pass that the first one answers, so a pass that fails leaves nothing behind.
 */
export interface Chain<Pass = unknown> {
  OnBindingStart(input: PassInput): Pass;
  /** A feed that names no field of the table has no result. */
  GetDimensionsFromFlattable(pass: Pass, binding: ChartBinding): DimensionResult | undefined;
  GetMeasuresFromFlattable(pass: Pass, binding: ChartBinding): MeasureResult | undefined;
  GetContext(pass: Pass, entries: readonly ContextEntry[]): ContextResult;
  /** Adds the series to the results. */
  GetBindingSeries(pass: Pass, results: BindingResults): void;
}

const chains = new Map<string, Chain>();

/** The chain of each family of charts. */
const ChainRegistry = {
  /** A later chain replaces the earlier. That of the empty name serves all families without their own. */
  registerChain<Pass>(family: string, chain: Chain<Pass>): void {
    chains.set(family, chain);
  },

  getChain(family: string): Chain | undefined {
    return chains.get(family) ?? chains.get('');
  },
};

export default ChainRegistry;
