import DIKernel, { type ComponentRecord } from '../../../bi/framework/kernel/DIKernel.ts';
import VERSION from '../../api/VERSION.ts';
import LangManager from '../common/lang/LangManager.ts';
import FunctionUtils from '../common/util/FunctionUtils.ts';
import VersionComparator from '../common/util/VersionComparator.ts';
import Constants from '../extension/Constants.ts';
import type BaseCustomization from './BaseCustomization.ts';

export type CustomizationClass = typeof BaseCustomization;

// biome-ignore format: a line for each family
const CHART_TYPES = new Set([
  'timeseries_line', 'timeseries_column', 'timeseries_scatter', 'timeseries_bubble',
  'column', 'dual_column', 'bar', 'dual_bar',
  'stacked_column', 'stacked_bar', '100_stacked_bar', '100_stacked_column',
  '100_dual_stacked_bar', '100_dual_stacked_column', 'dual_stacked_bar', 'dual_stacked_column',
  'line', 'horizontal_line', 'dual_line', 'dual_horizontal_line',
  'area', 'horizontal_area', '100_area', '100_horizontal_area',
  'combination', 'horizontal_combination', 'dual_combination', 'dual_horizontal_combination',
  'stacked_combination', 'horizontal_stacked_combination',
  'dual_stacked_combination', 'dual_horizontal_stacked_combination',
  'scatter', 'bubble',
].map((name) => `info/${name}`));

const classes = new Map<string, CustomizationClass>();

/** The customizations of the process by id. */
const CustomizationManager = {
  /** The first class of an id stays. One that needs a newer engine is warned of, and taken. */
  register(Class: CustomizationClass): void {
    if (typeof Class !== 'function' || !Class.id) {
      return;
    }
    if (!CHART_TYPES.has(Class.chartType)) {
      warn('IDS_ERROR_CHART_TYPE_FOR_CUSTOMIZATION', Class.chartType);
      return;
    }
    if (!classes.has(Class.id)) {
      classes.set(Class.id, Class);
    }
    checkEngineVersion(Class.id);
  },

  /** Removes whichever class has this one's id. */
  unregister(Class?: CustomizationClass): void {
    classes.delete(Class?.id ?? '');
  },

  get(id: string): CustomizationClass | undefined {
    return classes.get(id);
  },

  /** The components by which bundles offer customizations, in the order of their registration. */
  components(): ComponentRecord[] {
    return DIKernel.ofProcess().getAll('kaw.viz.impls.customization');
  },

  /** What the first component of this id tells about itself. */
  metadataOf(id: string | null | undefined) {
    return CustomizationManager.components().find((one) => one.exportedMetadata.id === id)
      ?.exportedMetadata;
  },
};

function checkEngineVersion(id: string): void {
  const requires: { id: string; version: string }[] =
    CustomizationManager.metadataOf(id)?.customProperties?.requires ?? [];
  const unmet = requires.find(
    (one) => one.id === Constants.SDK_NAME && VersionComparator.compare(one.version, VERSION) > 0,
  );

  if (unmet) {
    warn('IDS_ERROR_SDK_VERSION_DOES_NOT_MATCH', id, unmet.version, VERSION);
  }
}

function warn(key: string, ...values: unknown[]): void {
  FunctionUtils.logWarnning(LangManager.get(key), ...values);
}

export default CustomizationManager;
