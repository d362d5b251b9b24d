/**
 * A template gives a value the type that it has in the data, and the renderer drops what is of another type than
 * it expects: a number that stands alone would show nothing, and a choice with a number for its key send nothing.
 */
import type { PropertyBag, PropertyDefinition } from 'adaptivecards';
import readDate from '../../../../core/date/readDate.ts';
import AdaptiveCards from '../../../thirdparty/adaptivecards.ts';
import manifestDates from '../../../util/manifestDates.ts';

const { DateInput, NumProperty, StringProperty, TimeProperty } = AdaptiveCards;

/** Has the renderer's properties for texts and numbers read either, and those for days and times read moments. */
function readScalars(): void {
  NumProperty.prototype.parse = numberParser;
  StringProperty.prototype.parse = textParser;
  TimeProperty.prototype.parse = timeParser;
  for (const property of [DateInput.valueProperty, DateInput.minProperty, DateInput.maxProperty]) {
    property.parse = dayParser;
  }
}

export default readScalars;

const numberParser = withValue(NumProperty.prototype.parse, (value) => {
  const number = typeof value === 'string' && value.trim() ? Number(value) : NaN;
  return Number.isNaN(number) ? value : number;
});

const textParser = withValue(StringProperty.prototype.parse, (value) =>
  [value].flat().every(isScalar) ? String(value) : value,
);

const timeParser = withValue(TimeProperty.prototype.parse, (value) =>
  typeof value === 'string' ? value.slice(0, 'HH:mm'.length) : value,
);

const dayParser = withValue(textParser, (value) => {
  const date = readDate(String(value ?? ''));
  return Number.isNaN(date.getTime()) ? undefined : manifestDates.writeDay(date);
});

function isScalar(value: unknown): boolean {
  return ['string', 'number', 'boolean'].includes(typeof value);
}

function withValue<Parse extends PropertyDefinition['parse']>(
  parse: Parse,
  convert: (value: unknown) => unknown,
) {
  return function (this: PropertyDefinition, sender, source: PropertyBag, context) {
    const value = convert(source[this.name]);
    return parse.call(this, sender, { ...source, [this.name]: value }, context);
  } as Parse;
}
