import { FlexBox } from '../../../../../m/FlexBox.ts';
import { Input } from '../../../../../m/Input.ts';
import { Label } from '../../../../../m/Label.ts';
import { StepInput } from '../../../../../m/StepInput.ts';
import decimals from '../../../../../m/shared/decimals.ts';
import type { CalculationBuilderItem } from '../../CalculationBuilderItem.ts';
import withTexts from '../../util/withTexts.ts';

const PREFIX = 'CALCULATION_BUILDER_ADD_LITERAL_FIELD';
const SHOWN_DECIMALS = 3;
const MAX_DECIMALS = 20;

interface LiteralFieldOptions {
  /** Prefix of the ids. */
  id: string;
  takesText: boolean;
  /** Whether a text without quotes is a literal too. */
  isNumber: (text: string) => boolean;
  /** Whether what is typed could be submitted. */
  onTyped: (isValid: boolean) => void;
  onSubmit: () => void;
}

/** Takes a number, or where the expression may hold texts a text without quotes. */
export class LiteralField {
  readonly box: FlexBox;
  readonly #field: Input | StepInput;
  readonly #isNumber: (text: string) => boolean;
  /** The literal that is being edited. */
  #literal = '';
  /** A number that is edited stays one, also where new literals are texts. */
  #showsNumber = false;

  constructor(options: LiteralFieldOptions) {
    this.#isNumber = options.isNumber;
    this.#field = options.takesText ? createTextField(options) : createNumberField(options);
    const label = withTexts(new Label(`${options.id}-literalLabel`, { labelFor: this.#field }), {
      text: 'CALCULATION_BUILDER_LITERAL_INPUT_LABEL',
    });
    this.#field.addAriaLabelledBy(label);
    this.box = new FlexBox({ renderType: 'Bare', width: '100%', items: [label, this.#field] });
    this.box.addStyleClass('kawCalculationBuilderItemPopupOptionItem');
    this.box.addStyleClass('kawCalculationBuilderItemPopupLiteralLabelAndInput');
  }

  /** Shows the literal that is being edited, if any. */
  show(item: CalculationBuilderItem | undefined): void {
    const literal = item?.getKey() ?? '';
    this.#literal = literal;
    this.#showsNumber = this.#isNumber(literal) && !literal.startsWith('"');
    if (this.#field instanceof Input) {
      this.#field.setValue(literal.replace(/^"|"$/g, ''));
    } else {
      this.#field.setDisplayValuePrecision(Math.max(SHOWN_DECIMALS, decimals.countOf(literal)));
      this.#field.setValue(Number(literal));
    }
    this.#field.setValueState('None');
  }

  isValid(): boolean {
    const field = this.#field;
    return field instanceof Input ? field.getValueState() === 'None' : !field._isUnreadable;
  }

  /** The key of the literal. One that was not changed stays as it is written, with all its digits. */
  getLiteral(): string {
    const value = this.#field.getValue();
    if (typeof value === 'number') {
      return this.#literal && value === Number(this.#literal) ? this.#literal : writeNumber(value);
    }
    return this.#showsNumber && this.#isNumber(value) ? value : `"${value}"`;
  }
}

function createTextField({ id, onTyped, onSubmit }: LiteralFieldOptions): Input {
  const field = withTexts(
    new Input(`${id}-literal`, {
      width: '100%',
      liveChange: (event) => {
        const value = event.getParameter('value') ?? '';
        const hasQuote = value.includes('"');
        field.setValueState(hasQuote ? 'Error' : 'None');
        onTyped(!!value && !hasQuote);
      },
      submit: onSubmit,
    }),
    {
      placeholder: `${PREFIX}_PLACEHOLDER_ANY_STRING`,
      valueStateText: `${PREFIX}_PLACEHOLDER_ERROR`,
    },
  );
  return field;
}

function createNumberField({ id, onTyped, onSubmit }: LiteralFieldOptions): StepInput {
  const field = withTexts(
    new StepInput(`${id}-literal`, {
      width: '100%',
      textAlign: 'Right',
      displayValuePrecision: SHOWN_DECIMALS,
      change: () => onTyped(true),
    }),
    { placeholder: `${PREFIX}_PLACEHOLDER`, valueStateText: `${PREFIX}_ERROR_TEXT` },
  );
  // the field keeps to itself where the arrow keys have led, until something commits that
  const noteSteps = () => {
    if (field._workingValue !== field.getValue()) {
      onTyped(true);
    }
  };
  const submit = () => {
    field._onFieldChange();
    onSubmit();
  };
  field.addDelegate({ onkeydown: noteSteps });
  const input = field._getInput();
  input.attachLiveChange(() => onTyped(true)).attachSubmit(submit);
  // before the field cuts off the decimals that it doesn't show: a rate of 0.0075 needs them
  input.addDelegate({ oninput: () => widen(field, input.getDOMValue()) }, true);
  return field;
}

/** Shows all decimals that are typed. */
function widen(field: StepInput, typed: string): void {
  const [, decimalDigits = ''] = /[^\p{Nd}](\p{Nd}+)$/u.exec(typed) ?? [];
  const precision = Math.min(decimalDigits.length, MAX_DECIMALS);
  if (precision > field.getDisplayValuePrecision()) {
    field.setDisplayValuePrecision(precision);
  }
}

/** Without an exponent, whose sign would pass for an operator. */
function writeNumber(value: number): string {
  const options = { useGrouping: false, maximumFractionDigits: MAX_DECIMALS };
  return new Intl.NumberFormat('en', options).format(value);
}

export default LiteralField;
