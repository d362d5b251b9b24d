import LangManager from '../../framework/common/lang/LangManager.ts';
import UnitFormat from '../format/UnitFormat.ts';
import NumberUtils from '../util/NumberUtils.ts';
import TextUtils from '../util/TextUtils.ts';
import BasePlot from './plot/BasePlot.ts';

interface Line {
  text: string;
  size: number;
  /** Of its baseline. */
  y: number;
}

/** Of the name's font size to the value's. */
const NAME_SHARE = 0.25;
const LEAST_NAME_SIZE = 12;

/**
 * A single value as a large text, which is smaller than wanted where the plot has no room for it, and
 * below it the name of the measure.
 */
export class NumberPlot extends BasePlot {
  private _value: number | null | undefined;
  private _name = '';

  /** Of several values it shows the first, since they may be of a kind that has no sum. */
  parseData(): void {
    const [measure] = this._data!.getMeasureValuesGroupDataByIdx(0)?.values ?? [];
    this._value = measure?.rows[0]?.[0]?.val;
    this._name = String(measure?.col ?? '');
  }

  makeScales(): void {}

  fillOf(fillColor: string): string {
    return this._effectManager.register({ fillColor });
  }

  draw(): [] {
    const { fontColor, fontFamily, fontWeight, fontStyle } = this._props.valuePoint.label;
    const lines = this._value === undefined ? [] : this._lines(this._text(this._value));

    this._datashapesgroup!.selectAll('text')
      .join('text', lines, { 'text-anchor': 'middle' })
      .attr('fill', this.fillOf(fontColor))
      .attr('font-family', fontFamily)
      .attr('font-weight', fontWeight)
      .attr('font-style', fontStyle)
      .attr('font-size', ({ size }) => `${size}px`)
      .attr('x', this._width! / 2)
      .attr('y', ({ y }) => y)
      .text(({ text }) => text);
    return [];
  }

  /** The name is left out where it would be larger than the value. */
  private _lines(text: string): Line[] {
    const { fontFamily, fontSize, fontWeight } = this._props.valuePoint.label;
    const [width, height] = [this._width!, this._height!];
    const measure = (line: string, size: number) =>
      TextUtils.fastMeasure(line, `${size}px`, fontWeight, fontFamily);
    const whole = measure(text, fontSize);
    const widest = Math.min(1, width / whole.width);

    const nameSize = Math.max(LEAST_NAME_SIZE, NAME_SHARE * widest * fontSize);
    const font = `font:${fontWeight} ${nameSize}px ${fontFamily}`;
    const name = TextUtils.ellipsis(this._name, null, width, font);
    const below = name ? measure(name, nameSize) : { y: 0, height: 0 };
    const share = Math.min(widest, (height - below.height) / whole.height);
    const isNamed = name !== '' && share * fontSize > nameSize;

    const fitting = isNamed ? share : Math.min(widest, height / whole.height);
    const middle = (height - (isNamed ? below.height : 0)) / 2;
    const end = middle + (fitting * whole.height) / 2;
    const value = {
      text,
      size: fontSize * fitting,
      y: middle - fitting * (whole.y + whole.height / 2),
    };
    return isNamed ? [value, { text: name, size: nameSize, y: end - below.y }] : [value];
  }

  private _text(value: number | null): string {
    const { formatString } = this._props.valuePoint.label;
    return value === null
      ? LangManager.get('IDS_ISNOVALUE')
      : String(UnitFormat.format(NumberUtils.precise(value), formatString || undefined));
  }
}

export default NumberPlot;
