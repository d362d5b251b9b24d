/*
 * Draws a word cloud on top of BasePlot: the data become sorted tags, the tags get font sizes, a
 * layout gives them places, and those with a place are drawn. parseData has to come first, then
 * makeScales, then draw, since each works on the same tag objects and the layouts need the font
 * sizes already set on them. The colour scale is shared by the drawing and the legend, and is
 * built only when one of them asks for it. Highlighting and its undoing are left to tagStates,
 * which reads back the colour that draw stored on each tag.
 */
import LangManager from '../../framework/common/lang/LangManager.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type MultiAxesDataAdapter from '../data/MultiAxesDataAdapter.ts';
import type Transition from '../svg/Transition.ts';
import type { RangeLegendInfo } from './legend/common.ts';
import type { LegendLabel } from './legend/types.ts';
import BasePlot, { type RenderOptions } from './plot/BasePlot.ts';
import RangeColors from './plot/RangeColors.ts';
import columnLayout from './tagcloud/columnLayout.ts';
import drawTags from './tagcloud/drawTags.ts';
import readTags from './tagcloud/readTags.ts';
import rowLayout from './tagcloud/rowLayout.ts';
import TagFonts, { type TagStyle } from './tagcloud/TagFonts.ts';
import tagStates from './tagcloud/tagStates.ts';
import type { Tag, TagData } from './tagcloud/types.ts';
import wordleLayout from './tagcloud/wordleLayout.ts';

const FONT = "'Open Sans', Arial, Helvetica, sans-serif";
/** Of words without a value that would colour them. */
const COLOR = '#748CB2';
/** Behind words that are selected or under the pointer. */
const GROUND = '#E5EEF6';
/**
 * The keys are also the permitted values of the layout mode, against which _style checks the
 * properties.
 */
const LAYOUTS = { Row: rowLayout, Column: columnLayout, Wordle: wordleLayout };
const DIRECTIONS = ['Mixed', 'Vertical', 'Horizontal'];
const TRUNCATION = 10;

/** Shows the members of a dimension as words, whose size and colour stand for measures. */
export class TagCloud extends BasePlot {
  override _width: number | null = 400;
  override _height: number | null = 200;
  private _chartData: TagData = {};
  /** The heaviest first. */
  private _tags: Tag[] = [];
  /**
   * Null means that the scale is built anew on the next read, so whatever changes the tags or the
   * properties sets it back to null.
   */
  private _colors: RangeColors | null = null;
  private readonly _fonts = new TagFonts();

  /** Without an argument it answers the columns that the cloud shows. */
  override data(adapter?: MultiAxesDataAdapter | null): unknown {
    // Only undefined counts as reading; null is passed on to the base class like an adapter.
    return adapter === undefined ? this._chartData : super.data(adapter);
  }

  override properties(values?: PropertyTree | null): unknown {
    // The colour scale takes in the properties when it is built, so writing them, even with null,
    // discards it. Mere reading keeps it.
    if (values !== undefined) {
      this._colors = null;
    }
    return super.properties(values);
  }

  parseData(): void {
    const { tags, ...data } = readTags(this._data!);
    const textsOf = ({ words }: TagData) => JSON.stringify(words?.rows.map(({ val }) => val));

    // The texts are compared before _chartData is replaced, or the new data would be compared with
    // themselves. A change noted earlier and not yet handled stays noted, even if the words are
    // the same this time.
    this._dataStructureChange ||= textsOf(data) !== textsOf(this._chartData);
    this._dataValueChange = true;
    this._chartData = data;
    this._tags = tags;
    this._colors = null;
  }

  /** The larger the plot, the larger the words. */
  makeScales(): void {
    const [heaviest, lightest] = [this._tags[0], this._tags.at(-1)];

    // The range of sizes must be fitted before assign spreads the weights over it. Without words,
    // fit returns early and there is nothing to assign.
    this._fonts.fit(this._tags, { width: this._width!, height: this._height! }, this._style);
    if (heaviest) {
      this._fonts.assign(this._tags, lightest!.wordSize.val!, heaviest.wordSize.val!);
    }
  }

