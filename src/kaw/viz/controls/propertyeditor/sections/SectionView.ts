import type { PropertyTree } from '../../../framework/core/options.ts';
import type ChartPart from '../../chart/zones/ChartPart.ts';
import UIControl from '../../common/UIControl.ts';
import className from '../../common/utils/className.ts';
import type VizProxy from '../../runtime/VizProxy.ts';
import type { IconEntry } from '../pickers/icons.ts';
import createItemRow from '../utils/createItemRow.ts';
import OwnedParts from '../utils/OwnedParts.ts';
import type { SectionViewHelper } from './SectionViewHelper.ts';

export type Fields = PropertyTree;

export interface EditorConfig {
  icons?: readonly IconEntry[];
}

/** What the helpers of a view use of it. */
export interface HelperTarget {
  dom$: JQuery<HTMLElement>;
  proxy: VizProxy;
  queryProperties(fields: Record<string, boolean>): Fields | null | undefined;
  queryProperty(field: string): unknown;
  updateProperties(values: Fields): void;
  updateProperty(field: string, value: unknown): void;
}

/**
 * Edits some parts of a chart. Its fields are those that charts have for such parts; another name is the
 * path of a property. Where the parts differ, a field is null.
 */
export class SectionView extends UIControl {
  static {
    className(this, 'kaw.viz.controls.propertyeditor.sections.SectionView');
  }

  declare _uiConfig: EditorConfig;
  readonly _vizProxy: VizProxy;
  readonly _propertyZones: ChartPart[];
  readonly _parts = new OwnedParts();

  constructor(
    element: HTMLElement,
    uiConfig: EditorConfig,
    vizProxy: VizProxy,
    propertyZones: ChartPart[],
  ) {
    super(element, uiConfig);
    this._vizProxy = vizProxy;
    this._propertyZones = propertyZones;
  }

  override destroy(): void {
    this._parts.destroy();
    super.destroy();
  }

  /** The fields that are asked for are true. */
  _queryProperties(propertyFields?: Record<string, boolean>): Fields | null | undefined {
    const { _propertyZones: propertyZones } = this;
    return this._vizProxy.queryProperties({ propertyZones, propertyFields });
  }

  _queryProperty(field: string): unknown {
    return this._queryProperties({ [field]: true })?.[field];
  }

  _updateProperties(properties: Fields): void {
    this._vizProxy.updateProperties({ propertyZones: this._propertyZones, properties });
  }

  _updateProperty(field: string, value: unknown): void {
    this._updateProperties({ [field]: value });
  }

  _createHelper<Config, Helper extends SectionViewHelper>(
    Helper: new (target: HelperTarget, config: Config) => Helper,
    config: NoInfer<Config>,
  ): Helper {
    return new Helper(
      {
        dom$: this._dom$,
        proxy: this._vizProxy,
        queryProperties: this._queryProperties.bind(this),
        queryProperty: this._queryProperty.bind(this),
        updateProperties: this._updateProperties.bind(this),
        updateProperty: this._updateProperty.bind(this),
      },
      config,
    );
  }

  /** Whether all data points are meant, and not particular ones. */
  _isAllSelected(): boolean {
    return this._propertyZones.every((zone) => !zone.getDimensionContext());
  }

  /** What the chart shows of the selected parts, such as their colour. Null while they differ. */
  _getExtraContext(key: string): string | null | undefined {
    const [first, ...others] = this._propertyZones.map((zone) => zone.extraContext()[key]);
    return others.every((value) => !value || value === first) ? first : null;
  }

  _createItemRow(count: number, className?: string): JQuery<HTMLElement> {
    return createItemRow(this._dom$, count, className);
  }
}
export default SectionView;
