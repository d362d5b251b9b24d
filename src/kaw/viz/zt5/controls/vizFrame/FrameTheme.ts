import isPlainObject from '../../../../base/util/isPlainObject.ts';
import Theming from '../../../../ui/core/Theming.ts';
import Parameters from '../../../../ui/core/theming/Parameters.ts';
import registerLazyTemplate from '../../../framework/common/template/registerLazyTemplate.ts';
import TemplateManager from '../../../framework/common/template/TemplateManager.ts';
import PropertyService from '../../../vizservices/service/property/PropertyService.ts';
import Util from '../../theming/Util.ts';
import Constants from '../common/utils/Constants.ts';
import type { VizFrame } from '../VizFrame.ts';
import themeTemplates from './themeTemplates.ts';

/** Values of theme parameters by name. */
export type Look = ReadonlyMap<string, string>;

type ScopingListener = Parameters<typeof Theming.attachThemeScopingChanged>[0];

/** The template with which a chart control draws: that of its theme, under a look of its own if it has one. */
export class FrameTheme {
  /** Renders and updates wait while the template is prepared. */
  isPending = false;

  private readonly _control: VizFrame;
  private _look: Look | undefined;
  /** The theme's template from which that of the look has been derived. */
  private _lookBase: string | undefined;

  constructor(control: VizFrame) {
    this._control = control;
    Theming.attachThemeScopingChanged(this._onScopingChanged);
  }

  /** The id of the template for the theme, the application set and the scopes of this moment. */
  getTarget(): string {
    const scopes = Parameters.getActiveScopesFor(this._control, true).flat().join('_');
    const set = this._control._getApplicationSet();
    return `${Theming.getTheme()}_${set}_${Constants.TEMPLATE_POSTFIX}${scopes}`;
  }

  isPrepared(): boolean {
    return TemplateManager.isLoaded(this.getTarget());
  }

  /** The theme may have changed again by the time that this settles. */
  async prepare(): Promise<void> {
    this.isPending = true;
    try {
      await themeTemplates.prepare(this.getTarget(), this._control._getApplicationSet());
    } finally {
      this.isPending = false;
    }
  }

  setLook(look: Look | undefined): void {
    if (look !== this._look) {
      this._dropLookTemplate();
      this._look = look;
    }
  }

  /** The id to draw with, once the target has been prepared. */
  getTemplate(): string {
    const target = this.getTarget();
    if (this._look && this._lookBase !== target) {
      this._dropLookTemplate();
      registerLook(this._lookId(target), target, this._look);
      this._lookBase = target;
    }
    return this._look ? this._lookId(target) : target;
  }

  /** A copy in which the names of chart parameters, such as those of the palettes, are their values. */
  resolveNames<Value>(value: Value): Value {
    const resolve = (each: unknown): unknown => {
      if (typeof each === 'string' && each.startsWith('kawUiChart')) {
        return this._look?.get(each) || Util.lookUp(each) || each;
      }
      if (isPlainObject(each)) {
        return Object.fromEntries(Object.entries(each).map(([name, one]) => [name, resolve(one)]));
      }
      return Array.isArray(each) ? each.map(resolve) : each;
    };
    return resolve(value) as Value;
  }

  destroy(): void {
    Theming.detachThemeScopingChanged(this._onScopingChanged);
    this._dropLookTemplate();
  }

  private readonly _onScopingChanged: ScopingListener = ({ element }) => {
    let affected: { getParent(): typeof affected } | null = this._control;
    while (affected && affected !== element) {
      affected = affected.getParent();
    }
    if (affected) {
      this._control._renderVizFrame();
    }
  };

  private _lookId(target: string): string {
    return `${target}#${this._control.getId()}`;
  }

  private _dropLookTemplate(): void {
    if (this._lookBase) {
      TemplateManager.unregister(this._lookId(this._lookBase));
    }
    this._lookBase = undefined;
  }
}

export default FrameTheme;

function registerLook(id: string, baseId: string, look: Look): void {
  const base = TemplateManager.get(baseId)!;
  const values = Util.readValues((name) => look.get(name) || Util.lookUp(name));

  registerLazyTemplate({ id, name: id, css: base.css }, Object.keys(base.properties!), (type) => ({
    properties: PropertyService.mergeProperties(
      type,
      {},
      base.props(type),
      Util.toProperties(values, type),
    ),
    scales: base.getScales(type),
  }));
}
