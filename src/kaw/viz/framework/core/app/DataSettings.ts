/*
 * Tells whether a chart's data model must be built again, and supplies the options for building
 * it. Each check compares a current property with a remembered copy and replaces the copy when
 * they differ, so asking also changes the state. The options take the time level and the UTC
 * switch from those copies, which is why haveChanged must run before modelOptions.
 */
import type { DataModelOptions } from '../../binding/types.ts';
import Constants from '../../common/util/Constants.ts';
import FiscalUtil from '../../common/util/FiscalUtil.ts';
import ObjectUtils from '../../common/util/ObjectUtils.ts';
import TimeUtil from '../../common/util/TimeUtil.ts';
import type PropertyManager from '../../property/PropertyManager.ts';
import type ChartApp from '../ChartApp.ts';
import ChartAppAddtionalFactory from '../ChartAppAddtionalFactory.ts';

const INVALIDITY = 'plotArea.dataPoint.invalidity';

/** The properties on which a chart's data model depends, as they were when it was last built. */
export class DataSettings {
  private readonly _app: ChartApp;
  private readonly _properties: PropertyManager;
  private readonly _seen = new Map<string, unknown>();

  constructor(app: ChartApp) {
    this._app = app;
    this._properties = app._runtime.propertyManager();
  }

  /** Whether any has changed since the last call. */
  haveChanged(): boolean {
    const properties = this._properties;
    const series = this._app._type === 'info/stacked_column' && properties.get('plotArea.series');
    if (series && this._differs('series', series)) {
      return true;
    }

    const hook = ChartAppAddtionalFactory.getAddFunc(this._app._type, 'addtionalDataResetChecking');
    // Collected in an array instead of joined by "or", since each comparison also records its
    // value. Stopping at the first difference would leave the second to be reported again by the
    // next call.
    const ofValues = [
      this._differs('invalidity', properties.get(INVALIDITY)),
      this._differs('ignoreNoValue', properties.get('legend.ignoreNoValue')),
    ];
    const hasChanged = ofValues.includes(true) || !!hook?.(this._app, properties);

    // The time check stands first so that an earlier change can't skip it; it also records the
    // levels and updates the status.
    return (properties.has('timeAxis.levels') && this._timeHasChanged()) || hasChanged;
  }

  modelOptions(): DataModelOptions {
    const properties = this._properties;
    const invalidity = properties.get<string>(INVALIDITY);
    const supported: readonly string[] = Constants.DATAPOINT_INVALIDITY_SUPPORTED;
    // Empty measures break for the first supported invalidity (index 0) and for an unsupported one
    // (index -1), but not for one at index 1 or later.
    const options: DataModelOptions = {
      breakOnEmptyMeasure: supported.indexOf(invalidity) <= 0,
      allowEmptyMeasure: properties.has(INVALIDITY) && invalidity !== 'ignore',
      dataTimeLevel: this._seen.get('timeLevel') as string | undefined,
      fiscalObj: FiscalUtil.isFiscal(this._app._data) ? properties : null,
      showAsUTC: this._seen.get('showAsUTC') as boolean | undefined,
      weekConfig: properties.get<{ week?: DataModelOptions['weekConfig'] } | undefined>(
        'timeAxis.levelConfig',
      )?.week,
    };

    const hook = ChartAppAddtionalFactory.getAddFunc(
      this._app._type,
      'addtionalCreateDataModelObj',
    );
    // Runs last, so it can alter the finished options in place; its return value is ignored.
    hook?.(options, properties);
    return options;
  }

  private _timeHasChanged(): boolean {
    const properties = this._properties;
    // The status gets the whole normalized list, but only its first level counts as a change: a
    // different second level alone doesn't.
    const levels = TimeUtil.normalizeLevels(properties.get('timeAxis.levels'));

    this._app._runtime.statusManager().add('timeLevels', { value: levels });
    return [
      this._differs('timeLevel', levels[0]),
      this._differs('showAsUTC', properties.get('general.showAsUTC')),
      FiscalUtil.isFiscal(this._app._data) &&
        this._differs('fiscal', FiscalUtil.extractFiscalObj(properties)),
    ].includes(true);
  }

  /** Remembers a copy, so that a record which is changed in place counts as changed. */
  private _differs(name: string, value: unknown): boolean {
    if (ObjectUtils.deepEqual(this._seen.get(name), value)) {
      return false;
    }
    // Written only on a difference, so the same new value answers true once and false afterwards.
    this._seen.set(name, ObjectUtils.clone(value));
    return true;
  }
}

export default DataSettings;
