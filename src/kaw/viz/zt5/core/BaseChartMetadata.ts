import type { ClassInfo, MetadataBlock } from '../../../ui/base/classInfo.ts';
import { EventInfo } from '../../../ui/base/metadata/EventInfo.ts';
import type { AddAccessor } from '../../../ui/base/metadata/SettingInfo.ts';
import { PartsMetadata } from './PartsMetadata.ts';

const RENDERER = 'kaw.viz.zt5.core.BaseChartRenderer';

/** An event that the engine's chart raises, unless it is the control's own. */
class ChartEventInfo extends EventInfo {
  isOfEngine(): boolean {
    return this.name !== 'beforeCreateViz';
  }

  override generate(add: AddAccessor): void {
    const { name } = this;

    if (this.isOfEngine()) {
      add(this._sMutator, function (...given) {
        return this._attachVIZEvent(name, ...given);
      });
      add(this._sDetachMutator, function (handler, listener) {
        return this._detachVIZEvent(name, handler, listener);
      });
    }
    super.generate(add);
  }
}

/** Describes a legacy chart control: beside its settings, which chart type it draws. */
export class BaseChartMetadata extends PartsMetadata {
  static {
    Object.assign(this.prototype, { metaFactoryEvent: ChartEventInfo });
  }

  declare sVizChartType: string | undefined;

  constructor(className: string, classInfo: ClassInfo = {}) {
    super(className, { renderer: RENDERER, ...classInfo });
  }

  override applySettings(classInfo: ClassInfo): void {
    super.applySettings(classInfo);
    const { vizChartType } = classInfo.metadata as MetadataBlock & { vizChartType?: string };
    this.sVizChartType = vizChartType;
  }

  /** A class that names none draws that of its base class. */
  getVIZChartType(): string | undefined {
    return this.sVizChartType ?? (this._oParent as Partial<BaseChartMetadata>)?.getVIZChartType?.();
  }

  /** The events that only the engine's chart can raise. */
  getEngineEvents(): string[] {
    return Object.values(this.events.public)
      .filter((info) => info instanceof ChartEventInfo && info.isOfEngine())
      .map(({ name }) => name);
  }
}
export default BaseChartMetadata;
