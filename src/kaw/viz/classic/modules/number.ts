import LangManager from '../../framework/common/lang/LangManager.ts';
import FormatManager from '../format/FormatManager.ts';
import NumberUtils from '../util/NumberUtils.ts';
import TextUtils from '../util/TextUtils.ts';
import BasePlot from './plot/BasePlot.ts';

/** A single value as a large text, which is smaller than wanted where the plot has no room for it. */
export class NumberPlot extends BasePlot {
  private _value: number | null | undefined;

  /** Of several values it shows the first, since they may be of a kind that has no sum. */
  parseData(): void {
    const [measure] = this._data!.getMeasureValuesGroupDataByIdx(0)?.values ?? [];
    this._value = measure?.rows[0]?.[0]?.val;
  }

  makeScales(): void {}

  fillOf(fillColor: string): string {
    return this._effectManager.register({ fillColor });
  }

  draw(): [] {
    const { fontColor, fontFamily, fontSize, fontWeight, fontStyle } = this._props.valuePoint.label;
    const texts = this._value === undefined ? [] : [this._text(this._value)];
    const labels = this._datashapesgroup!.selectAll('text')
      .join('text', texts, { 'text-anchor': 'middle' })
      .attr('fill', this.fillOf(fontColor))
      .attr('font-family', fontFamily)
      .attr('font-weight', fontWeight)
      .attr('font-style', fontStyle)
      .text((text) => text);

    for (const text of texts) {
      const box = TextUtils.fastMeasure(text, `${fontSize}px`, fontWeight, fontFamily);
      const share = Math.min(1, this._width! / box.width, this._height! / box.height);

      labels
        .attr('font-size', `${fontSize * share}px`)
        .attr('x', this._width! / 2)
        .attr('y', this._height! / 2 - share * (box.y + box.height / 2));
    }
    return [];
  }

  private _text(value: number | null): string {
    const { formatString } = this._props.valuePoint.label;
    return value === null
      ? LangManager.get('IDS_ISNOVALUE')
      : String(FormatManager.format(NumberUtils.precise(value), formatString || undefined));
  }
}

export default NumberPlot;