  /** For the legend, which shows nothing without a measure for colours. */
  mbcLegendInfo(): RangeLegendInfo {
    const title = this._chartData.wordsFontFamily?.col ?? LangManager.get('IDS_ISNOVALUE');
    return { colorScale: this._rangeColors?.scale ?? null, title };
  }

  /** The words for which an item of the legend stands. */
  getDatapointsByRange(item: LegendLabel): Element[] {
    return this.marks().filter((node) =>
      RangeColors.covers(item, DataGraphics.getContext<Tag>(node)!.wordFontFamily?.val),
    );
  }

  draw(options: RenderOptions): Transition[] {
    const [width, height] = [this._width!, this._height!];
    const { mode, textDirection, numOfTruncation, font } = this._style;

    LAYOUTS[mode]()
      .width(width)
      .height(height)
      .data(this._tags)
      .font(font)
      .textDirection(textDirection)
      .numOfTruncation(numOfTruncation)
      .layout();
    // A word the layout left out has no x or y; these become NaN, which fails each comparison, so
    // the word is dropped. The column layout may also place a word past the edge: in a plot 200
    // high, a word of 30 that starts at 190 gets y = 220 and is not drawn.
    const tags = this._tags.filter(
      ({ fontSize, x = Number.NaN, y = Number.NaN }) =>
        fontSize !== null && x <= width && y <= height,
    );
    for (const tag of tags) {
      const color = this._rangeColors?.colorOf(tag.wordFontFamily?.val ?? null) ?? COLOR;
      // Kept on the tag so that unhighlight can restore this very fill later.
      tag.originalColor = this.fillOf(color);
    }
    return drawTags(this._datashapesgroup!, tags, font, this.isAnimated(options));
  }

  fillOf(fillColor: string): string {
    return this._effectManager.register({ fillColor });
  }

  override highlight(nodes: Element | readonly Element[], isHover = false): void {
    // A fill from the style manager goes before the default one.
    const fill = this._styleManager?.query('v-hoverline')?.fill ?? GROUND;
    tagStates.highlight([nodes].flat(), isHover, fill);
  }

  override unhighlight(
    nodes: Element | readonly Element[],
    isStillSelected = false,
    isNoneSelected = false,
  ): void {
    tagStates.unhighlight([nodes].flat(), isStillSelected, isNoneSelected);
  }

  override clear(isGray = false): void {
    tagStates.clear(this.marks(), isGray);
  }

  override destroy(): void {
    this._tags = [];
    this._chartData = {};
    this._colors = null;
    super.destroy();
  }

  private get _rangeColors(): RangeColors | null {
    const { wordsFontFamily } = this._chartData;

    if (!this._colors && wordsFontFamily) {
      // Words without a cell for the colour add nothing here, and neither do rows that readTags
      // left out, so the range spans only the words of the cloud.
      const cells = this._tags.flatMap((tag) => tag.wordFontFamily ?? []);
      // The properties are spread last, so an emptycolor among them replaces the default.
      this._colors = new RangeColors(cells, { emptycolor: COLOR, ...this._props });
    }
    return this._colors;
  }

  /** The layout by the properties, which may also name its mode alone. */
  private get _style(): TagStyle {
    const { layout, numOfTruncation } = this._props;
    // If layout is the string 'Row', it has no mode of its own, and the default takes the string
    // itself. An object without a mode ends up as its own mode, which is no key of LAYOUTS and so
    // falls back to 'Wordle'.
    const { mode = layout, textDirection } = layout ?? {};
    // Zero is a valid count and means that no word may be cut; -1, 2.5 or a missing value give 10.
    const isCount = Number.isInteger(numOfTruncation) && numOfTruncation >= 0;

    return {
      mode: Object.hasOwn(LAYOUTS, mode) ? mode : 'Wordle',
      textDirection: DIRECTIONS.includes(textDirection) ? textDirection : 'Mixed',
      numOfTruncation: isCount ? numOfTruncation : TRUNCATION,
      font: FONT,
    };
  }
}

export default TagCloud;
