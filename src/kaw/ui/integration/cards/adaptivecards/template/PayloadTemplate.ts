/** A payload whose `${…}` are filled with data, within the bounds of `TemplateWork`. */
import type { Expression } from 'adaptive-expressions';
import asPart from '../../../../../base/strings/asPart.ts';
import directionMarks from '../../../../../base/strings/directionMarks.ts';
import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import type { SentValues } from '../../../model/sentValues.ts';
import AdaptiveExpressions from '../../../thirdparty/adaptive-expressions.ts';
import Template from '../../../thirdparty/adaptivecards-templating.ts';
import dataText from '../../../util/dataText.ts';
import boundExpressions from './boundExpressions.ts';
import { FilledInputs } from './FilledInputs.ts';
import localNumbers from './localNumbers.ts';
import { TemplateWork } from './TemplateWork.ts';

export interface TemplateOptions {
  /** The most entries that are taken of a list. */
  maxRows: number;
  /** Whether the manifest holds the payload, and no server has sent it. */
  isTrusted: boolean;
}

/** What its types keep to themselves: the step that fills one node of the template. */
interface Engine {
  /** The part of the data that the node is filled with. */
  _context: { $data: unknown };
  // biome-ignore lint/suspicious/noExplicitAny: a payload can hold anything
  expand(context: { $root: unknown }): any;
  // biome-ignore lint/suspicious/noExplicitAny: a payload can hold anything
  internalExpand(node: any): any;
  expandSingleObject(node: Record<string, unknown>): Record<string, unknown>;
}

/** Of one text with expressions, which take long to read. */
const MAX_TEXT = 10_000;
/** A date or time of the renderer's whose moment the data lacks, or the day to which the payload adds a time. */
const EMPTY_DATE = /\{\{(?:DATE|TIME)\((?:T[\d:.]+Z)?(?:, ?[A-Z]+)?\)\}\}/g;

const { ExpressionType } = AdaptiveExpressions;

boundExpressions();
localNumbers();
boundTexts();

export class PayloadTemplate {
  private readonly isTrusted: boolean;
  private readonly engine: BoundEngine;

  constructor(payload: object, { maxRows, isTrusted }: TemplateOptions) {
    this.isTrusted = isTrusted;
    const read = () => new BoundEngine(payload);
    // a manifest may take its time: a slow phone reads a long form for seconds
    this.engine = isTrusted ? read() : TemplateWork.run(isTrusted, read);
    this.engine.maxRows = maxRows;
  }

  /**
   * Nothing, where a condition on the whole payload leaves nothing of it. Inputs begin with what was sent of the record.
   */
  // biome-ignore lint/suspicious/noExplicitAny: a payload can hold anything
  fill(data: unknown, sent?: SentValues): any {
    this.engine.isCut = false;
    this.engine.inputs = new FilledInputs(data, sent);
    return TemplateWork.run(this.isTrusted, () => this.engine.expand({ $root: data }));
  }

  /** Of the last filling. */
  get inputs(): FilledInputs {
    return this.engine.inputs;
  }

  /** Whether the last filling has left out entries of a list. */
  isCut(): boolean {
    return this.engine.isCut;
  }
}

export default PayloadTemplate;

class BoundEngine extends (Template as unknown as new (payload: object) => Engine) {
  maxRows = Infinity;
  isCut = false;
  inputs = new FilledInputs(undefined);

  // biome-ignore lint/suspicious/noExplicitAny: a payload can hold anything
  override internalExpand(node: any): any {
    const work = TemplateWork.current;
    work?.checkTime();

    if (isExpression(node) || typeof node !== 'object') {
      const leaf = isExpression(node) ? withGap(node, null, work?.isSent) : node;
      const filled = super.internalExpand(leaf);
      const value = typeof filled === 'string' ? filled.replace(EMPTY_DATE, '') : this.cut(filled);
      work?.write(value);
      return value;
    }
    const data = node?.$data;
    if (data === undefined) {
      return super.internalExpand(node);
    }
    // the object is repeated for each entry
    const rows = isExpression(data) ? super.internalExpand(withGap(data, null, true)) : data;
    return super.internalExpand({ ...node, $data: this.cut(rows) });
  }

