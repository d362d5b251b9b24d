import { CustomDateFormatLocaleFactory } from '../defaultFormat/CustomDateFormatLocaleFactory.ts';
import { CustomNumericFormatLocaleFactory } from '../defaultFormat/CustomNumericFormatLocaleFactory.ts';
import type { DateLocaleFactory, NumericLocaleFactory } from '../defaultFormat/localeFactories.ts';
import { FText } from './FText.ts';
import type { Condition, Section } from './Section.ts';
import splitFormatCode, { type SectionCode } from './splitFormatCode.ts';

const isNegative: Condition = (value) => Number(value) < 0;

/** The conditions of sections that have none of their own, by the number of sections. */
const DEFAULT_CONDITIONS: Record<number, readonly Condition[]> = {
  1: [],
  2: [(value) => Number(value) >= 0, isNegative],
  3: [(value) => Number(value) > 0, isNegative, (value) => Number(value) === 0],
};

/**
 * A parsed format code: up to three sections that numbers and dates choose from by conditions, and a
 * fourth for texts.
 */
export class FT {
  /** The sections, as they are written. */
  o: Section[] = [];
  /** The colour of the section that showed the last value. */
  color: number | undefined;
  protected _isParsedSuccess = false;
  private _hasCustomCondition = false;
  private readonly _dateLocaleFactory: DateLocaleFactory;
  private readonly _numericLocaleFactory: NumericLocaleFactory;

  constructor(
    dateLocaleFactory?: DateLocaleFactory | null,
    numericLocaleFactory?: NumericLocaleFactory | null,
  ) {
    this._dateLocaleFactory = dateLocaleFactory ?? CustomDateFormatLocaleFactory.getInstance();
    this._numericLocaleFactory =
      numericLocaleFactory ?? CustomNumericFormatLocaleFactory.getInstance();
  }

  parse(code: string): this {
    const { sections, wellFormed } = splitFormatCode(code);
    this._isParsedSuccess = wellFormed;
    this._hasCustomCondition = sections.some(({ condition }) => condition);

    // spreadsheets end the codes of dates in one for texts: "yyyy-mm-dd;@"
    const forTexts = sections.length > 1 && sections.at(-1)!.text.includes('@') ? 1 : 0;
    const count = Math.min(sections.length - forTexts, 3);
    const defaults = DEFAULT_CONDITIONS[count];
    // after a condition of the user's, the second of two sections takes all other values too
    const hasNegativeSection = count > 2 || !this._hasCustomCondition;

    this.o = sections.map((sectionCode, index) => {
      const section = this.createSection(sectionCode);
      section.color = sectionCode.color;
      section.cond = sectionCode.condition?.test ?? defaults[index] ?? section.cond;
      section.condnum = sectionCode.condition?.number ?? 0;
      section.bsign = !(section.cond === isNegative && hasNegativeSection);
      section.finish();
      return section;
    });
    return this;
  }

  isParsedSuccess(): boolean {
    return this._isParsedSuccess;
  }

  /** The text of a value; the value itself where its section cannot show its kind. */
  display<Value>(value: Value): string | Value {
    const section = this.sectionFor(value);
    this.color = section?.color;
    return section ? section.display(value) : String(value);
  }

  private createSection({ kind, text, literals }: SectionCode): Section {
    const section: Section =
      kind === 'text'
        ? new FText(this._numericLocaleFactory.getNumericDisplayLocaleInfo())
        : kind === 'date'
          ? this._dateLocaleFactory.createFDate()
          : this._numericLocaleFactory.createFNumber();

    let position = 0;
    while (position < text.length) {
      const literal = literals.get(position);
      const tokenLength = literal ? 0 : section.parse(text.slice(position));
      if (tokenLength === 0) {
        section.mask.push(literal?.text ?? text[position]);
      }
      position += tokenLength || (literal?.length ?? 1);
    }
    return section;
  }

  private sectionFor(value: unknown): Section | undefined {
    const sections = this.o;
    if (sections.length > 3 && typeof value === 'string') {
      return sections[3];
    }
    return (
      sections.find((section, index) => index < 3 && section.cond(value, section.condnum)) ??
      sections[this._hasCustomCondition ? Math.min(sections.length, 3) - 1 : 0]
    );
  }
}

export default FT;
