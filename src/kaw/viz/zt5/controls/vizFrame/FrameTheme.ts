import isPlainObject from '../../../../base/util/isPlainObject.ts';
import requireModule from '../../../../base/util/requireModule.ts';
import Theming from '../../../../ui/core/Theming.ts';
import Parameters from '../../../../ui/core/theming/Parameters.ts';
import TemplateManager from '../../../framework/common/template/TemplateManager.ts';
import Util from '../../theming/Util.ts';
import Constants from '../common/utils/Constants.ts';
import type { VizFrame } from '../VizFrame.ts';
import lookTemplates, { type Look } from './lookTemplates.ts';
import themeTemplates from './themeTemplates.ts';

type ScopingListener = Parameters<typeof Theming.attachThemeScopingChanged>[0];

/** The template with which a chart control draws: that of its theme, under a look of its own if it has one. */
export class FrameTheme {
  /** Renders and updates wait while the template is prepared. */
  isPending = false;
  look: Look | undefined;

  private readonly _control: VizFrame;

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

  /** Loads the modules meanwhile. The theme may have changed again by the time that this settles. */
  async prepare(modules: string[]): Promise<void> {
    const loading = modules.map((name) => requireModule(name));
    this.isPending = true;
    try {
      await themeTemplates.prepare(this.getTarget(), this._control._getApplicationSet());
      await Promise.all(loading);
    } finally {
      this.isPending = false;
    }
  }

  /** The id to draw with, once the target has been prepared. */
  getTemplate(): string {
    return this.look ? lookTemplates.idOf(this.getTarget(), this.look) : this.getTarget();
  }

  /** A copy in which the names of chart parameters, such as those of the palettes, are their values. */
  resolveNames<Value>(value: Value): Value {
    const resolve = (each: unknown): unknown => {
      if (typeof each === 'string' && each.startsWith('kawUiChart')) {
        return this.look?.get(each) || Util.lookUp(each) || each;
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
}

export default FrameTheme;