  override expandSingleObject(node: Record<string, unknown>): Record<string, unknown> {
    const { data, ...shown } = node;
    for (const name of node.type === 'Input.Number' ? ['value', 'min', 'max'] : ['url']) {
      const member = shown[name];
      if (isExpression(member)) {
        shown[name] = within(send, member);
      }
    }
    // facts have no type, and their values are read
    const result = super.expandSingleObject(node.type ? withPlainValues(shown) : shown);
    if (/^Input\./.test(String(result.type))) {
      this.inputs.add(result, node.value, this._context.$data);
    }
    if (data !== undefined) {
      this.inputs.addData(data, this._context.$data);
      result.data = send(() => this.internalExpand(data));
    }
    return result;
  }

  private cut(value: unknown): unknown {
    if (!Array.isArray(value) || value.length <= this.maxRows) {
      return value;
    }
    this.isCut = true;
    return value.slice(0, this.maxRows);
  }
}

function isExpression(node: unknown): node is Expression {
  return node instanceof AdaptiveExpressions.Expression;
}

function send<Result>(step: () => Result): Result {
  return TemplateWork.current!.send(step);
}

/** The expression, which is evaluated by `run`. The package evaluates the pieces of a text by themselves. */
function within(run: <Result>(step: () => Result) => Result, expression: Expression): Expression {
  const { type, children } = expression;
  const isText = type === ExpressionType.Concat;
  const tryEvaluate: Expression['tryEvaluate'] = (state) =>
    run(() => expression.tryEvaluate(state));
  return Object.create(expression, {
    tryEvaluate: { value: tryEvaluate },
    children: { value: isText ? children.map((piece) => within(run, piece)) : children },
  });
}

/** What an input and its choices send has no marks of direction, else the service doesn't know it. */
function withPlainValues(input: Record<string, unknown>): Record<string, unknown> {
  const { value, choices } = input;
  const plain = isExpression(value) && { value: within(directionMarks.leaveOut, value) };
  const entries = Array.isArray(choices) && {
    choices: choices.map((choice) => (isPlainObject(choice) ? withPlainValues(choice) : choice)),
  };
  return { ...input, ...plain, ...entries };
}

function boundTexts(): void {
  const { parseInterpolatedString } = Template;
  Template.parseInterpolatedString = (text) => {
    if (text.includes('${')) {
      TemplateWork.current?.checkTime();
      if (text.length > MAX_TEXT) {
        throw new RangeError(`A text with expressions has at most ${MAX_TEXT} characters`);
      }
    }
    const parsed = parseInterpolatedString(text);
    if (!isExpression(parsed)) {
      return dataText.decode(parsed);
    }
    if (parsed.type === ExpressionType.Concat) {
      parsed.children = parsed.children.map((piece) => besideOthers(withGap(piece, '')));
    }
    return parsed;
  };
}

/** A piece of a text that a person reads must not turn the next one round. */
function besideOthers(piece: Expression): Expression {
  const tryEvaluate: Expression['tryEvaluate'] = (state) => {
    const result = piece.tryEvaluate(state);
    return typeof result.value === 'string' ? { ...result, value: asPart(result.value) } : result;
  };
  return Object.create(piece, { tryEvaluate: { value: tryEvaluate } });
}

/**
 * The expression with a gap where the data has no value, or fails it unless that is to cost the whole
 * payload. The package would show, and submit, the expression itself in place of a missing value.
 */
function withGap(expression: Expression, gap: '' | null, keepsErrors = false): Expression {
  // the options that the package adds would write what is missing as "${name}"
  const tryEvaluate: Expression['tryEvaluate'] = (state) => {
    const { value, error } = expression.tryEvaluate(state);
    if (error && keepsErrors) {
      return { value, error };
    }
    if (error) {
      TemplateWork.current?.reportFailure(String(expression));
    }
    return { value: error ? gap : (value ?? gap), error: '' };
  };
  return Object.create(expression, { tryEvaluate: { value: tryEvaluate } });
}
