import NameColorUtils from '../../../../framework/common/util/NameColorUtils.ts';
import type { Size } from '../../contracts.ts';
import type { TextStyle } from '../../util/StyleUtils.ts';
import type { AxisSettings } from '../AxisSettings.ts';
import type AxisCanvas from '../renderer/AxisCanvas.ts';
import ValueAxisBody from './ValueAxisBody.ts';

/** The labels of a radar's rings. The upright branch is their line, and the rings their ticks. */
export class RadarValueAxisBody extends ValueAxisBody {
  getLabelHeight(): number {
    const style = this._properties.get<TextStyle>('label.style');
    return this.visible() ? this._measureTextSize('100', style).height : 0;
  }

  /** The height is the radius, of which they cover half at most. */
  protected override _widthForLabels(available: Size): number {
    return Math.min(super._widthForLabels(available), available.height / 2);
  }

  protected override _ground(): string | undefined {
    const color = this._properties.origin.get<string | undefined>('general.background.color');
    return NameColorUtils.convertColor(color) ?? undefined;
  }

  override _canvas(settings = this.properties<AxisSettings>()): AxisCanvas {
    return super._canvas({ ...settings, axisLine: undefined, axisTick: undefined });
  }
}

export default RadarValueAxisBody;
