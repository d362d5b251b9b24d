import isPlainObject from '../../../base/util/isPlainObject.ts';
import type { Size } from '../../../ui/dom/Geometry.ts';
import type { ChartBinding } from '../../framework/binding/types.ts';
import type { Listener } from '../../framework/common/util/EventDispatch.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import type { ValueRanges } from '../../framework/core/app/ChartModel.ts';
import type { ChartStates } from '../../framework/core/app/DrawnChart.ts';
import ChartApp from '../../framework/core/ChartApp.ts';
import ChartViewRegistry from '../../framework/core/ChartViewRegistry.ts';
import type {
  ChartDataset,
  ChartOptions,
  ChartSize,
  ChartUpdate,
  Customizations,
  ExportOptions,
  LevelOption,
  PropertyTree,
  SavedChart,
  ScaleDefinition,
} from '../../framework/core/options.ts';
import type { Zone } from '../../framework/core/seams.ts';
import ChartExportSVG from '../../framework/export/ChartExportSVG.ts';
import MigrationTool from '../../migrate/MigrationTool.ts';
import savedCharts from './savedCharts.ts';

/**
 * One live chart, and the only way to drive it. An operation that sets something draws the chart when
 * that has changed it; one that reads answers a copy, apart from the dataset.
 */
export class VizInstance {
  readonly app = new ChartApp();

  /** Takes options that have been migrated. A chart that fails here leaves nothing behind. */
  constructor(options: ChartOptions) {
    try {
      this.app.init(options);
      if (options.bNoRender) {
        this.app.prepareWithoutDrawing();
      } else {
        this.app.render();
      }
    } catch (error) {
      this.app.destroy();
      throw error;
    }
  }

  /** True draws the chart anew. A record without a type gets the chart's. */
  update(update: ChartUpdate | true): this;
  update(): undefined;
  update(update?: ChartUpdate | true): this | undefined {
    if (update === true) {
      this.app.refresh();
    } else if (update) {
      if (!Object.hasOwn(update, 'type')) {
        update.type = this.app._type;
      }
      this.app.update(MigrationTool.migrate(withoutRefused(update)));
    }
    return update && this;
  }

  type(): string {
    return this.app._type;
  }

  /** With an option it also answers: `properties({}, { level: 'user', isRender: false })` only reads. */
  properties(): PropertyTree;
  properties(tree: PropertyTree): this;
  properties(tree: PropertyTree, option: LevelOption): PropertyTree;
  properties(...given: [PropertyTree?, LevelOption?]): PropertyTree | this {
    const [properties, option] = given;

    if (given.length > 0 && isPlainObject(properties)) {
      this.update({ properties, ...(option && { propertiesOption: option }) });
    }
    if (given.length > 0 && (given.length === 1 || !isPlainObject(properties))) {
      return this;
    }
    return isKnownLevel(option) ? ObjectUtils.clone(this.app.properties(option)) : {};
  }

  scales(): ScaleDefinition[];
  scales(list: readonly ScaleDefinition[]): this;
  scales(list: readonly ScaleDefinition[], option: LevelOption): ScaleDefinition[];
  scales(...given: [(readonly ScaleDefinition[])?, LevelOption?]): ScaleDefinition[] | this {
    const [scales, option] = given;

    if (given.length > 0 && Array.isArray(scales)) {
      this.update({ scales, ...(option && { scalesOption: option }) });
    }
    if (given.length > 0 && (given.length === 1 || !Array.isArray(scales))) {
      return this;
    }
    return isKnownLevel(option) ? ObjectUtils.clone(this.app._settings.getScales(option)) : [];
  }

  data(): ChartDataset;
  data(data: ChartDataset): this;
  data(data?: ChartDataset): unknown {
    return data ? this.update({ data }) : this.app._data;
  }

  bindings(): readonly ChartBinding[] | undefined;
  bindings(bindings: readonly ChartBinding[]): this;
  bindings(bindings?: readonly ChartBinding[]): unknown {
    return bindings ? this.update({ bindings }) : ObjectUtils.clone(this.app._bindings);
  }

  template(): string | undefined;
  template(id: string | null): this;
  template(template?: string | null): unknown {
    return template === undefined ? this.app.template() : this.update({ template });
  }

  customizations(): Customizations;
  customizations(customizations: Customizations): this;
  customizations(customizations?: Customizations): unknown {
    return customizations
      ? this.update({ customizations })
      : ObjectUtils.clone(this.app._customization.get());
  }

  sharedRuntimeScales(): readonly unknown[] | undefined;
  sharedRuntimeScales(scales: readonly unknown[]): this;
  sharedRuntimeScales(sharedRuntimeScales?: readonly unknown[]): unknown {
    return sharedRuntimeScales
      ? this.update({ sharedRuntimeScales })
      : ObjectUtils.clone(this.app._settings.getSharedScales());
  }

  /** The colours of the members, which other charts can take as their shared scales. */
  runtimeScales(option?: { merged?: boolean }): unknown[] {
    return ObjectUtils.clone(this.app._model.runtimeColors(option?.merged));
  }

  size(): Size & { auto: boolean };
  size(size: ChartSize): this;
  size(size?: ChartSize): unknown {
    return size ? this.app.size(size) && this : this.app.size();
  }

  /** A list selects these points and answers whether that has succeeded; anything else reads. */
  selection(options?: object & { length?: never }): unknown[];
  selection(points: readonly unknown[], options?: object): boolean;
  selection(first?: object, options?: object): unknown[] | boolean {
    const drawn = this.app._drawn;
    return Array.isArray(first)
      ? !!drawn?.setSelection(first, options)
      : (drawn?.getSelection() ?? []);
  }

  /** The name is an event's type, or "type.namespace"; a second listener under it replaces the first. */
  on(name: string, handler: Listener, scope?: unknown): this {
    this.app.on(name, handler, scope);
    return this;
  }

  off(name: string): this {
    this.app.off(name);
    return this;
  }

  propertyZone(): Zone[] {
    return this.app._drawn?.propertyZone() ?? [];
  }

  feedingZone(): Zone[] {
    const feeds = ChartViewRegistry.getMetadata(this.type())?.bindings ?? [];
    return this.app._drawn?.feedingZone(feeds) ?? [];
  }

  states(): ChartStates | undefined {
    return this.app._drawn?.states();
  }

  /** Does nothing while "interaction.zoom.enablement" is off. */
  zoom(step: { direction: 'in' | 'out' }): this {
    this.app._drawn?.zoom(step?.direction);
    return this;
  }

  exportToSVGString(options?: ExportOptions): string {
    return ChartExportSVG.exportToSVGString(this.app, options);
  }

  toJSON(options?: ExportOptions): SavedChart {
    return savedCharts.write(this.app, options);
  }

  destroy(): void {
    this.app.destroy();
  }

  _getDataRange(start: number, end: number): unknown {
    return this.app._drawn?.dataRange(start, end);
  }

  _getValueScales(): ValueRanges {
    return this.app._model.valueRanges();
  }
}

/**
 * With an option, only the level "user" sets anything. The rest goes before the migration, which would
 * turn refused scales into properties and refused properties into scales.
 */
function withoutRefused(update: ChartUpdate): ChartUpdate {
  const refuses = (option?: LevelOption) => option && option.level !== 'user';

  return {
    ...update,
    ...(refuses(update.propertiesOption) && { properties: undefined }),
    ...(refuses(update.scalesOption) && { scales: undefined }),
  };
}

function isKnownLevel(option: LevelOption | undefined): boolean {
  return (option?.level ?? 'user') === 'user';
}

export default VizInstance;
